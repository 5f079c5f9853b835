/*
 * Sends files and commands to the printer through the host once the printer is ready, and turns a
 * failed answer into a box over the window that asked.
 */
#include "ui/status/maintenance/printing.h"

#include "framework/base/Exception.h"
#include "ui/status/resources/maintenance.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {

static CString explain(int answer, UINT nothing) {
  if (answer == ERROR_NOT_FOUND && nothing) return getText(nothing);
  if (answer == RPC_S_SERVER_UNAVAILABLE) return getText(IDS_NO_SPOOLER);
  return getSystemMessage(answer).c_str();
}

bool hasSucceeded(CWnd& window, int answer, UINT nothing) {
  // A window that has gone gives false even after a success, so callers can stop on false alone.
  // No box is shown for it either.
  if (answer == ERROR_SUCCESS || !window.m_hWnd) return window.m_hWnd;
  CString title;
  window.GetTopLevelParent()->GetWindowText(title);
  QnlMessageBox(window, explain(answer, nothing), title, MB_ICONEXCLAMATION);
  return false;
}

void printFile(CTSATabDlg& centre, CWnd& window, const char* name) {
  if (!centre.CheckPrinterReady()) return;
  CString file = getOwnFolder() + name;
  hasSucceeded(window, centre.DoCallback(CBSendFile, file.GetBuffer()));
}

void sendCommand(CTSATabDlg& centre, CWnd& window, std::span<const BYTE> command) {
  if (!centre.CheckPrinterReady()) return;
  // The host is given a pointer it could write through, so it gets a copy.
  std::vector<BYTE> bytes(command.begin(), command.end());
  hasSucceeded(window, centre.DoCallback(CBSendBytes, bytes.data(), static_cast<int>(bytes.size())));
}

}  // namespace kiv
