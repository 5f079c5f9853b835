#pragma once
#include <map>

#include "platform/rpc/Packet.h"

namespace platform::rpc {

/// What an association needs of its server.
class PLATFORM_INNER Dispatcher {
public:
  /// The interface that serves callers of that one; null when there is none.
  virtual RPC_IF_HANDLE findInterface(const RPC_SYNTAX_IDENTIFIER& wanted) = 0;
  /// Calls the stub when its turn has come, and lets through what it raises. False when it never comes.
  virtual bool dispatch(RPC_DISPATCH_FUNCTION stub, RPC_MESSAGE& message) = 0;

protected:
  ~Dispatcher() = default;
};

/// The server's side of one connection, without the socket: packets in, answers out.
///
///              bind             alter, request, cancel, orphaned
///   unbound ---------> bound --------------------------------------> bound
///
/// A request that names no context or no operation gets a fault; whatever else is wrong ends the connection.
class PLATFORM_INNER Association {
public:
  /// `caller` is what operations get as their binding.
  Association(Dispatcher& server, RPC_BINDING_HANDLE caller, uint16_t port)
      : server_(server), caller_(caller), port_(port) {}

  /// What is to be sent, which may be no bytes at all. Nothing when the connection is to end.
  std::optional<std::string> answer(Packet packet);

private:
  std::string bind(const Header& header, const Bind& bind);
  Verdict judge(const Offer& offer);
  std::optional<std::string> call(const Header& header, Message request);

  Dispatcher& server_;
  const RPC_BINDING_HANDLE caller_;
  const uint16_t port_;
  ULONG group_ = 0;  // none before the bind
  WORD sends_ = 0, takes_ = 0;
  std::map<WORD, RPC_IF_HANDLE> contexts_;
  Gathering request_;
};

}  // namespace platform::rpc
