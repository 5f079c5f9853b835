#pragma once
#include <afxcmn.h>

#include "ui/prefs/model/PrinterSettings.h"
#include "ui/util/controls/CGUIFont.h"
#include "ui/util/controls/transbkstatic.h"

namespace kiv {

/// Asks for a size of paper, in inches or millimetres. It can be typed, or set by arrows and sliders; a picture shows
/// its shape. Nothing changes before OK.
class CustomPaperSizeDlg : public CDialog {
  DECLARE_DYNAMIC(CustomPaperSizeDlg)
public:
  explicit CustomPaperSizeDlg(PrinterSettings& settings);

protected:
  BOOL OnInitDialog() override;
  BOOL PreTranslateMessage(MSG* message) override;
  void OnOK() override;
  DECLARE_MESSAGE_MAP()

private:
  /// Width or height. A length counts in the units that are chosen: whole millimetres, or tenths of an inch.
  struct Side {
    struct Range {
      int least, most;
    };
    Range millimetres{}, tenths{};
    int usual = 0;  // in millimetres
    double length = 0;
    CSliderCtrl slider;  // in millimetres
    CSpinButtonCtrl arrows;
  };

  void OnChange(UINT field);
  void OnInches();
  void OnMillimetres();
  void OnHScroll(UINT code, UINT position, CWnd* control);
  void OnVScroll(UINT code, UINT position, CWnd* control);
  BOOL OnEraseBkgnd(CDC* target);
  BOOL OnHelpInfo(HELPINFO* info);
  void OnContextMenu(CWnd* control, CPoint point);

  void takeSize(Side& side, float stored);
  float toStored(const Side& side) const;
  int toMillimetres(double length) const;
  void useUnits(bool isMetric);
  /// Puts the length into its field, which brings the rest in line.
  void show(Side& side);
  /// False, and a warning, when the printer takes no such paper.
  bool check();

  PrinterSettings& settings_;
  Side width_, height_;
  bool isMetric_ = false;
  CGUIFont font_;
  transbkstatic warning_;
};

}  // namespace kiv
