/*
 * Turns the name of a kind of page into an address and opens it through the shell or with the
 * browser's own command. The FollowLink overloads store ink and serial number in members and end
 * in open(), which resolves the address with all that has been stored so far. When the shell
 * fails, GotoURL goes on to GotoURLManually. Each stage is logged through spy_.
 */
#include "ui/util/links/CGUIUrlLink.h"

#include <shellapi.h>

#include "ui/util/links/WebBrowser.h"
#include "ui/util/services/ActivityTracker.h"
#include "ui/util/services/startProgram.h"

namespace kiv {

IMPLEMENT_DYNAMIC(CGUIUrlLink, CGUILink)

CGUIUrlLink::CGUIUrlLink() {
  lookLikeWebLink();
}

// ---- following ----------------------------------------------------------------------------------------------

void CGUIUrlLink::FollowLink(const CString& link, BOOL useShell) {
  open(link, useShell);
}
void CGUIUrlLink::FollowLink(const CString& link, const char* serialNumber, BOOL useShell) {
  constexpr int kLength = 31;
  // Stored before open(), which hands it to WebAddress. Of 40 characters the first 31 remain, and
  // a null pointer gives an empty string.
  serialNumber_ = CString(serialNumber).Left(kLength);
  if (open(link, useShell)) WebContactHistory(link);
}
void CGUIUrlLink::FollowLink(const CString& link, const INKINFO* ink, BOOL useShell) {
  // Only the pointer is kept, and later calls without ink use it again, so the data must outlive
  // them.
  ink_ = ink;
  FollowLink(link, useShell);
}
void CGUIUrlLink::FollowLink(const CString& link, const INKINFO* ink, const char* serialNumber,
                             BOOL useShell) {
  ink_ = ink;
  FollowLink(link, serialNumber, useShell);
}

bool CGUIUrlLink::open(const CString& link, BOOL useShell) {
  if (auto found = WebAddress(product_, spy_, ink_, serialNumber_).GetURL(link)) target_ = *found;
  spy_.OutputData("CGUIUrlLink::FollowLink()");
  spy_.OutputData(link);
  // False also keeps the visit from being counted.
  if (target_.address == WebAddress::kNoPage) return false;
  // An order file goes to the browser's program even when the caller asks for the shell.
  if (useShell && !target_.isOrderFile)
    GotoURL(target_.address, SW_SHOW);
  else
    GotoURLManually(target_.address, SW_SHOW);
  return true;
}

void CGUIUrlLink::WebContactHistory(const CString& link) {
  ActivityTracker tracker;
  // The loop does not stop at the first match: each kind that has a usage item and whose setting
  // equals the link is counted.
  for (const WebAddress::Kind& kind : WebAddress::kinds())
    if (kind.usageItem && product_.CompareSetting(kind.link, link))
      tracker.WriteData(kind.usageItem, serialNumber_);
}

// ---- opening ------------------------------------------------------------------------------------------------

HINSTANCE CGUIUrlLink::GotoURL(const CString& address, int show) {
  spy_.OutputData("CGUIUrlLink::GotoURL()");
  spy_.OutputData(address);
  spy_.OutputData(show);
  const HINSTANCE result = ShellExecuteA(nullptr, "open", address, nullptr, nullptr, show);
  const auto code = reinterpret_cast<INT_PTR>(result);
  // The handle is really a number. A result of 2, file not found, is no success and leads on to
  // the browser's program.
  if (code > kLastShellFailure) return result;
  spy_.OutputData("ShellExecute() Failed...return code");
  spy_.OutputData(static_cast<int>(code));
  return GotoURLManually(address, show);
}

HINSTANCE CGUIUrlLink::GotoURLManually(const CString& address, int show) {
  spy_.OutputData("CGUIUrlLink::GotoURLManually()");
  spy_.OutputData(address);
  spy_.OutputData(show);
  const CString command = getBrowserCommand(address);
  if (command.IsEmpty()) return nullptr;
  spy_.OutputData("CGUIUrlLink::GotoURLManually()...CreateProcess()");
  spy_.OutputData(command);
  // startProgram answers with an error code, so zero means that the program runs.
  const DWORD failure = startProgram(command.GetString());
  const BOOL hasStarted = failure == ERROR_SUCCESS;
  spy_.OutputData("CGUIUrlLink::GotoURLManually()...CreateProcess return code");
  spy_.OutputData(hasStarted);
  if (!hasStarted) {
    spy_.OutputData("CreateProcess()...GetLastError()");
    spy_.OutputData(failure);
  }
  return reinterpret_cast<HINSTANCE>(INT_PTR{hasStarted});
}

void CGUIUrlLink::ReportError(int code) {
  const CString message = describeLinkFailure(code);
  if (product_.CompareSetting("IDO_DEBUGMSG", 1)) AfxMessageBox(message, MB_OK | MB_ICONEXCLAMATION);
  spy_.OutputData("CGUIUrlLink::ReportError()");
  spy_.OutputData(message);
}

}  // namespace kiv
