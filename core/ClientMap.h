#pragma once
#include <map>
#include <optional>
#include <vector>

#include "framework/Guarded.h"

namespace kiv {

/// The clients who want to be told something by a device, one registration each. Any thread may use it.
template <class Registration>
class ClientMap {
public:
  /// Takes the place of the client's earlier registration.
  void add(const Registration& client) {
    clients_.change([&](auto& all) { all.insert_or_assign(client.clientId, client); });
  }
  /// Answers whether the client was registered.
  bool remove(LONG clientId) {
    return clients_.change([&](auto& all) { return all.erase(clientId) > 0; });
  }
  void clear() { clients_.set({}); }

  bool isEmpty() const { return clients_.get().empty(); }
  std::optional<Registration> find(LONG clientId) const {
    return clients_.change([&](const auto& all) {
      auto found = all.find(clientId);
      return found == all.end() ? std::nullopt : std::optional(found->second);
    });
  }

  /// Calls `tell` for each client, the lowest id first. It may change the registrations: who leaves meanwhile
  /// is not told any more, and who comes not yet.
  template <std::invocable<const Registration&> Tell>
  void forEach(Tell tell) const {
    for (const auto& [clientId, atFirst] : clients_.get())
      if (auto client = find(clientId)) tell(*client);
  }

private:
  mutable Guarded<std::map<LONG, Registration>> clients_;
};

}  // namespace kiv
