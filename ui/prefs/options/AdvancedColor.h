#pragma once
#include <afxcmn.h>

#include "ui/prefs/model/PrinterSettings.h"
#include "ui/util/controls/CGUIFont.h"
#include "ui/util/controls/transbkstatic.h"

namespace kiv {

/// How colours are printed, or how sharp: each product has one half of the dialog and hides the other. Only OK changes
/// the settings.
class AdvancedColor : public CDialog {
  DECLARE_DYNAMIC(AdvancedColor)
public:
  explicit AdvancedColor(PrinterSettings& settings);

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override;
  DECLARE_MESSAGE_MAP()

private:
  void hide(std::initializer_list<int> controls);
  void enable(std::initializer_list<int> controls, bool areEnabled);

  // Colours. The cartridges decide what can be chosen.

  void prepareColours();
  void chooseColours(UINT control);
  /// 0 marks nothing: an unknown choice stays what it is.
  void showColours(int control);
  void OnSmoothing() { smoothing_ = !smoothing_; }
  void storeColours();

  // Sharpness and the highest resolution, each only where the product has it.

  void prepareSharpness();
  void prepareResolution();
  void OnMaximumResolution() { hasMaximumResolution_ = !hasMaximumResolution_; }
  void OnHScroll(UINT, UINT, CWnd*) { sharpness_ = slider_.GetPos(); }

  BOOL OnEraseBkgnd(CDC* dc);
  void OnHelp();
  BOOL OnHelpInfo(HELPINFO* request);
  void OnContextMenu(CWnd* control, CPoint);

  PrinterSettings& settings_;
  const bool hasSharpness_, hasResolution_, isForColours_;
  bool hasBlack_ = false, hasColour_ = false, canPrintGray_ = false;

  LONG colourMode_, colour_, smoothing_;
  LONG sharpness_, hasMaximumResolution_;

  transbkstatic sharpnessName_, resolutionName_;
  CSliderCtrl slider_;
  CGUIFont font_, boldFont_;
};

}  // namespace kiv
