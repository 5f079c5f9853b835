#pragma once
#include <array>
#include <optional>
#include <string>

#include "api/Events.h"
#include "framework/base/Data.h"
#include "ui/util/registry/StatusRecords.h"

namespace kiv {

/// What was seen of a printer, and heard from it.
struct PrinterFacts {
  using Alert = std::array<BYTE, 2>;

  /// What the printer tells of its ink, cartridges and trays.
  struct Supplies {
    static constexpr BYTE kNoInk = 0xFF;

    BYTE style;
    std::array<BYTE, 7> levels;
    std::array<BYTE, 2> cartridges, areChanged, media;
  };

  DWORD portType = 0;  // a PORTINFO::Type, once it has been looked for
  std::string serialNumber = {};
  LONG state = PRINTER_IDLE_AND_OKAY;  // of the system's own work with it
  int code = ERROR_SUCCESS;            // with which the last open or question ended
  bool standsStill = false;            // the document that the spooler prints
  std::optional<DWORD> askedAt = {};   // while the question is under way

  // From the printer's last answer, or from an alert after it.

  bool isKnown = false;      // there was one
  bool hasAnswered = false;  // and it said something
  bool isPrinting = false;
  Alert trouble = {};
  std::optional<Supplies> supplies = {};

  // These leave what is no such packet.

  void takeAnswer(const Data& cache);
  void takeAlert(const Data& alert);

  /// Whether an open or question with that end has not reached the printer.
  static bool hasMissed(int code);
  /// In `alert` what is wrong, when somebody has to help it.
  STATUSINFO::Status judge(Alert& alert) const;
};

}  // namespace kiv
