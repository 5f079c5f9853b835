/*
 * Holds the library's single MFC application object, which notes its module handle at start.
 */
#include "ui/ports/PortsApp.h"

namespace kiv {
namespace {

PortsApp application;

}  // namespace

PortsApp& portsApp() {
  return application;
}

BOOL PortsApp::InitInstance() {
  module_ = AfxGetInstanceHandle();
  return CWinApp::InitInstance();
}

}  // namespace kiv
