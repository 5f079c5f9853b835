#pragma once
#include <string>

#include "outside/rlqx/PrinterReport.h"

namespace kiv {

/// What is kept of a printer from one start to the next, and for its driver and the preferences: which cartridges are
/// in, how they are aligned, where it is connected, what lies in its trays. Not everybody may write it: what fails is
/// forgotten, unless somebody is told of it.
class SettingsKey {
public:
  explicit SettingsKey(const std::string& printer);

  /// How the printer was the last time, until it tells.
  PrinterReport readLast(const std::string& port) const;
  /// What the printer does not say itself.
  void read(PrinterReport& report) const;
  /// What others want to know of it; ink, cartridges and trays only once the printer has told of them.
  void keep(const PrinterReport& report, bool hasAnswered) const;

  // These answer 0 or a Win32 code.

  /// Values of -1 stay as they are. No alignment is due any more.
  int writeAlignment(const ALIGNINFO& values) const;
  /// Alignment is due for those that are new.
  int writeCartridges(const INKINFO& ink) const;

  /// Whether a person wanted to be reminded, seven days ago or before that. Options name the two values.
  bool isReminderDue(const char* wanted, const char* since) const;

private:
  const std::string path_;
};

}  // namespace kiv
