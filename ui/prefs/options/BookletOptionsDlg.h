#pragma once
#include "ui/prefs/model/PrinterSettings.h"
#include "ui/prefs/window/NumberList.h"
#include "ui/util/controls/CGUIFont.h"
#include "ui/util/controls/TransStaticEdit.h"

namespace kiv {

/// How many sheets are folded together, and whether a sheet tells how to print their other side.
class BookletOptionsDlg : public CDialog {
  DECLARE_DYNAMIC(BookletOptionsDlg)
public:
  explicit BookletOptionsDlg(PrinterSettings& settings) : CDialog(5382), settings_(settings) {}

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override;
  DECLARE_MESSAGE_MAP()

private:
  void OnHelp();
  BOOL OnHelpInfo(HELPINFO* request);
  void OnContextMenu(CWnd* control, CPoint);

  PrinterSettings& settings_;
  NumberList sheets_;
  TransStaticEdit aboutBundles_, aboutInstructions_;
  CGUIFont font_;
};

}  // namespace kiv
