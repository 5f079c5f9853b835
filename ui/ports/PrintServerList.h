#pragma once
#include <afxwin.h>

#include <string>
#include <vector>

namespace kiv {

/// The file in which print servers with their ports go from one computer to the next: a record for each device.
///
///   <Address>10.0.0.7</Address><MacAddress>0200001A2B3C</MacAddress><PortType>Usb1</PortType>
///   <Portname>Office</Portname><TrueEndOfJob>1</TrueEndOfJob>                           on the same line
///
/// Both calls ask the system for each device, so they are a worker's, for one at a time. They raise what keeps the file
/// from being read or written.
class PrintServerList {
public:
  /// All devices at these addresses.
  static void exportTo(CFile& file, const std::vector<std::string>& addresses);
  /// Devices that have a port keep it. Records that say too little are skipped. Ends with what the spooler answers when
  /// it cannot say which names of ports are free.
  static int importFrom(CFile& file);
};

}  // namespace kiv
