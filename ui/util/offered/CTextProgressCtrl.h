#pragma once
#include "ui/util/offered/ProgressLook.h"

namespace kiv {

/// A progress bar with a text on it, which changes its colour where the bar ends: the percentage, or what SetText or
/// the window's own text says.
class CTextProgressCtrl : public CProgressCtrl, public ProgressLook {
public:
  using ProgressLook::SetRange;
  using ProgressLook::SetStep;

  /// Answers the position before, or -1 without a window.
  int SetPos(int position);
  int StepIt() { return SetPos(position_ + step_); }
  int OffsetPos(int by) { return SetPos(position_ + by); }
  void SetShowText(BOOL shows);

protected:
  void OnPaint();
  BOOL OnEraseBkgnd(CDC*) { return TRUE; }
  void OnSize(UINT type, int width, int height);
  LRESULT OnSetText(WPARAM, LPARAM text);
  LRESULT OnGetText(WPARAM size, LPARAM buffer);
  DECLARE_MESSAGE_MAP()

private:
  /// 0 when the range is empty.
  double fraction() const;
  void draw(CDC& dc);

  int barWidth_ = -1;  // that was painted last
};

}  // namespace kiv
