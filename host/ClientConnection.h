#pragma once
#include <algorithm>
#include <set>
#include <vector>

#include "framework/base/Guarded.h"
#include "host/KivSystem.h"

namespace kiv {

/// What one client has got through his connection, so that the rest can be given back in the end: the job of a
/// client that was killed would otherwise keep its owner, and nobody could print until the host is started anew.
class ClientConnection {
public:
  /// Closes what is still open.
  void end() {
    for (const Open& device : opens_.get()) device.close(device.clientId, device.handle);
  }

  LONG getId(LONG* clientId, const char* computer) {
    LONG code = KivSystem::getInstance().call<api::KivGetClientId>(clientId, computer);
    if (code == ERROR_SUCCESS) ids_.change([=](auto& ids) { ids.insert(*clientId); });
    return code;
  }
  /// Whether the id was given to this connection, and not to another one.
  bool owns(LONG clientId) {
    return ids_.change([=](const auto& ids) { return ids.contains(clientId); });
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

  Guarded<std::set<LONG>> ids_;
  Guarded<std::vector<Open>> opens_;
};

}  // namespace kiv
