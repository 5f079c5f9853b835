#pragma once
#include <windows.h>

#include <algorithm>
#include <memory>
#include <vector>

namespace kiv {

/// The clients who want to be told something by one device, one registration each, in the order in which they
/// came. Whoever uses it has a lock for it; ClientMap brings its own.
template <class Registration>
class ClientList {
public:
  using Client = std::shared_ptr<Registration>;

  /// Does nothing when the client is registered already.
  void add(const Registration& client) {
    auto isSame = [&](const Client& other) { return other->clientId == client.clientId; };
    if (std::ranges::none_of(clients_, isSame)) clients_.push_back(std::make_shared<Registration>(client));
  }
  void remove(LONG clientId) {
    std::erase_if(clients_, [&](const Client& client) { return client->clientId == clientId; });
  }
  /// To be copied and walked while clients come and go.
  const std::vector<Client>& get() const { return clients_; }
  bool contains(const Client& client) const { return std::ranges::count(clients_, client) > 0; }

private:
  std::vector<Client> clients_;
};

}  // namespace kiv
