#pragma once
#include <string>

#include "driver/settings/LCDEVMODE.h"
#include "ui/util/registry/StatusRecords.h"

namespace kiv {

// How the log writes a value: its type, itself, and the end of the line. Numbers of the system's type LONG have to be
// widened to be called "(long)": for the compiler they are ints.

std::string toLogText(int value);
std::string toLogText(DWORD value);
std::string toLogText(long value);
std::string toLogText(float value);
/// Null is "NULL".
std::string toLogText(const char* text);
std::string toLogText(const BYTE* bytes, int count);

// Records: a heading, then a line for each field. A record that is not there is NULL.

std::string toLogText(const INKINFO* record);
std::string toLogText(const ALIGNINFO* record);
std::string toLogText(const STATUSINFO* record);
std::string toLogText(const PORTINFO* record);
std::string toLogText(const LCDEVMODE* record);
std::string toLogText(const UPDPROXYINFO* record);
std::string toLogText(const SUBNETINFO* record);
std::string toLogText(const PRINTERPORTINFO* record);

}  // namespace kiv
