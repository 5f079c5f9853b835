#pragma once
#include "ui/scan/CChooseScannerDlg.h"
#include "ui/scan/ScanCore.h"
#include "ui/scan/ScanPage.h"
#include "ui/scan/image/Geometry.h"
#include "ui/scan/image/Image.h"

namespace kiv {

class CScanTestDlg;

/// Which scanner scans what, and how; and the two buttons that do it.
class CScanSettingsPage : public ScanPage {
public:
  explicit CScanSettingsPage(CScanTestDlg& main) : main_(main) {}

  /// What is to be scanned.
  void showArea(const ScanInfo::Area& area);

  // As they stand in the boxes; people may type there, too.

  int getResolutionX() const { return atoi(getText(IDC_RESOLUTION_X)); }
  int getResolutionY() const { return atoi(getText(IDC_RESOLUTION_Y)); }
  /// Colour for what is none.
  int32_t getColourMode() const;
  /// For the next scan.
  void takeArea() const;

private:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;

  // ---- scanner ------------------------------------------------------------------------------------------

  void OnScanTypeChange();
  void OnColourModeChange();
  void OnContentChange();
  void OnSelectScanSource();
  void showCodeType();
  CString QueryFirstDeviceName();
  void OnCheckStatus() { CheckScannerStatus(); }
  /// Shows the scanner's state, and waits for its lamp. Whether it is ready.
  bool CheckScannerStatus();
  /// Answers the status with which the wait ends.
  ScannerStatus waitForLamp(ScannerStatus status);

  // ---- the names on the device's panel ------------------------------------------------------------------

  void OnAddAppName();
  void OnRemoveAppName();
  void OnSendAppList();

  // ---- crop ---------------------------------------------------------------------------------------------

  void OnMagicChop();
  void OnAutoCrop();
  void OnHScroll(UINT code, UINT position, CWnd* slider);

  // ---- scan and preview: ScanAndPreview.cpp -------------------------------------------------------------

  void OnScan();
  void OnPreview();
  /// Whether a scanner is chosen.
  bool hasSource();
  void takeResolution();
  void scan();
  void preview();
  void findRegions();
  void cropAutomatically();
  /// Where the current image is not white.
  bool findCrop(RECT& crop);
  int getTolerance() const { return tolerance_.GetPos(); }

  CScanTestDlg& main_;
  CChooseScannerDlg chooser_;
  CListBox names_;
  CSliderCtrl tolerance_;
  CSize canvasSize_;  // the usual one, in the eyes of those who place rectangles on it
  Resolution drawn_;  // of the image that was drawn last for this page

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
