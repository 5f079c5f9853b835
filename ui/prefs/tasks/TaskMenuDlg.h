#pragma once
#include "ui/prefs/menus/SlidingMenu.h"
#include "ui/prefs/model/PrinterSettings.h"
#include "ui/util/controls/CTransStaticBmp.h"

namespace kiv {

/// The menu under the button "Tasks": each item leads through one kind of print, and sets all that it needs. The menu
/// can open by itself when the preferences do.
class TaskMenuDlg : public SlidingMenu {
public:
  TaskMenuDlg() : SlidingMenu(5044) {}

  void SetSettings(PrinterSettings* settings) { settings_ = settings; }

protected:
  BOOL OnInitDialog() override;
  BOOL PreTranslateMessage(MSG* message) override;
  BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
  std::vector<Entry> makeEntries() override;
  Rest getRest() const override;
  void drawOn(CDC& dc) override { head_.DrawBmp(&dc); }
  void drawFrames(CDC& dc) override;
  DECLARE_MESSAGE_MAP()

private:
  BOOL OnHelpInfo(HELPINFO* request);
  /// The rectangle without what the picture at its top leaves free.
  void takeShape();
  void storeShowOnStartup();

  PrinterSettings* settings_ = nullptr;
  CTransStaticBmp head_;
};

}  // namespace kiv
