#pragma once
// VR__ruzi, the dialogs of the print monitor: ports of print servers are added, configured and deleted in them. What
// changes a port goes to the monitor as one of its commands; what the dialogs show comes from the system's client
// library.
//
//   Exports            what the spooler and the monitor call, with a window to stand before or none
//     AddPortDlg       the dialogs that they open
//       SelectPort     when a print server has several ports
//       EditDeviceList what print servers there are; DiscoverDevices asks where to look, WaitDlg looks
//         PrintServerList  takes them to other computers
//     ConfigurePortDlg
//   PortMonitor        the monitor's commands, for all dialogs and their workers
//     XcvHandle        the one way to the monitor that is open meanwhile
//     XcvCalls         the two roads it can take
//   SharedClient       the system's client, for all dialogs and their workers
//   AddressListDlg     what dialogs with a list of print servers have in common
//   KeepJobs           and those that say whether a port keeps its jobs
//   DialogWork         their workers
//   UtilRuZi           what all of them need

#include <afxwin.h>

namespace kiv {

/// The library itself, for its classes with windows and for whoever needs its handle.
class PortsApp : public CWinApp {
public:
  BOOL InitInstance() override;
  HINSTANCE getModule() const { return module_; }

private:
  HINSTANCE module_ = nullptr;
};

PortsApp& portsApp();

}  // namespace kiv
