#include "ui/status/maintenance/printing.h"

#include "framework/base/Exception.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {

bool hasSucceeded(CWnd& window, int answer) {
  if (answer == ERROR_SUCCESS || !window.m_hWnd) return window.m_hWnd;
  CString title;
  window.GetTopLevelParent()->GetWindowText(title);
  QnlMessageBox(window, getSystemMessage(answer).c_str(), title, MB_ICONEXCLAMATION);
  return false;
}

void printFile(CTSATabDlg& centre, CWnd& window, const char* name) {
  if (!centre.CheckPrinterReady()) return;
  CString file = getOwnFolder() + name;
  hasSucceeded(window, centre.DoCallback(CBSendFile, file.GetBuffer()));
}

void sendCommand(CTSATabDlg& centre, CWnd& window, std::span<const BYTE> command) {
  if (!centre.CheckPrinterReady()) return;
  std::vector<BYTE> bytes(command.begin(), command.end());
  hasSucceeded(window, centre.DoCallback(CBSendBytes, bytes.data(), static_cast<int>(bytes.size())));
}

}  // namespace kiv
