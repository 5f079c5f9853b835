#pragma once
#include "ui/util/controls/CTransStaticBmp.h"
#include "ui/util/registry/CSpy.h"

namespace kiv {

/// How full an ink tank is, as one of a series of pictures. Each new picture repaints the parent's ground.
class CGUIInkTank : public CTransStaticBmp {
  DECLARE_DYNAMIC(CGUIInkTank)
public:
  enum InkColor {
    kBlack,
    kFirstOfFour,  // the colours of a printer with four tanks
    kSecondOfFour,
    kThirdOfFour,
    kColour,  // cartridges
    kPhoto,
    kMissing,
    kUnknown,
    kAlternateColour,
    kGenericBlack,
    kGenericColour,
    kGenericPhoto,
    kGenericAlternateColour,
  };
  enum BmpType { kOldPictures, kPictures };
  /// The numbers of the pictures from empty to full; the one before them stands for an unknown level.
  struct Series {
    UINT first = 0, last = 0;
  };
  static Series seriesOf(InkColor colour, BmpType type);

  CGUIInkTank() = default;
  /// The number is not used.
  explicit CGUIInkTank(int) {}

  BmpType SetBmpType(BmpType type) { return type_ = type; }
  /// Chooses the series of pictures. Shows with the next level.
  void SetColor(InkColor colour);
  /// Below 0 and above 100 it is unknown. Without a module the search chain is asked for the picture.
  void SetInkPercent(int percent, HINSTANCE module = nullptr);
  void DrawInkLevel(HINSTANCE module = nullptr);

  // What a tank was said to hold changes nothing in its picture.

  int SetInkLevel(int) { return DrawInkLevel(), 0; }
  int SetDropCount(int) { return DrawInkLevel(), 0; }
  int CalculatePagesRemaining() const { return 0; }
  CString GetContainerLabel() const { return {}; }

private:
  UINT picture() const;

  BmpType type_ = kPictures;
  int percent_ = -1;
  Series series_;
  CSpy spy_;
};

}  // namespace kiv
