#pragma once
// Each family's entries have lines of their own in the log. Those who read logs know them, odd blanks and all.

#include <cstring>

#include "framework/log/Logger.h"

namespace kiv {

/// A "%" stands for a value. Null: the family has no such line.
struct FamilyTexts {
  const char *enumPorts, *enumFailed, *openPortEx, *notOurs;
  const char *startOther, *closeOther, *endOther, *endUnknown;
  const char *noQueue, *notSent, *ejected, *notEjected;
};

inline constexpr FamilyTexts kXcvTexts = {
    .enumPorts = "PrintMonitorXcv::enumPorts(level=% portListSize=%)",
    .enumFailed = "PrintMonitorXcv::enumPorts() caught exception",
    .openPortEx = "PrintMonitorXcv::openPortEx  portName= %",
    .notOurs = "Not our Port Monitor",
    .startOther = "PrintMonitorXcv::startDocPort -- not our Port Monitor",
    .closeOther = "PrintMonitorXcv::closePort() -- not our Port Monitor",
    .endOther = "PrintMonitorXcv::endDocPort -- not our Port Monitor",
    .endUnknown = "PrintMonitorXcv::endDocPort() endDocPort() cannot find information on printer",
    .noQueue = nullptr,
    .notSent = "PrintMonitorXcv::endDocPort() ::SetJob(SENT_TO_PRINTER) for jobId = % failed with error= %",
    .ejected = "PrintMonitorXcv::endDocPort() ::SetJob(LAST_PAGE_EJECTED) was successful for jobId = %",
    .notEjected =
        "PrintMonitorXcv::endDocPort() ::SetJob(LAST_PAGE_EJECTED) for jobId = % failed with error= %",
};

inline constexpr FamilyTexts kNtTexts = {
    .enumPorts = "PrintMonitorNT::enumPorts() level=% portListSize=%",
    .enumFailed = "PrintMonitorNT::enumPorts() caught exception",
    .openPortEx = "PrintMonitorNT::openPortEx() portName=%",
    .notOurs = " Not our Port Monitor",
    .startOther = "PrintMonitorXcv::startDocPort -- not our Port Monitor",
    .closeOther = "PrintMonitorNT::closePort -- not our Port Monitor",
    .endOther = "PrintMonitorNT::endDocPort -- not our Port Monitor",
    .endUnknown = "PrintMonitorNT::endDocPort() cannot find information on printer",
    .noQueue = "PrintMonitorNT::endDocPort() ::OpenPrinter() error=%",
    .notSent = "PrintMonitorNT::endDocPort() ::SetJob(SENT_TO_PRINTER) for jobId = % failed with error= %",
    .ejected = "PrintMonitorNt::endDocPort() ::SetJob(LAST_PAGE_EJECTED) was successful",
    .notEjected =
        "PrintMonitorNT::endDocPort() ::SetJob(LAST_PAGE_EJECTED) for jobId = % failed with error= %",
};

inline constexpr FamilyTexts kWin9xTexts = {
    .enumPorts = "PrintMonitor9x::enumPorts(level=%, portListSize=%)",
    .enumFailed = "Exception in enumPorts()",
    .openPortEx = "PrintMonitor9x::openPortEx(portName=%)",
    .notOurs = "Not our Port Monitor",
    .startOther = "PrintMonitor9x::startDocPort -- not our Port Monitor",
    .closeOther = "PrintMonitor9x::closePort(handle=%-- not our Port Monitor",
    .endOther = "PrintMonitor9x::endDocPort(handle=%-- not our Port Monitor",
    .endUnknown = nullptr,
    .noQueue = nullptr,
    .notSent = nullptr,
    .ejected = nullptr,
    .notEjected = nullptr,
};

/// The text with the values in its places; those that it has no place for are left out.
template <class... Values>
std::string fillIn(const char* text, const Values&... values) {
  StringBuilder line;
  [[maybe_unused]] auto place = [&](const auto& value) {
    const char* mark = strchr(text, '%');
    if (!mark) return;
    line << std::string(text, mark) << value;
    text = mark + 1;
  };
  (place(values), ...);
  return (line << text).str();
}

/// Writes such a text, if there is one.
template <class... Values>
void logDetail(const char* text, const Values&... values) {
  if (text) log(category::kPrintMonitor, kLogDetail, [&] { return fillIn(text, values...); });
}

}  // namespace kiv
