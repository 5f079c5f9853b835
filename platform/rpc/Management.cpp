/*
 * Plays both sides of the management interface, in which only the stop operation does anything. As
 * a server, it lets the registered authorization function decide and then stops the process's own
 * server. As a client, it sends the same operation to another server and unpacks the status from
 * the reply.
 */
#include "platform/rpc/Management.h"

#include <algorithm>
#include <atomic>

#include "platform/base/Entry.h"
#include "platform/rpc/Binding.h"
#include "platform/rpc/Server.h"

namespace platform::rpc {
namespace {

// Also the index of serveStop in kStubs; the two must change together.
constexpr UINT kStop = 3;

std::atomic<RPC_MGMT_AUTHORIZATION_FN> authorization = nullptr;

RPC_STATUS stopFor(RPC_BINDING_HANDLE caller) {
  RPC_STATUS status = RPC_S_OK;
  // Read once, so that the function tested is the function called even if another thread replaces
  // it in between.
  RPC_MGMT_AUTHORIZATION_FN authorize = authorization;
  if (authorize && enter(authorize, caller, RPC_C_MGMT_STOP_SERVER_LISTEN, &status))
    return Server::own().stop();
  // Without a function, or when it refuses but leaves RPC_S_OK, the answer is ERROR_ACCESS_DENIED;
  // any other status it sets is passed on.
  return status ? status : ERROR_ACCESS_DENIED;
}

void serveStop(RPC_MESSAGE* message) {
  message->BufferLength = sizeof(RPC_STATUS);
  if (RPC_STATUS status = I_RpcGetBuffer(message)) RpcRaiseException(status);
  ndr::Writer(message->Buffer).number(static_cast<ULONG>(stopFor(message->Handle)));
}

void refuse(RPC_MESSAGE*) {
  // Association::call turns what is raised here into a fault for the client.
  RpcRaiseException(RPC_S_CANNOT_SUPPORT);
}

constexpr RPC_DISPATCH_FUNCTION kStubs[] = {refuse, refuse, refuse, serveStop, refuse};
constexpr RPC_DISPATCH_TABLE kTable = {std::size(kStubs), kStubs};

RPC_STATUS askToStop(RPC_BINDING_HANDLE server) {
  RPC_MESSAGE message{server, 0, nullptr, 0, kStop, &kManagement.InterfaceId, nullptr};
  RPC_STATUS status = I_RpcSendReceive(&message);
  if (status == RPC_S_OK) {
    ndr::Reader reply(message.Buffer, message.BufferLength);
    ULONG answer =
        isBigEndian(message.DataRepresentation) ? __builtin_bswap32(reply.number()) : reply.number();
    // Checked after the number has been read, since only reading shows that the reply was too
    // short.
    status = static_cast<RPC_STATUS>(reply.isSpoilt() ? RPC_X_BAD_STUB_DATA : answer);
  }
  // Done after a failed call as well.
  I_RpcFreeBuffer(&message);
  return status;
}

}  // namespace

const RPC_SERVER_INTERFACE kManagement = {
    {{0xAFA8BD80, 0x7D8A, 0x11C9, {0xBE, 0xF4, 0x08, 0x00, 0x2B, 0x10, 0x29, 0x89}}, {1, 0}},
    NDR_TRANSFER_SYNTAX,
    &kTable};

}  // namespace platform::rpc

using namespace platform::rpc;

RPC_STATUS WINAPI RpcMgmtSetAuthorizationFn(RPC_MGMT_AUTHORIZATION_FN authorize) {
  authorization = authorize;
  return RPC_S_OK;
}

RPC_STATUS WINAPI RpcMgmtStopServerListening(RPC_BINDING_HANDLE server) {
  // Null means the process's own server, which stops without asking the authorization function.
  if (!server) return Server::own().stop();
  auto binding = behind<Binding>(server);
  // Not through the network to this very process: an operation that asks has the turn which that call may need.
  bool isOwn = binding && binding->place && std::ranges::count(Server::own().places(), *binding->place);
  // The temporary Caller lives until stopFor has returned, so its handle is good throughout. A
  // binding without a place goes to askToStop, where I_RpcSendReceive answers
  // RPC_S_BINDING_INCOMPLETE.
  return isOwn ? stopFor(Caller(true).handle) : askToStop(server);
}
