#pragma once
#include "ui/prefs/main/PageSelector.h"
#include "ui/prefs/main/Summary.h"
#include "ui/prefs/options/OptionsMenuDlg.h"
#include "ui/prefs/saved/SavedSettingsMenuDlg.h"
#include "ui/prefs/tasks/TaskMenuDlg.h"
#include "ui/util/controls/CTransStaticBmp.h"
#include "ui/util/controls/transbkstatic.h"
#include "ui/util/registry/StatusRecords.h"

namespace kiv {

/// The window of the preferences, for one printer:
///
///   +-----------+-[tasks]-[saved settings]-[options]--+
///   | Quality   | the pages                           |
///   |  summary  |                                     |
///   +-----------+                                     |
///   | Paper     |                                     |
///   +-----------+                                     |
///   | Layout    |                                     |
///   |           |             [OK] [Cancel] [Help]    |
///   +-----------+-------------------------------------+
///
///   PrintPrefsDialog window;
///   window.SetSettings(&settings);
///   window.SetPrinterState(&status, &port);
///   if (window.DoModal() == IDOK) ...
///
/// It paints all of its ground in WM_ERASEBKGND, and brings the summary up to date with it. The first paint also makes
/// the printer's registry keys, and from then on settings that do not go together are asked about.
class PrintPrefsDialog : public CDialog, public SettingsWindow {
  DECLARE_DYNAMIC(PrintPrefsDialog)
public:
  PrintPrefsDialog();
  ~PrintPrefsDialog() override;

  void SetSettings(PrinterSettings* settings);
  void SetPrinterState(const STATUSINFO* status, const PORTINFO* port);

  int askConflict(const ConflictQuestion& question) override;
  void UpdateTabButton() override { selector_.update(); }
  void redraw() override { Invalidate(); }
  void redrawSummary() override;

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  /// Pages and their sheet have seen the message before.
  BOOL PreTranslateMessage(MSG* message) override;
  void OnOK() override;
  void OnCancel() override { EndDialog(IDCANCEL); }
  DECLARE_MESSAGE_MAP()

private:
  BOOL OnEraseBkgnd(CDC* dc);
  void OnTimer(UINT_PTR timer);
  void OnSysCommand(UINT command, LPARAM place);
  void OnHelpButton();
  BOOL OnHelpInfo(HELPINFO* request);
  void OnSysColorChange();
  void OnPaletteChanged(CWnd* window);
  BOOL OnQueryNewPalette();

  void loadResources();
  void prepareButtons();
  void prepareSummary();
  void showSummary(CDC& dc);
  void show(CWnd& label, CDC& dc, const CString& text);

  /// What is remembered for this printer, whose keys are made when it is new.
  void start();

  /// Alt with the letter of a menu. Menus do not open each other.
  bool openMenu(char key);
  void OpenTaskMenu() { taskMenu_.open(tasks_); }
  void OpenSavedSettingsMenu() { savedSettingsMenu_.open(savedSettings_); }
  void OpenOptionsMenu() { optionsMenu_.open(options_); }

  PrinterSettings* settings_ = nullptr;
  HMODULE resources_ = nullptr;  // held as long as the window is there
  bool isStarted_ = false;

  PrinterPropSheet sheet_;
  PageSelector selector_;
  CMenuButton tasks_, savedSettings_, options_;
  TaskMenuDlg taskMenu_;
  SavedSettingsMenuDlg savedSettingsMenu_;
  OptionsMenuDlg optionsMenu_;
  CTransStaticBmp edge_, brand_;

  static constexpr int kItems = 6;
  Summary::Product product_;
  transbkstatic names_[kItems], values_[kItems];
  CTransStaticBmp qualityPicture_, paperPicture_, layoutPicture_;

  CGUIFont font_;
  CPalette256 palette_;
};

}  // namespace kiv
