/*
 * Runs the server side: opens the ports, keeps the registered interfaces, accepts connections and
 * gives each a thread that reads packets and sends answers until the peer, its patience or a stop
 * ends it. One Server per process holds the state; mutex_ guards it, and changed_ wakes those who
 * wait for a free connection, a free call slot or the end. Ports must be open before listen, which
 * blocks until a stop has come and the last connection is gone. The RPC functions at the bottom
 * check their arguments and hand over to the Server.
 */
#include "platform/rpc/Server.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>

#include <algorithm>
#include <cerrno>
#include <thread>

#include "platform/base/Immortal.h"
#include "platform/rpc/Binding.h"
#include "platform/rpc/Connection.h"
#include "platform/rpc/Endpoints.h"
#include "platform/rpc/Management.h"
#include "platform/winsock/MachinesPlace.h"

namespace platform::rpc {
namespace {

constexpr size_t kMostConnections = 64;

/// A newer minor version has all that the older ones have.
bool serves(RPC_IF_HANDLE interface, const RPC_SYNTAX_IDENTIFIER& wanted) {
  const auto& [id, version] = interface->InterfaceId;
  return id == wanted.SyntaxGUID && version.MajorVersion == wanted.SyntaxVersion.MajorVersion &&
         version.MinorVersion >= wanted.SyntaxVersion.MinorVersion;
}

}  // namespace

struct Server::Visitor {
  Connection connection;
  Caller caller;
  uint16_t port;
};

Server& Server::own() {
  return immortal<Server>();
}

RPC_STATUS Server::openPorts() {
  std::scoped_lock lock(mutex_);
  // A second call keeps the ports. As ports_ does not change any more once it is filled, listen
  // may walk through it without the lock.
  if (!ports_.empty()) return RPC_S_OK;
  for (uint32_t address : ownAddresses()) {
    Descriptor socket = socketOn(address);
    MachinesPlace place;
    socklen_t size = sizeof place;
    if (::listen(socket, SOMAXCONN) == 0 && getsockname(socket, place.generic(), &size) == 0)
      ports_.push_back({std::move(socket), place});
  }
  return ports_.empty() ? RPC_S_CANT_CREATE_ENDPOINT : RPC_S_OK;
}

std::vector<InternetPlace> Server::places() {
  std::scoped_lock lock(mutex_);
  std::vector<InternetPlace> places;
  for (const Port& port : ports_) places.push_back(port.place);
  return places;
}

RPC_STATUS Server::add(RPC_IF_HANDLE interface) {
  std::scoped_lock lock(mutex_);
  // The whole identifier is compared, so another version of the same interface is added beside it.
  // Only the pointer is kept: the structure must live as long as the server.
  for (RPC_IF_HANDLE known : interfaces_)
    if (known->InterfaceId == interface->InterfaceId) return RPC_S_TYPE_ALREADY_REGISTERED;
  interfaces_.push_back(interface);
  return RPC_S_OK;
}

RPC_STATUS Server::publish(RPC_IF_HANDLE interface, const std::vector<InternetPlace>& places) {
  Descriptor entry = publishEndpoints(interface->InterfaceId, places);
  if (!entry) return EPT_S_CANT_PERFORM_OP;
  std::scoped_lock lock(mutex_);
  entries_.push_back(std::move(entry));
  return RPC_S_OK;
}

RPC_STATUS Server::listen(size_t mostCalls) {
  std::unique_lock lock(mutex_);
  if (state_ != State::kIdle) return RPC_S_ALREADY_LISTENING;
  if (ports_.empty()) return RPC_S_NO_PROTSEQS_REGISTERED;
  // A new descriptor for each listen, since the counter of a used one stays raised after a stop.
  if (!(stop_ = Descriptor(eventfd(0, EFD_CLOEXEC)))) return RPC_S_OUT_OF_RESOURCES;
  state_ = State::kListening;
  mostCalls_ = mostCalls;
  std::vector<pollfd> waits;
  for (const Port& port : ports_) waits.push_back({port.socket, POLLIN, 0});
  waits.push_back({stop_, POLLIN, 0});
  lock.unlock();

  // With 64 connections the loop waits here, and further callers stay in the machine's queue. The
  // vacancy is looked for again before each accept, because the one before may have taken the last
  // place.
  while (waitForVacancy()) {
    if (poll(waits.data(), waits.size(), -1) <= 0) continue;
    for (size_t i = 0; i < ports_.size(); ++i)
      if (waits[i].revents && waitForVacancy()) accept(ports_[i]);
  }

  lock.lock();
  // The connection threads still use stop_, so the state may not become idle, which lets a new
  // listen replace it, before they are done.
  changed_.wait(lock, [this] { return connections_ == 0; });
  state_ = State::kIdle;
  return RPC_S_OK;
}

// Only gives notice and does not wait, so that a stub may call it from inside a call. A repeated
// stop during the shutdown succeeds as well.
RPC_STATUS Server::stop() {
  std::scoped_lock lock(mutex_);
  if (state_ == State::kIdle) return RPC_S_NOT_LISTENING;
  state_ = State::kStopping;
  eventfd_write(stop_, 1);
  changed_.notify_all();
  return RPC_S_OK;
}

/// False after a stop.
bool Server::waitForVacancy() {
  std::unique_lock lock(mutex_);
  changed_.wait(lock, [this] { return state_ == State::kStopping || connections_ < kMostConnections; });
  return state_ == State::kListening;
}

bool Server::isStopping() {
  std::scoped_lock lock(mutex_);
  return state_ == State::kStopping;
}

void Server::change(size_t& count, int by) {
  std::scoped_lock lock(mutex_);
  // A -1 becomes the largest size_t, and adding that wraps round to one less.
  count += static_cast<size_t>(by);
  changed_.notify_all();
}

void Server::accept(const Port& port) {
  MachinesPlace from;
  socklen_t size = sizeof from;
  Descriptor socket(accept4(port.socket, from.generic(), &size, SOCK_CLOEXEC | SOCK_NONBLOCK));
  if (!socket) {
    // Without a free descriptor the caller stays in the queue and poll would return at once, so
    // the loop would spin if it did not pause.
    if (errno == EMFILE || errno == ENFILE || errno == ENOMEM)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));  // until somebody closes something
    return;
  }
  bool isLocal = std::ranges::count(ownAddresses(), InternetPlace(from).address);
  std::unique_ptr<Visitor> visitor(
      new Visitor{Connection(std::move(socket)), Caller(isLocal), port.place.port});
  // Stubs are the product's code, which runs on threads that the layer knows.
  auto body = [](void* given) -> DWORD {
    // The Visitor is destroyed at the end of this statement, hence before the count falls: when
    // listen sees 0, the connections are closed.
    own().serve(*std::unique_ptr<Visitor>(static_cast<Visitor*>(given)));
    own().change(own().connections_, -1);
    return 0;
  };
  // Counted before the thread exists, as its own -1 might otherwise come first.
  change(connections_, 1);
  if (HANDLE thread = CreateThread(nullptr, 0, body, visitor.get(), 0, nullptr)) {
    // From here on the thread alone owns the Visitor; if no thread was made, the unique_ptr ends
    // the connection.
    visitor.release();
    CloseHandle(thread);
  } else {
    change(connections_, -1);
  }
}

