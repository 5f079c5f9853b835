/*
 * Loads the print engine's library and shares one instance within the process. open answers the
 * known instance or calls load, which accepts a library only with all required functions; release
 * drops the shared reference, and whoever still holds one keeps the instance.
 */
#include "driver/render/EngineLibrary.h"

#include <algorithm>

#include "driver/render/DriverLog.h"
#include "driver/settings/DriverFiles.h"
#include "framework/base/Guarded.h"

namespace kiv {
namespace {

constexpr const char* kRequired[] = {"CreateHostPrintEngine",
                                     "HPEInitialize",
                                     "DestroyHostPrintEngine",
                                     "HPEStartDoc",
                                     "HPEEndDoc",
                                     "HPEStartPage",
                                     "HPEEndPage",
                                     "HPESendBand"};

Guarded<std::shared_ptr<const EngineLibrary>>& loaded() {
  static Guarded<std::shared_ptr<const EngineLibrary>> library;
  return library;
}

}  // namespace

std::shared_ptr<const EngineLibrary> EngineLibrary::load() {
  const std::string path = DriverFiles::own().path("ZUDA.DLL");
  auto library = std::make_shared<EngineLibrary>();
  library->library_ = OutsideLibrary(path.c_str());
  if (!library->library_) {
    driverLog(kLogDriverFailures, "Cannot load library \"", path, "\".  Error: ", GetLastError());
    return {};
  }
  // Only the presence counts here, so the type does not matter. On a gap the new instance is
  // dropped and nothing is shared.
  for (const char* name : kRequired)
    if (!library->library_.find<void()>(name)) {
      driverLog(kLogDriverFailures, "Key HPE function missing. Job will abort.");
      return {};
    }
  library->sendBand_ = library->library_.find<SendBand>("HPESendBand");
  return library;
}

std::shared_ptr<const EngineLibrary> EngineLibrary::open() {
  DriverLogScope log("HPEGATE:HPEOpenLib --");
  if (auto library = loaded().get()) return library;
  // Its own start runs in here, so no lock is held. Two that come at once load it once: the system counts.
  auto library = load();
  // If another thread was first, its instance wins and this one is let go. A failed load stores
  // null, so the next call tries again.
  return loaded().change([&](auto& known) { return known ? known : known = library; });
}

void EngineLibrary::release() {
  loaded().set(nullptr);
}

}  // namespace kiv
