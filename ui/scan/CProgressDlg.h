#pragma once
#include <afxcmn.h>

#include "ui/scan/resource.h"

namespace kiv {

/// How far the scan core is. It has no owner and no loop of its own: while the scan core works on this thread, each of
/// its reports handles one message of the window, which is how a click on Cancel arrives.
///
///   closed --- a report ---> shown --- 100 per cent, Cancel, or the end of the scan core's work ---> closed
class CProgressDlg : public CDialog {
public:
  // What the scan core calls: for scans, and for the processing of pictures. Each has a window of its own.

  static int CALLBACK ScanProgress(int percent, int reserved);
  static int CALLBACK ImageProgress(int percent, int reserved);
  /// When the scan core has come back without a last report.
  static void CloseAll();

private:
  int report(int percent, int goOn);
  void open();
  void close();
  void handleMessage();
  void show(int percent);

  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override {}
  /// The close box and Escape, too.
  void OnCancel() override;

  CProgressCtrl bar_;
  bool isClosed_ = true;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
