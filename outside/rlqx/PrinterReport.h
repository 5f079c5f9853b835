#pragma once
#include <cstring>
#include <type_traits>

#include "outside/rlqx/PrinterFacts.h"
#include "ui/util/registry/StatusRecords.h"

namespace kiv {

/// All that the windows are told of a printer, as one value.
struct PrinterReport {
  int status;
  BYTE alert[4];
  int alertCount;
  int media, media2;
  INKINFO ink;
  ALIGNINFO alignment;
  PORTINFO port;

  /// What the printer says. What the computer keeps stays as it is: logical and saved cartridges, alignment.
  void take(const PrinterFacts& facts);
  void setPort(DWORD type, const std::string& serialNumber);

  /// Into the windows' own records. The bytes of the alert are not copied: they keep their place as long as this does.
  void copyTo(STATUSINFO& status);

  bool operator==(const PrinterReport& other) const { return !memcmp(this, &other, sizeof other); }
};
static_assert(std::has_unique_object_representations_v<PrinterReport>);

/// A copy with which a window may do what it likes.
struct HandedReport {
  explicit HandedReport(PrinterReport& report) : port(report.port) { report.copyTo(status); }
  HandedReport(const HandedReport&) = delete;

  STATUSERROR error{};
  INKINFO ink{};
  ALIGNINFO alignment{};
  PORTINFO port;
  STATUSINFO status{
      .iStatus = 0, .lpStatusError = &error, .iMedia = 0, .iMedia2 = 0, .lpInk = &ink, .lpAlign = &alignment};
};

}  // namespace kiv
