#pragma once

namespace kiv {

/// Two settings that exclude each other, and what an answer changes, by the numbers of their texts.
struct ConflictQuestion {
  int first, second;
  int firstNote, secondNote;
  /// The notes are to choose from, and the settings explain them.
  bool isSwapped = false;
};

/// What the settings want from the window in which they are edited. Without one nobody is asked, and nothing changes.
class SettingsWindow {
public:
  enum Answer { kKeepFirst = 1, kKeepSecond = 2, kKeepBoth = 3 };

  /// Any other number when the question could not be asked.
  virtual int askConflict(const ConflictQuestion& question) = 0;
  /// Shows the settings as they are now: the page selector and the page behind it.
  virtual void UpdateTabButton() = 0;
  /// Paints everything anew.
  virtual void redraw() = 0;
  /// Only what sums up the settings.
  virtual void redrawSummary() { redraw(); }

protected:
  ~SettingsWindow() = default;
};

}  // namespace kiv
