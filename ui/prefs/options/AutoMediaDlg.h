/*
 * Declares the dialog for paper detection, which keeps a reference to the settings and therefore
 * must not outlive them.
 */
#pragma once
#include "ui/prefs/model/PrinterSettings.h"
#include "ui/util/controls/CGUIFont.h"
#include "ui/util/controls/TransStaticEdit.h"

namespace kiv {

/// Whether the printer is to see which paper lies in it.
class AutoMediaDlg : public CDialog {
  DECLARE_DYNAMIC(AutoMediaDlg)
public:
  explicit AutoMediaDlg(PrinterSettings& settings) : CDialog(5390), settings_(settings) {}

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override;
  DECLARE_MESSAGE_MAP()

private:
  bool isTicked() const;
  void OnDetect();
  void OnCalibrate();
  void OnHelp();
  BOOL OnHelpInfo(HELPINFO*) { return OnHelp(), TRUE; }

  PrinterSettings& settings_;
  // Set by the first click on the box; while it is false, OK leaves the switch and the media type
  // as they are.
  bool isChanged_ = false;
  TransStaticEdit about_;
  CGUIFont font_;
};

}  // namespace kiv
