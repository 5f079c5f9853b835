#pragma once
#include <algorithm>
#include <vector>

#include "framework/base/Guarded.h"
#include "host/KivSystem.h"

namespace kiv {

/// What was opened through one object and not closed yet, so that the rest can be closed in the end: the job of a client that was
/// killed would otherwise keep its owner, and nobody could print until the host is started anew.
class OpenDevices {
public:
  void closeAll() {
    for (const Open& device : opens_.get()) device.close(device.clientId, device.handle);
  }

  template <class OpenCall, class CloseCall>
  LONG open(LONG clientId, DWORD handle) {
    LONG code = KivSystem::getInstance().open<OpenCall>(clientId, handle);
    if (code == ERROR_SUCCESS)
      opens_.change([&](auto& opens) { opens.push_back({clientId, handle, closeDevice<CloseCall>}); });
    return code;
  }

  template <class CloseCall>
  LONG close(LONG clientId, DWORD handle) {
    LONG code = closeDevice<CloseCall>(clientId, handle);
    if (code == ERROR_SUCCESS)
      opens_.change([&](auto& opens) {
        auto open = std::find(opens.begin(), opens.end(), Open{clientId, handle, closeDevice<CloseCall>});
        if (open != opens.end()) opens.erase(open);
      });
    return code;
  }

private:
  struct Open {
    LONG clientId;
    DWORD handle;
    LONG (*close)(LONG clientId, DWORD handle);

    bool operator==(const Open&) const = default;
  };

  template <class CloseCall>
  static LONG closeDevice(LONG clientId, DWORD handle) {
    return KivSystem::getInstance().close<CloseCall>(clientId, handle);
  }

  Guarded<std::vector<Open>> opens_;
};

}  // namespace kiv
