#pragma once
// vrkatsa, the status centre; StatusCentre.h says how its host drives it.
//
//   vrkatsa/       the exports
//   centre/        the one object that has all windows, the way to the host, and the end
//   resources/     texts, dialogs and pictures, in libraries of their own
//
// How it ends. The centre lives as long as one of its windows does. When the last one reports its end, the host is told, and
// from then on nobody finds the centre any more; a new one may begin at once. Handlers of closed windows may still be under
// way, so the objects go when the outermost call into the library has returned:
//
//   a handler --> close() --> ShutDown --> CBNotifyTSAClosed --> end(): windows close, objects wait
//   <------------------------------------------------------------ the handler returns
//   <-- the export or the message returns: windows' objects, the centre, the resource library
//
// After every modal run, and after all that serves messages meanwhile, hasEnded() is the first question.

#include <memory>

#include "ui/status/StatusCentre.h"
#include "ui/status/centre/CentreWindow.h"
#include "ui/status/centre/StatusLibrary.h"

namespace kiv {

/// The one central object, and the main window, when there is one.
class CTSATabDlg : public CDialog {
public:
  CTSATabDlg();

  /// The newest that has not ended; null when there is none.
  static CTSATabDlg* current();

  /// Opens what the topic names, also in a centre that has other windows. 1 when a window stays open.
  int Init(const char* printer, int topic, STATUSINFO* status, PORTINFO* port, TSACallback* callback);

  /// Asks the host, and logs it. 0 without one, and when the centre has ended.
  int DoCallback(int code, void* data = nullptr, int first = 0, int second = 0);

  /// A window has closed, or something is done that leaves none: ends the centre when nothing else is open. A caller's last
  /// act, or followed by hasEnded().
  void ShutDown(int kind);
  /// Closes all windows without a word to the host.
  void end();
  bool hasEnded() const { return hasEnded_; }

  /// Opens a window beside the others; false when it cannot be made, or when there is one of that kind.
  bool open(WindowKind kind, std::unique_ptr<CentreWindow> window, bool isHidden = false);
  /// Waits until it has closed. False when the centre has ended meanwhile.
  bool run(WindowKind kind, std::unique_ptr<CentreWindow> window, INT_PTR* result = nullptr);
  bool isOpen(int kind) const;
  /// The open window of that kind, or null.
  CentreWindow* find(int kind) const { return isOpen(kind) ? windows_[kind].get() : nullptr; }

private:
  bool isAnyOpenBut(int kind) const;
  void discardClosed();
  void OnOK() override {}
  void OnCancel() override;

  StatusLibrary library_;  // all windows are made of it
  TSACallback* callback_ = nullptr;
  std::unique_ptr<CentreWindow> windows_[kKinds];
  bool isBeingMade_[kKinds]{};  // it has no window yet
  bool hasEnded_ = false;
};

}  // namespace kiv
