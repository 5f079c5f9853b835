#pragma once
#include <map>
#include <string>

#include "framework/base/Exception.h"
#include "framework/base/Guarded.h"

namespace kiv {

/// On which computer each client id was issued; empty is this one. An id is never taken out.
class Clients {
public:
  static Clients& getInstance() {
    static Clients clients;
    return clients;
  }

  /// Raises a Win32Exception (1) for an id that no computer gave.
  std::string get(LONG clientId) {
    return hosts_.change([&](const auto& hosts) {
      auto host = hosts.find(clientId);
      if (host == hosts.end()) throw Win32Exception("Clients::get()", ERROR_INVALID_FUNCTION, "Clients");
      return host->second;
    });
  }
  void set(LONG clientId, const std::string& host) {
    hosts_.change([&](auto& hosts) { hosts[clientId] = host; });
  }
  void clear() { hosts_.set({}); }

private:
  Guarded<std::map<LONG, std::string>> hosts_;
};

}  // namespace kiv
