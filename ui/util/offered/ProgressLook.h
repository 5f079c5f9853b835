#pragma once
#include <afxcmn.h>

namespace kiv {

/// The settings that the progress controls share. None of them repaints anything.
class ProgressLook {
public:
  COLORREF GetForeColour() const { return bar_; }
  COLORREF GetBkColour() const { return ground_; }
  /// Of the text on the ground and on the bar.
  COLORREF GetTextForeColour() const { return text_; }
  COLORREF GetTextBkColour() const { return textOnBar_; }
  void SetForeColour(COLORREF colour) { bar_ = colour; }
  void SetBkColour(COLORREF colour) { ground_ = colour; }
  void SetTextForeColour(COLORREF colour) { text_ = colour; }
  void SetTextBkColour(COLORREF colour) { textOnBar_ = colour; }

  void SetRange(int lower, int upper) { lower_ = lower, upper_ = upper; }
  /// Answers the one before.
  int SetStep(int step) { return std::exchange(step_, step); }
  /// In place of the percentage.
  void SetText(const char* text) { shown_ = text; }

protected:
  int position_ = 0, step_ = 1, lower_ = 0, upper_ = 100;
  CString shown_;
  BOOL showsText_ = TRUE;

private:
  COLORREF bar_ = GetSysColor(COLOR_HIGHLIGHT), ground_ = GetSysColor(COLOR_WINDOW);
  COLORREF text_ = RGB(0, 0, 0), textOnBar_ = RGB(255, 255, 255);
};

}  // namespace kiv
