#pragma once
#include <windows.h>

#include <algorithm>
#include <memory>
#include <vector>

#include "framework/base/Guarded.h"

namespace kiv {

/// The clients who want to be told something by a device, one registration each. Any thread may use it.
template <class Registration>
class ClientList {
public:
  using Client = std::shared_ptr<Registration>;

  /// Behind those who came before. Does nothing when the client is registered already.
  void add(const Registration& client) {
    clients_.change([&](auto& all) {
      if (find(all, client.clientId) == all.end()) all.push_back(std::make_shared<Registration>(client));
    });
  }
  /// Takes the place of the client's earlier registration; a new one is put in the order of the ids.
  void put(const Registration& client) {
    clients_.change([&](auto& all) {
      auto place = std::ranges::lower_bound(all, client.clientId, {}, idOf);
      if (place == all.end() || idOf(*place) != client.clientId) place = all.insert(place, nullptr);
      *place = std::make_shared<Registration>(client);
    });
  }
  /// Answers whether the client was registered.
  bool remove(LONG clientId) {
    return clients_.change([&](auto& all) {
      return std::erase_if(all, [&](const Client& client) { return idOf(client) == clientId; }) > 0;
    });
  }
  void clear() { clients_.set({}); }

  bool isEmpty() const { return clients_.get().empty(); }
  /// Null for a client who is not registered.
  Client find(LONG clientId) const {
    return clients_.change([&](const auto& all) {
      auto found = find(all, clientId);
      return found == all.end() ? nullptr : *found;
    });
  }

  /// Calls `tell` for each client. It may change the registrations: who leaves meanwhile is not told any more,
  /// and who comes not yet.
  template <std::invocable<Registration&> Tell>
  void forEach(Tell tell) const {
    for (const Client& atFirst : clients_.get())
      if (Client client = find(idOf(atFirst))) tell(*client);
  }

private:
  static LONG idOf(const Client& client) { return client->clientId; }
  static auto find(const std::vector<Client>& all, LONG clientId) {
    return std::ranges::find(all, clientId, idOf);
  }

  mutable Guarded<std::vector<Client>> clients_;
};

}  // namespace kiv
