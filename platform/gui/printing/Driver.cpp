/*
 * Loads printer drivers and shares each among all that use the same path. DriverInUse looks the
 * path up in one map under a lock, creates the Driver for the first user and counts the users. The
 * last one to go erases the entry, which disables the driver and frees its library. A driver that
 * fails to load leaves no entry, and its DriverInUse is false.
 */
#include "platform/gui/printing/Driver.h"

#include <map>
#include <memory>
#include <stdexcept>

#include "platform/base/Immortal.h"
#include "platform/base/LastError.h"
#include "platform/base/Lock.h"

namespace platform::printing {
namespace {

struct Drivers {
  struct Loaded {
    std::unique_ptr<const Driver> driver;
    int users = 0;
  };
  /// Held while a driver begins and ends: neither may overlap with the other.
  Lock lock;
  std::map<std::string, Loaded> loaded GUARDED_BY(lock);
};

}  // namespace

Driver::Driver(const std::string& path) : library_(LoadLibraryA(path.c_str())) {
  if (!library_) throw std::runtime_error("no driver " + path);
  using EnableDriver = BOOL WINAPI(ULONG version, ULONG size, DRVENABLEDATA * data);
  auto* enable = reinterpret_cast<EnableDriver*>(GetProcAddress(library_, "DrvEnableDriver"));
  DRVENABLEDATA data{};
  if (!enable || !enable(DDI_DRIVER_VERSION_NT5, sizeof data, &data)) {
    if (!enable) SetLastError(ERROR_BAD_DRIVER_LEVEL);
    // FreeLibrary may change the last error, so it is kept and set again for whoever catches the
    // exception.
    const DWORD code = GetLastError();
    FreeLibrary(library_);
    SetLastError(code);
    throw std::runtime_error("driver refuses: " + path);
  }
  // Indexes beyond the table are dropped, and functions that the driver does not name stay null.
  for (ULONG i = 0; i < data.c; ++i)
    if (data.pdrvfn[i].iFunc < functions_.size()) functions_[data.pdrvfn[i].iFunc] = data.pdrvfn[i].pfn;
}

Driver::~Driver() {
  using DisableDriver = VOID WINAPI();
  // Before FreeLibrary, as this code lies in the library.
  if (auto* disable = reinterpret_cast<DisableDriver*>(GetProcAddress(library_, "DrvDisableDriver")))
    disable();
  FreeLibrary(library_);
}

DriverInUse::DriverInUse(std::string path) : path_(std::move(path)) {
  auto& drivers = immortal<Drivers>();
  LockHold hold(drivers.lock);
  // This makes an empty entry for a new path, which has to go again when loading fails.
  auto& loaded = drivers.loaded[path_];
  try {
    if (!loaded.driver) loaded.driver = std::make_unique<Driver>(path_);
  } catch (const std::runtime_error&) {  // the last error says why
    drivers.loaded.erase(path_);
    return;
  }
  driver_ = loaded.driver.get();
  ++loaded.users;
}

DriverInUse::~DriverInUse() {
  if (!driver_) return;
  auto& drivers = immortal<Drivers>();
  LockHold hold(drivers.lock);
  const auto loaded = drivers.loaded.find(path_);
  if (--loaded->second.users == 0) drivers.loaded.erase(loaded);
}

}  // namespace platform::printing
