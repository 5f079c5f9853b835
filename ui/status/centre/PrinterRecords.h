#pragma once
#include "ui/status/StatusCentre.h"

namespace kiv {

/// The centre's own copy of what the host knows of the printer. Only the bytes of an alert stay the host's.
class PrinterRecords {
public:
  PrinterRecords() = default;
  PrinterRecords(const PrinterRecords&) = delete;

  void CopyStatusInfo(const STATUSINFO* status);
  void CopyPortInfo(const PORTINFO* port);

  /// Nobody knows how printers at an unknown port are: they count as ready.
  bool isReady() const { return m_InfoStruct.iStatus == 1 || port.iPortType == kUnknownPort; }
  bool isOnNetwork() const { return port.iPortType >= 5 && port.iPortType <= 7; }
  static constexpr DWORD kParallelPort = 1, kOtherParallelPort = 2, kUsbPort = 3, kUnknownPort = 9;

  /// Whether the printer has ink tanks, and no cartridges.
  bool hasTanks() const { return ink.InkStyle == 1; }

  INKINFO ink{};
  ALIGNINFO align{};
  STATUSERROR alert{};
  PORTINFO port{};
  /// The host fills it, with the records above.
  STATUSINFO m_InfoStruct{0, &alert, 0, 0, &ink, &align};
};

}  // namespace kiv
