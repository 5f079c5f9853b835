#pragma once
// What binding handles name.

#include <optional>
#include <string>

#include "platform/base/Object.h"
#include "platform/include/rpc.h"
#include "platform/winsock/InternetPlace.h"

namespace platform::rpc {

constexpr std::string_view kProtocol = "ncacn_ip_tcp";

/// A server, as clients see it.
struct Binding : Object {
  explicit Binding(std::string computer, std::optional<InternetPlace> place = std::nullopt)
      : computer(std::move(computer)), place(place) {}

  const std::string computer;
  std::optional<InternetPlace> place;  // once it has been looked up
};

/// A client, as operations see it. It has a handle for as long as it lives.
class Caller {
public:
  struct Origin : Object {
    explicit Origin(bool isLocal) : isLocal(isLocal) {}
    const bool isLocal;
  };

  explicit Caller(bool isLocal) : handle(publish(std::make_shared<Origin>(isLocal))) {}
  ~Caller() { CloseHandle(handle); }
  Caller(const Caller&) = delete;

  const RPC_BINDING_HANDLE handle;
};

/// Null for a handle of another kind.
template <class Kind>
std::shared_ptr<Kind> behind(RPC_BINDING_HANDLE handle) {
  return std::dynamic_pointer_cast<Kind>(findObject(handle));
}

}  // namespace platform::rpc
