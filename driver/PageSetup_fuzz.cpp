/*
 * Feeds arbitrary bytes as settings through merging, checking, the device description and a
 * journal of two pages, to find input that crashes one of them.
 */
#include <algorithm>
#include <cstring>

#include "driver/device/DeviceInfo.h"
#include "driver/journal/Document.h"
#include "driver/settings/DevModeOperations.h"

// Programs hand over settings of any kind, and so does whoever queues a journal.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace kiv;
  static const ProductFacts kNothingKnown("C:\\", "none");
  DriverDevMode given{};
  // Short input leaves the rest zero, and long input is cut off.
  std::memcpy(&given, bytes, std::min(size, sizeof given));
  DriverDevMode printer{};
  BuildDefaultDevMode(printer, kNothingKnown);
  // Runs before the check, so merging also meets settings that PageSetup::from refuses.
  MergeDevMode(printer, given.general);
  auto setup = PageSetup::from(given.general);
  if (!setup) return 0;
  describeDevice(*setup);
  journal::Document document([](const char*, DWORD) { return DWORD{0}; }, true);
  // The second page starts from whatever state the first one left.
  for (int page = 0; page < 2; ++page) {
    document.beginPage(*setup);
    document.endPage(*setup);
  }
  document.end(*setup);
  return 0;
}
