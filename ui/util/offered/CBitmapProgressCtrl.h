#pragma once
#include <memory>

#include "ui/util/controls/CTransparentBmp.h"
#include "ui/util/offered/ProgressLook.h"

namespace kiv {

/// A picture that appears bit by bit. Its parent draws it, as it does all pictures: DrawProgressCtrl after each SetPos.
class CBitmapProgressCtrl : public CStatic, public ProgressLook {
public:
  enum Direction { kUp = 0, kRight = 1, kBelow = 2, kLeft = 3 };

  /// The picture in the control's size, from the current resources. What is pure green in it never shows.
  void InitializeBmp(UINT id, COLORREF transparent);
  /// From where the picture grows. With kBelow it begins under the position and shrinks.
  void SetFillDirection(int direction) { direction_ = direction; }
  /// In percent, whatever the range. Answers it.
  int SetPos(int percent);
  int StepIt() { return SetPos(position_ + step_); }
  int OffsetPos(int by) { return SetPos(position_ + by); }
  void SetShowText(BOOL shows);

  /// On a context of the parent.
  void DrawProgressCtrl(CDC* dc);
  /// What shows now, in the parent's coordinates; stays the control's.
  HRGN GetClipRgn();

protected:
  BOOL OnEraseBkgnd(CDC*) { return FALSE; }
  DECLARE_MESSAGE_MAP()

private:
  CRect shownPart() const;

  int direction_ = kUp;
  CRect place_;  // in the parent
  std::unique_ptr<CTransparentBmp> picture_;
  CRgn opaque_;  // of the picture, in the parent
  CRgn visible_;
};

}  // namespace kiv
