#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "framework/base/Exception.h"
#include "framework/base/Guarded.h"

namespace kiv {

/// On which computer each client id was issued; empty is this one. An id is never taken out, and some programs take a
/// new one for each document: so it has to be small.
class Clients {
public:
  static Clients& getInstance() {
    static Clients clients;
    return clients;
  }

  /// Raises a Win32Exception (1) for an id that no computer gave.
  std::string get(LONG clientId) {
    return issued_.change([=](const Issued& issued) {
      auto id = std::ranges::lower_bound(issued.ids, clientId, {}, &Id::number);
      if (id == issued.ids.end() || id->number != clientId)
        throw Win32Exception("Clients::get()", ERROR_INVALID_FUNCTION, "Clients");
      return issued.hosts[id->host];
    });
  }
  void set(LONG clientId, const std::string& host) {
    issued_.change([&](Issued& issued) {
      auto name = std::ranges::find(issued.hosts, host);
      if (name == issued.hosts.end()) name = issued.hosts.insert(name, host);
      const Id id{clientId, static_cast<uint32_t>(name - issued.hosts.begin())};
      auto place = std::ranges::lower_bound(issued.ids, clientId, {}, &Id::number);
      if (place != issued.ids.end() && place->number == clientId)
        *place = id;
      else
        issued.ids.insert(place, id);
    });
  }
  void clear() { issued_.set({}); }

private:
  struct Id {
    LONG number;
    uint32_t host;  // its place among the names
  };
  struct Issued {
    std::vector<Id> ids;  // in their order
    std::vector<std::string> hosts;
  };

  Guarded<Issued> issued_;
};

}  // namespace kiv
