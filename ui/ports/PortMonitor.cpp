/*
 * Turns each monitor command into a log line and one call of send(), which passes the command's
 * name and its input text over the handle that XcvHandle holds open. The caller must therefore
 * keep an XcvHandle alive around these calls. Apart from that, it repairs MFC's module handles
 * before a dialog needs them.
 */
#include "ui/ports/PortMonitor.h"

#include <algorithm>

#include "framework/log/Logger.h"
#include "ui/ports/PortsApp.h"
#include "ui/ports/XcvHandle.h"

namespace kiv {
namespace {

void note(const char* line, const std::string& input = "") {
  log(category::kPortMonitorUI, kLogDetail, [&] { return StringBuilder(line) << input; });
}

int send(const char16_t* command, const std::string& input, BYTE (*output)[3] = nullptr) {
  // An exception on the way becomes the returned code, and output is then left as it was.
  return guard([&] {
    XcvCalls calls;
    int code = calls.doXcvCall(XcvHandle::getCurrent(), input, command);
    // The pointer to an array carries its length, so sizeof gives 3 bytes. They are copied while
    // calls, which owns the buffer, still exists; commands without output pass null.
    if (output) std::copy_n(calls.getOutput(), sizeof *output, *output);
    return code;
  });
}

}  // namespace

int PortMonitor::doValidatePortName(const std::string& portName) {
  note("Calling XcvData(ValidatePort) portName=", portName);
  return send(u"ValidatePortName", portName);
}

int PortMonitor::doDiscoverPrintServer(const std::string& properties) {
  note("Calling XcvData(DiscoverPrintServer) address=", properties);
  return send(u"DiscoverPrintServer", properties);
}

int PortMonitor::doEnumExternalAdapter(const std::string& properties, BYTE (&counts)[3]) {
  note("Calling XcvData(EnumExternalAdapter portName=", properties);
  return send(u"EnumExternalAdapter", properties, &counts);
}

int PortMonitor::doSetPortType(const std::string& portType) {
  note("Calling XcvData(doSetPortType)");
  return send(u"SetPortType", portType);
}

int PortMonitor::doAddPort(const std::string& portName) {
  note("Calling XcvData(AddPort) portName=", portName);
  return send(u"AddPort", portName);
}

int PortMonitor::doDeletePort(const std::string& portName) {
  note("Calling XcvData(DeletePort) portName=", portName);
  return send(u"DeletePort", portName);
}

void PortMonitor::fixAfxPointers() {
  AFX_MODULE_STATE& state = *AfxGetModuleState();
  // Only the two handles can be put back, from the one that InitInstance() noted; a missing
  // application object is merely logged.
  if (AfxGetApp() && state.m_hCurrentInstanceHandle && state.m_hCurrentResourceHandle) return;
  note("PortMonitor::fixAfxPointers: Afx pointers NULL, restoring");
  if (!AfxGetApp()) note("PortMonitor::fixAfxPointers: AfxGetApp() could not be recoved");
  if (!state.m_hCurrentInstanceHandle) {
    note("PortMonitor::fixAfxPointers: fixing NULL afxCurrentInstanceHandle");
    state.m_hCurrentInstanceHandle = portsApp().getModule();
  }
  if (!state.m_hCurrentResourceHandle) {
    note("PortMonitor::fixAfxPointers: fixing NULL afxCurrentResourceHandle");
    state.m_hCurrentResourceHandle = portsApp().getModule();
  }
}

}  // namespace kiv
