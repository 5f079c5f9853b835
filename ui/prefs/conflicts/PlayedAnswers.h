#pragma once
#include <functional>
#include <vector>

#include "ui/prefs/model/PrinterSettings.h"

namespace kiv {

/// For a test: a window whose person answers as she was told, and notes what she was asked.
class PlayedAnswers : public SettingsWindow {
public:
  struct Asked {
    int first, second;
    bool operator==(const Asked&) const = default;
  };

  int askConflict(const ConflictQuestion& question) override {
    asked.push_back({question.first, question.second});
    onAsk();
    return asked.size() <= answers.size() ? answers[asked.size() - 1] : 0;
  }
  void UpdateTabButton() override { onRefresh(); }
  void redraw() override {}

  std::vector<int> answers;
  std::vector<Asked> asked;
  std::function<void()> onAsk = [] {}, onRefresh = [] {};
};

}  // namespace kiv
