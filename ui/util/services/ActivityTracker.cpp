#include "ui/util/services/ActivityTracker.h"

#include "framework/libraries/OutsideLibrary.h"
#include "ui/util/services/DriverFolder.h"
#include "ui/util/services/UsageRecorder.h"

namespace kiv {
namespace {

struct Releaser {
  template <class Object>
  void operator()(Object* object) const {
    object->Release();
  }
};
template <class Object>
using Held = std::unique_ptr<Object, Releaser>;

/// The item that keeps the date of another one; 0 when there is none.
WORD CheckForDatedItemID(WORD item) {
  if (item == 0x1005) return 0x1006;
  const bool isDated = item >= 0x6020 && item <= 0x6039 && item != 0x6032;
  return isDated ? item + 0x30 : 0;
}

}  // namespace

BOOL ActivityTracker::WriteData(WORD item, int value, DWORD count, const char* serialNumber) {
  spy_.trace("ActivityTracker::WriteData(%d, %d, %d, %s)", item, value, static_cast<int>(count),
             serialNumber);
  return record(item, serialNumber,
                [&](UsageRecorder& recorder) { return recorder.WriteNumber(item, value, count); });
}

BOOL ActivityTracker::WriteData(WORD item, const char* text, DWORD length, const char* serialNumber) {
  spy_.trace("ActivityTracker::WriteData(%d, %s, %d, %s)", item, text, static_cast<int>(length),
             serialNumber);
  return record(item, serialNumber,
                [&](UsageRecorder& recorder) { return recorder.WriteText(item, text, length); });
}

template <class Write>
BOOL ActivityTracker::record(WORD item, const char* serialNumber, Write write) {
  if (!product_.CompareSetting("IDO_DATA_REC_SUPPORTED", 1)) return FALSE;
  const CString folder = getDriverFolder(product_);
  const CString portalPath = folder + product_.getText("IDO_DRIFTMOOR_DLL");
  const CString recorderPath = folder + product_.getText("IDO_DATA_RECORDER_DLL");

  spy_.OutputData(portalPath);
  const OutsideLibrary library(portalPath);
  auto getPortal = library.find<GetUsagePortalFunction>("GetDriftmoorPortal");
  UsagePortal* openedPortal = nullptr;
  if (!getPortal || getPortal(&openedPortal) != 0 || !openedPortal) return FALSE;
  const Held<UsagePortal> portal(openedPortal);

  spy_.OutputData(recorderPath);
  UsageRecorder* openedRecorder = nullptr;
  if (portal->OpenRecorder(recorderPath) != 0 || portal->CreateRecorder(6, 3, 0x2003, &openedRecorder) != 0 ||
      !openedRecorder)
    return FALSE;
  const Held<UsageRecorder> recorder(openedRecorder);

  recorder->SetSerialNumber(serialNumber);
  if (write(*recorder) != 0) return FALSE;
  if (WORD date = CheckForDatedItemID(item)) recorder->WriteDate(date, 0, 0);
  return recorder->Commit() == 0;
}

}  // namespace kiv