void Server::serve(Visitor& visitor) {
  Association association(*this, visitor.caller.handle, visitor.port);
  while (!isStopping()) {
    // Each packet gets a new deadline, and a stop cuts the wait short. A call that is already
    // running still has its answer sent, because the stop is looked for only before the next
    // packet.
    auto packet = visitor.connection.receive(Deadline(kPatience), stop_);
    auto answer = packet ? association.answer(std::move(*packet)) : std::nullopt;
    if (!answer || !visitor.connection.send(*answer)) return;
  }
}

RPC_IF_HANDLE Server::findInterface(const RPC_SYNTAX_IDENTIFIER& wanted) {
  std::scoped_lock lock(mutex_);
  for (RPC_IF_HANDLE interface : interfaces_)
    if (serves(interface, wanted)) return interface;
  return serves(&kManagement, wanted) ? &kManagement : nullptr;
}

// False means that a stop came before the call got its turn, and the stub has not run. The stub
// runs without the lock, which lets it call stop; Turn gives the slot back even when the stub
// throws.
bool Server::dispatch(RPC_DISPATCH_FUNCTION stub, RPC_MESSAGE& message) {
  {
    std::unique_lock lock(mutex_);
    changed_.wait(lock, [this] { return state_ == State::kStopping || calls_ < mostCalls_; });
    if (state_ == State::kStopping) return false;
    ++calls_;
  }
  struct Turn {
    Server& server;
    ~Turn() { server.change(server.calls_, -1); }
  } turn{*this};
  stub(&message);
  return true;
}

}  // namespace platform::rpc

