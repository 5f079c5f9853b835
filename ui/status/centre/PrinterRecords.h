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

  /// Also when nobody knows: printers at an unknown port say nothing, and others need a moment.
  bool mayBeReady() const {
    const int status = m_InfoStruct.iStatus;
    return status == STATUSINFO::kReady || status == STATUSINFO::kAsked ||
           port.iPortType == PORTINFO::kUnknown;
  }
  bool isOnNetwork() const { return PORTINFO::isNetwork(port.iPortType); }

  /// Whether the printer has ink tanks, and no cartridges.
  bool hasTanks() const { return ink.InkStyle == INKINFO::kTanks; }

  INKINFO ink{};
  ALIGNINFO align{};
  STATUSERROR alert{};
  PORTINFO port{};
  /// The host fills it, with the records above.
  STATUSINFO m_InfoStruct{0, &alert, 0, 0, &ink, &align};
};

}  // namespace kiv
