#pragma once
#include <array>
#include <optional>
#include <string>

#include "api/Events.h"
#include "framework/base/Data.h"

namespace kiv {

/// What a printer is connected to, as everybody calls it who gets a PORTINFO.
enum PortType : DWORD { kParallelPort = 1, kUsbPort = 3, kNetworkPort = 5, kUnknownPort = 9 };

/// What was seen of a printer, and heard from it.
struct PrinterFacts {
  /// As the windows' records count it.
  enum Status { kSilent = 0, kReady = 1, kPrinting = 2, kNeedsHelp = 4 };
  using Alert = std::array<BYTE, 2>;

  /// What the printer tells of its ink, cartridges and trays.
  struct Supplies {
    static constexpr BYTE kNoInk = 0xFF;

    BYTE style;
    std::array<BYTE, 7> levels;
    std::array<BYTE, 2> cartridges, areChanged, media;
  };

  DWORD portType = 0;  // until it has been looked for
  std::string serialNumber = {};
  LONG state = PRINTER_IDLE_AND_OKAY;  // of the system's own work with it
  int code = ERROR_SUCCESS;            // with which the last open or question ended
  bool standsStill = false;            // the document that the spooler prints

  // From the printer's last answer, or from an alert after it.

  bool hasAnswered = false;
  bool isPrinting = false;
  Alert trouble = {};
  std::optional<Supplies> supplies = {};

  // These leave what is no such packet.

  void takeAnswer(const Data& cache);
  void takeAlert(const Data& alert);

  /// In `alert` what is wrong, when somebody has to help it.
  Status judge(Alert& alert) const;
};

}  // namespace kiv
