#pragma once
#include <windows.h>

#include <string>

namespace kiv {

class KivClient;

// Which devices are ports. Those that look for devices use the system library in this process, which needs no host;
// codes are the system's, 126 without it.

/// Has all transports look for their devices.
int discoverDevices(const char* transport);
/// Records the devices of these transports as ports that the spooler lists.
int listDevices(const char* transports);
// The same through the host: on Windows 9x.
int searchThroughHost();
int listThroughHost(const char* transports);
int findThroughHost(const std::string& portName, DWORD& device);
/// The device whose port has that name.
int findDevice(const std::string& portName, DWORD& device);

/// Whether it is worth while to open a device at once that was away a moment ago. On USB that costs next to nothing,
/// also in vain; on the network it sets off a search. Any client may have deleted the device's record: then it is found
/// anew.
bool mayBeBack(const std::string& portName, DWORD device);

/// Records a device as a port. Without a name its own is read, and its address; then a monitor for inkjet printers
/// drops the ports of other models.
void recordPort(DWORD device, bool isListed, const std::string& name = "");

/// Finds the one network printer at an address, or has it discovered, and selects it: it is the one that the next
/// "AddPort" names. 1241 when there is none, 1168 when there are several, 183 when it has a port already.
///
///   <Address>10.0.0.7</Address>                                the address, perhaps with a <PortType>
///   <SilentInstall>10.0.0.7:Lpt1</SilentInstall>               both in one
int addPortByAddress(const std::string& properties);
/// Checks the name first.
int addNamedPort(const std::string& properties, const std::string& name);

DWORD getSelectedDevice();
/// 183 when it has a port: another name would leave the printer on the old one without its device.
int checkSelectedDevice();

/// How many adapters of each kind a print server has: parallel, serial, USB. They can then be selected by kind.
int countAdapters(const std::string& properties, BYTE (&counts)[3]);
/// 6 when the last print server has none of that kind.
int selectAdapter(const std::string& portType);

/// Port handles are pointers to the spooler, and numbers to the system.
inline HANDLE toPortHandle(DWORD handle) {
  return reinterpret_cast<HANDLE>(static_cast<ULONG_PTR>(handle));
}
inline DWORD fromPortHandle(HANDLE handle) {
  return static_cast<DWORD>(reinterpret_cast<ULONG_PTR>(handle));
}

}  // namespace kiv
