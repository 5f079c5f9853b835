#pragma once
#include <set>

#include "ui/prefs/model/SettingsWindow.h"

namespace kiv {

class PrinterSettings;

/// What does not go together, and what each answer changes: a row for each rule in ConflictRules.cpp. Who wants to keep
/// both settings is not asked about that rule again while the window is open.
class ConflictRules {
public:
  /// Each rule once, in their order, each with what those before it have left.
  void resolve(PrinterSettings& settings);
  /// The one rule that holds before a change.
  bool allowNormalLayout(PrinterSettings& settings);

  /// Whether a question is open.
  bool isAsking() const { return isAsking_; }

  struct Rule;

private:
  int settle(const Rule& rule, PrinterSettings& settings);
  int ask(const Rule& rule, SettingsWindow& window);

  std::set<const Rule*> ignored_;
  bool isAsking_ = false;
};

}  // namespace kiv
