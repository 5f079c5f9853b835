#pragma once
#include "ui/util/controls/CGUIInkTank.h"
#include "ui/util/controls/CTSAButton.h"

namespace kiv {

/// The older tank: a button whose only picture is the level. Nothing of the system uses it any more; CGUIInkTank has
/// taken its place.
class InkTank : public CTSAButton {
  DECLARE_DYNAMIC(InkTank)
public:
  using InkColor = CGUIInkTank::InkColor;
  using BmpType = CGUIInkTank::BmpType;

  BmpType SetBmpType(BmpType type) { return type_ = type; }
  /// Only tanks, colour and photo cartridges, and missing ones; others change nothing. Shows with the next level.
  void SetColor(InkColor colour);
  void SetInkPercent(int percent);
  void DrawInkLevel();
  int SetInkLevel(int) { return DrawInkLevel(), 0; }
  int SetDropCount(int) { return DrawInkLevel(), 0; }
  int CalculatePagesRemaining() const { return 0; }
  CString GetContainerLabel() const { return {}; }

private:
  UINT number() const;

  BmpType type_ = CGUIInkTank::kPictures;
  int percent_ = -1;
  CGUIInkTank::Series series_;
};

}  // namespace kiv
