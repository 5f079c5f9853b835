#pragma once
#include <condition_variable>
#include <mutex>

#include "platform/base/Descriptor.h"
#include "platform/rpc/Association.h"
#include "platform/winsock/InternetPlace.h"

namespace platform::rpc {

/// The one server of a process. The thread that listens accepts; each connection has a thread of its own, which
/// also runs its calls.
///
/// Callers are anybody. What they can make it hold is bounded: 64 connections, beyond which the next ones wait to be
/// accepted; a call of 64 KB on each; and 30 s for one that neither completes a packet nor takes its reply.
class Server final : private Dispatcher {
public:
  static Server& own();

  RPC_STATUS openPorts();
  std::vector<InternetPlace> places();
  RPC_STATUS add(RPC_IF_HANDLE interface);
  RPC_STATUS publish(RPC_IF_HANDLE interface, const std::vector<InternetPlace>& places);

  RPC_STATUS listen(size_t mostCalls);
  RPC_STATUS stop();

private:
  struct Port {
    Descriptor socket;
    InternetPlace place;
  };
  struct Visitor;

  void accept(const Port& port);
  void serve(Visitor& visitor);
  bool waitForVacancy();
  bool isStopping();
  void change(size_t& count, int by);

  RPC_IF_HANDLE findInterface(const RPC_SYNTAX_IDENTIFIER& wanted) override;
  bool dispatch(RPC_DISPATCH_FUNCTION stub, RPC_MESSAGE& message) override;

  std::mutex mutex_;  // guards all below, and is not held while a stub runs
  std::condition_variable changed_;
  std::vector<Port> ports_;  // the same for ever once there are any
  std::vector<RPC_IF_HANDLE> interfaces_;
  std::vector<Descriptor> entries_;
  enum class State { kIdle, kListening, kStopping } state_ = State::kIdle;
  Descriptor stop_;  // has something to read from the stop on; the same while anybody listens
  size_t connections_ = 0;
  size_t calls_ = 0, mostCalls_ = 0;
};

}  // namespace platform::rpc
