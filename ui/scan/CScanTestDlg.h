#pragma once
#include <afxcmn.h>

#include "ui/scan/CDataDirectorPage.h"
#include "ui/scan/CImageProcessingPage.h"
#include "ui/scan/COutputSettingsPage.h"
#include "ui/scan/CPrinterSettingsPage.h"
#include "ui/scan/CScanSettingsPage.h"
#include "ui/scan/CScanTestApp.h"
#include "ui/scan/StaticEdit.h"

namespace kiv {

/// The main window. Its pages lie in the tab control; two more are reached through the data director's buttons.
class CScanTestDlg : public CDialog {
public:
  explicit CScanTestDlg(StartCode startCode) : CDialog(IDD_MAIN), startCode_(startCode) {}

  CScanSettingsPage scanSettings{*this};
  CImageProcessingPage imageProcessing;
  CDataDirectorPage dataDirector{*this};
  CPrinterSettingsPage printerSettings{*this};
  COutputSettingsPage outputSettings{*this};
  StaticEdit canvas;

  /// In place of the others.
  void ShowPage(CDialog& page);
  BOOL PreTranslateMessage(MSG* message) override;

private:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  /// Enter. Only an OK button would end the window, and there is none.
  void OnOK() override {}
  void offerAbout();
  void createPages();
  /// On a small display the canvas becomes smaller and the pages lower. Answers the canvas's share of its usual size.
  double fitDisplay();

  void OnSysCommand(UINT command, LPARAM parameter);
  void OnSelChangeTab(NMHDR*, LRESULT* result);

  // What the command line asks for. All answer whether the program has done its work, and may end.

  void RunStartAction();
  bool PerformStartAction();
  bool sendTo(SCSendInfo::Destination destination);
  bool sendToFile();
  bool askPanel();

  const StartCode startCode_;
  CTabCtrl tabs_;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
