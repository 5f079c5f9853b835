#pragma once
#include <afxcmn.h>
#include <afxwin.h>

#include <memory>

#include "framework/threads/Thread.h"
#include "ui/ports/DiscoverDevices.h"

namespace kiv {

/// Has the system look for print servers, and shows that it is at work. The search cannot be stopped: after Cancel it
/// ends by itself, without the dialog.
///
///                 found                     a moment later
///   searching ------------> the bar is full ----------------> IDOK
///        |      Cancel                      a moment later
///        +----------------> the bar is full ----------------> IDCANCEL
class WaitDlg : public CDialog {
  DECLARE_DYNAMIC(WaitDlg)
public:
  static constexpr UINT kTemplate = 1040;

  WaitDlg(CWnd* parent, DiscoverDevices::Targets targets)
      : CDialog(kTemplate, parent), targets_(std::move(targets)) {}
  ~WaitDlg() override;

private:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnCancel() override;
  void OnPaint();
  void OnTimer(UINT_PTR id);
  LRESULT OnDiscoverPrinter(WPARAM, LPARAM);
  LRESULT OnDiscovered(WPARAM, LPARAM);
  void finish(int result);

  const DiscoverDevices::Targets targets_;
  CProgressCtrl bar_;
  bool isPainted_ = false;
  int result_ = 0;  // none yet
  std::unique_ptr<Thread> search_;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
