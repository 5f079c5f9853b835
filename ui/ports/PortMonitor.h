#pragma once
#include <windows.h>

#include <string>

namespace kiv {

/// The print monitor's commands, on the way that is open (XcvHandle). Each answers the monitor's code, 0 for success,
/// or that of what kept the command from reaching it. Any thread may call.
class PortMonitor {
public:
  /// 52 when there is a port of that name.
  static int doValidatePortName(const std::string& portName);

  // These three take properties that hold the print server's address: <Address>10.0.0.7</Address>

  /// Selects the one device at the address. 1241 when there is none, 183 when it has a port, 1168 when there are
  /// several.
  static int doDiscoverPrintServer(const std::string& properties);
  /// How many parallel, serial and USB ports the server has, in that order.
  static int doEnumExternalAdapter(const std::string& properties, BYTE (&counts)[3]);
  /// Selects one of them instead, such as "Lpt1".
  static int doSetPortType(const std::string& portType);

  /// Gives the selected device a port; 183 when it has one.
  static int doAddPort(const std::string& portName);
  static int doDeletePort(const std::string& portName);

  /// A call from outside can find the classes for windows without this module's handles: then no dialog would find its
  /// template. Puts back what is known.
  static void fixAfxPointers();
};

}  // namespace kiv