using namespace platform;
using namespace platform::rpc;

// How many calls are promised is of no importance: the machine's queue of connections is longer.
RPC_STATUS WINAPI RpcServerUseProtseqA(LPCSTR protocol, UINT, void* securityDescriptor) {
  if (!protocol || protocol != kProtocol) return RPC_S_PROTSEQ_NOT_SUPPORTED;
  return securityDescriptor ? RPC_S_CANNOT_SUPPORT : Server::own().openPorts();
}

RPC_STATUS WINAPI RpcServerRegisterIf(RPC_IF_HANDLE interface, GUID* managerType, void* managers) {
  if (!interface || !interface->DispatchTable) return ERROR_INVALID_PARAMETER;
  if (managerType || managers || interface->TransferSyntax != NDR_TRANSFER_SYNTAX)
    return RPC_S_CANNOT_SUPPORT;
  return Server::own().add(interface);
}

RPC_STATUS WINAPI RpcServerInqBindings(RPC_BINDING_VECTOR** bindings) {
  std::vector<InternetPlace> places = Server::own().places();
  if (places.empty()) return RPC_S_NO_BINDINGS;
  auto handles = std::make_unique<RPC_BINDING_HANDLE[]>(places.size());
  for (size_t i = 0; i < places.size(); ++i) handles[i] = publish(std::make_shared<Binding>("", places[i]));
  *bindings = new RPC_BINDING_VECTOR{static_cast<ULONG>(places.size()), handles.release()};
  return RPC_S_OK;
}

RPC_STATUS WINAPI RpcBindingVectorFree(RPC_BINDING_VECTOR** bindings) {
  // The caller's pointer is cleared, so a second call finds null and returns
  // ERROR_INVALID_PARAMETER instead of freeing twice.
  std::unique_ptr<RPC_BINDING_VECTOR> vector(std::exchange(*bindings, nullptr));
  if (!vector) return ERROR_INVALID_PARAMETER;
  std::unique_ptr<RPC_BINDING_HANDLE[]> handles(vector->BindingH);
  for (ULONG i = 0; i < vector->Count; ++i) RpcBindingFree(&handles[i]);
  return RPC_S_OK;
}

RPC_STATUS WINAPI RpcEpRegisterA(RPC_IF_HANDLE interface, RPC_BINDING_VECTOR* bindings, void* objects,
                                 LPCSTR) {
  if (!interface || !bindings) return ERROR_INVALID_PARAMETER;
  if (objects) return RPC_S_CANNOT_SUPPORT;
  std::vector<InternetPlace> places;
  for (ULONG i = 0; i < bindings->Count; ++i) {
    auto binding = behind<Binding>(bindings->BindingH[i]);
    if (!binding || !binding->place) return RPC_S_INVALID_BINDING;
    places.push_back(*binding->place);
  }
  return Server::own().publish(interface, places);
}

RPC_STATUS WINAPI RpcServerListen(UINT minimumThreads, UINT maxCalls, UINT dontWait) {
  // Zero calls are refused even with zero threads, since max(0, 1) is 1.
  if (maxCalls < std::max(minimumThreads, 1u)) return RPC_S_MAX_CALLS_TOO_SMALL;
  return dontWait ? RPC_S_CANNOT_SUPPORT : Server::own().listen(maxCalls);
}

RPC_STATUS WINAPI I_RpcBindingIsClientLocal(RPC_BINDING_HANDLE caller, UINT* isLocal) {
  auto origin = behind<Caller::Origin>(caller);
  *isLocal = origin && origin->isLocal;
  return origin ? RPC_S_OK : RPC_S_INVALID_BINDING;
}
