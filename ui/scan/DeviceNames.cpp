/*
 * Asks the scan core for its scanners in two calls, first for their number and then for the
 * records, and turns these into names. Both zero and a negative count yield an empty list after a
 * message.
 */
#include "ui/scan/DeviceNames.h"

#include <algorithm>
#include <cstring>

#include "ui/scan/ApplicationState.h"
#include "ui/scan/ShowScanCoreResult.h"

namespace kiv {

std::vector<CString> queryDeviceNames(LPCSTR sayThereAreNone) {
  ApplicationState& state = application();
  int32_t count = 0;
  state.scanCore->getDevices(state.scanSettings, nullptr, &count);
  std::vector<ScanDeviceRecord> records(static_cast<size_t>(std::max(count, 0)));
  if (count > 0) state.scanCore->getDevices(state.scanSettings, records.data(), &count);
  if (count == 0) AfxMessageBox(sayThereAreNone);
  if (count < 0) ShowScanCoreResult(SCANCORE_ERROR_MEMORYALLOC, ResultsOf::kSending);

  // One may have come or gone between the calls.
  records.resize(std::min(records.size(), static_cast<size_t>(std::max(count, 0))));
  std::vector<CString> names;
  // A name may fill its array without a closing zero, so its length is limited to the array's
  // size.
  for (const ScanDeviceRecord& record : records)
    names.emplace_back(record.name, static_cast<int>(strnlen(record.name, sizeof record.name)));
  return names;
}

}  // namespace kiv
