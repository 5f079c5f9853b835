/*
 * Copies settings between records whose parts differ in length: a general part of dmSize bytes
 * and, right behind it, the driver's own of dmDriverExtra bytes. WriteOutputDevMode() chooses the
 * output's lengths and leaves the copying to ConvertDevMode().
 */
#include "driver/settings/ConvertDevMode.h"

#include <algorithm>
#include <cstring>

namespace kiv {
namespace {

WORD versionOf(const DEVMODEW& record) {
  constexpr WORD kOlderSize = 212, kOlder = 0x400;
  if (record.dmSize == kOlderSize) return kOlder;
  return record.dmSize == sizeof(DEVMODEW) ? DriverDevMode::kSpecVersion : record.dmSpecVersion;
}

}  // namespace

LONG ConvertDevMode(const DEVMODEW& from, DEVMODEW& to) {
  // Kept aside, because copying the general part overwrites these fields.
  const WORD version = versionOf(to), driver = to.dmDriverVersion, size = to.dmSize, extra = to.dmDriverExtra;
  if (!versionOf(from) || !version) return -1;
  const size_t general = std::min(from.dmSize, size), own = std::min(from.dmDriverExtra, extra);
  auto* place = reinterpret_cast<char*>(&to);
  std::memcpy(place, &from, general);
  to.dmSpecVersion = version;
  to.dmDriverVersion = driver;
  to.dmSize = size;
  to.dmDriverExtra = extra;
  // The own parts start at different offsets. From 220 + 100 bytes to 212 + 40, 40 bytes move from
  // offset 220 to 212, and the answer is 252.
  std::memcpy(place + size, reinterpret_cast<const char*>(&from) + from.dmSize, own);
  return static_cast<LONG>(general + own);
}

bool WriteOutputDevMode(const DriverDevMode& record, const DEVMODEW* input, DEVMODEW& output, DWORD size) {
  if (size == sizeof record || !input) {
    std::memcpy(&output, &record, sizeof record);
    return true;
  }
  const DEVMODEW& own = record.general;
  const DEVMODEW& shape = input->dmSize < own.dmSize ? *input : own;
  const DEVMODEW& extra = input->dmDriverExtra < own.dmDriverExtra ? *input : own;
  // Needed before ConvertDevMode() runs, as it takes the target's lengths from here.
  output.dmSpecVersion = shape.dmSpecVersion;
  output.dmSize = shape.dmSize;
  output.dmDriverVersion = extra.dmDriverVersion;
  output.dmDriverExtra = extra.dmDriverExtra;
  return ConvertDevMode(own, output) > 0;
}

}  // namespace kiv
