// The client's side. Each call has a connection of its own: bind, request, reply. Nothing is ever sent twice.

#include <algorithm>

#include "platform/rpc/Binding.h"
#include "platform/rpc/Connection.h"
#include "platform/rpc/Endpoints.h"
#include "platform/sockets/Hosts.h"

namespace platform::rpc {
namespace {

// Fixed numbers are enough, as a connection carries one bind and one request. They tell whether an
// answer belongs to the step that waits for it.
constexpr ULONG kBindCall = 1, kRequestCall = 2;
/// An operation may have to start programs, and to wait for others that do; but a computer that was switched off in
/// the middle of a call must not hold its caller for ever.
constexpr DWORD kReplyLimit = 120000;

// Offers one interface and so expects exactly one verdict. Silence counts as an unavailable
// server, an answer that does not fit as a protocol error. Through takes the caller learns how
// long the packets of its request may be.
RPC_STATUS bindTo(Connection& connection, const RPC_SYNTAX_IDENTIFIER& interface, WORD& takes) {
  auto packet = connection.send(writeBind(kBindCall, interface)) ? connection.receive(Deadline(kPatience))
                                                                 : std::nullopt;
  if (!packet) return RPC_S_SERVER_UNAVAILABLE;
  auto* answer = std::get_if<BindAnswer>(&packet->body);
  if (!answer || packet->header.call != kBindCall || answer->verdicts.size() != 1)
    return RPC_S_PROTOCOL_ERROR;
  takes = answer->takes;
  return answer->verdicts[0] == Verdict::kAccepted ? RPC_S_OK : RPC_S_UNKNOWN_IF;
}

RPC_STATUS statusOf(const Fault& fault) {
  if (fault.status == Fault::kNoOperation) return RPC_S_PROCNUM_OUT_OF_RANGE;
  if (fault.status == Fault::kNoInterface) return RPC_S_UNKNOWN_IF;
  // A status raised by the operation passes through unchanged. Zero must not, since it equals
  // RPC_S_OK and would turn a fault into success.
  return static_cast<RPC_STATUS>(fault.status ? fault.status : RPC_S_CALL_FAILED);
}

RPC_STATUS receiveReply(Connection& connection, RPC_MESSAGE& message) {
  Gathering pieces;
  // One deadline covers all pieces; it does not start again with each packet.
  for (Deadline deadline(kReplyLimit); !deadline.passed();) {
    auto packet = connection.receive(deadline);
    if (!packet) break;
    const Header& header = packet->header;
    if (header.call != kRequestCall) return RPC_S_PROTOCOL_ERROR;
    if (header.type == Type::kFault) return statusOf(std::get<Fault>(packet->body));
    if (header.type != Type::kResponse || !pieces.add(header, std::get<Message>(std::move(packet->body))))
      return RPC_S_PROTOCOL_ERROR;
    if (auto reply = pieces.take()) {
      // The data stays in the server's byte order, and this tells the caller which one that is.
      message.DataRepresentation = header.representation;
      // Has to be set before I_RpcGetBuffer, which takes the wanted size from it.
      message.BufferLength = static_cast<UINT>(reply->data.size());
      I_RpcGetBuffer(&message);
      reply->data.copy(static_cast<char*>(message.Buffer), reply->data.size());
      return RPC_S_OK;
    }
  }
  return RPC_S_CALL_FAILED;
}

}  // namespace
}  // namespace platform::rpc

using namespace platform;
using namespace platform::rpc;

// Splits at the first colon: "ncacn_ip_tcp:name" gives the computer "name". Text with a bracket,
// where an endpoint or options would stand, is refused. Nothing is looked up yet; that is left to
// RpcEpResolveBinding.
RPC_STATUS WINAPI RpcBindingFromStringBindingA(LPCSTR text, RPC_BINDING_HANDLE* server) {
  std::string_view all = text ? text : "";
  size_t colon = all.find(':');
  if (colon == all.npos || all.find('[') != all.npos) return RPC_S_INVALID_STRING_BINDING;
  if (all.substr(0, colon) != kProtocol) return RPC_S_PROTSEQ_NOT_SUPPORTED;
  *server = publish(std::make_shared<Binding>(std::string(all.substr(colon + 1))));
  return *server ? RPC_S_OK : RPC_S_OUT_OF_RESOURCES;
}

RPC_STATUS WINAPI RpcBindingFree(RPC_BINDING_HANDLE* server) {
  // A handle that stands for a Caller is refused, so an operation cannot close the one it was
  // given.
  if (!behind<Binding>(*server)) return RPC_S_INVALID_BINDING;
  CloseHandle(std::exchange(*server, nullptr));
  return RPC_S_OK;
}

// Goes from the name to a computer, from there to its entries for the interface, and takes the
// first place that one of the own addresses leads to. A binding that already has a place keeps it,
// even if the server has moved since.
RPC_STATUS WINAPI RpcEpResolveBinding(RPC_BINDING_HANDLE server, RPC_IF_HANDLE interface) {
  auto binding = behind<Binding>(server);
  if (!binding) return RPC_S_INVALID_BINDING;
  if (binding->place) return RPC_S_OK;
  std::string computer = findComputer(binding->computer);
  if (computer.empty()) return RPC_S_SERVER_UNAVAILABLE;
  std::vector<InternetPlace> places = findEndpoints(computer, interface->InterfaceId);
  if (places.empty()) return EPT_S_NOT_REGISTERED;
  auto place =
      std::ranges::find_if(places, [](auto& one) { return addressTowards(one.address).has_value(); });
  if (place == places.end()) return RPC_S_SERVER_UNAVAILABLE;
  binding->place = *place;
  return RPC_S_OK;
}

// Needs a binding that RpcEpResolveBinding has completed. On success the reply replaces the
// request in message; the connection closes on return, whatever the outcome.
RPC_STATUS WINAPI I_RpcSendReceive(RPC_MESSAGE* message) {
  auto binding = behind<Binding>(message->Handle);
  if (!binding) return RPC_S_INVALID_BINDING;
  if (!binding->place) return RPC_S_BINDING_INCOMPLETE;
  // The packet has 16 bits for the number: without this check 65536 would call operation 0.
  if (message->ProcNum > UINT16_MAX) return RPC_S_PROCNUM_OUT_OF_RANGE;
  auto connection = Connection::with(*binding->place);
  if (!connection) return RPC_S_SERVER_UNAVAILABLE;
  WORD takes = 0;
  if (RPC_STATUS status = bindTo(*connection, *message->RpcInterfaceInformation, takes)) return status;
  auto* data = static_cast<const char*>(message->Buffer);
  // Copies the request, because message->Buffer is later given over to the reply.
  Message request{0, static_cast<WORD>(message->ProcNum), {data, data + message->BufferLength}};
  if (!connection->send(writeMessage(Type::kRequest, kRequestCall, request, takes))) return RPC_S_CALL_FAILED;
  return receiveReply(*connection, *message);
}
