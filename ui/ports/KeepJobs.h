#pragma once
#include <afxcmn.h>
#include <afxwin.h>

namespace kiv {

/// "Keep jobs until printing completes" and its timeout, as both port dialogs have them. Ports have the setting for
/// themselves, but share the timeout. Where the template lacks the controls, the setting is off and nothing happens.
class KeepJobs {
public:
  /// Binds the controls; part of the dialog's own exchange.
  void exchange(CDataExchange* exchange);
  /// As it is stored. The timeout comes from the registry; no timeout leaves the field empty.
  void show(bool isOn);

  // The two boxes were clicked.

  void toggle();
  void toggleTimeout();

  /// Reads the field. False when it holds no valid timeout: the person has been told, and is there to type another one.
  bool takeTimeout();

  bool isOn() const { return isOn_; }
  /// Stores the timeout, when it matters. Answers a code.
  int saveTimeout() const;

private:
  void open();
  void enableMinutes(BOOL enable);

  CButton keepBox_, timeoutBox_;
  CEdit field_;
  CSpinButtonCtrl arrows_;
  bool isOn_ = false, hasTimeout_ = false;
  DWORD minutes_ = 0;
};

}  // namespace kiv
