/*
 * Turns each packet of a connection into the bytes that answer it. A bind settles the packet sizes
 * and the group, and fills a map from context numbers to interfaces. Pieces of a request are
 * gathered until it is whole; then its context and operation number select the stub, and the reply
 * leaves in packets of the agreed size. An empty answer keeps the connection open, no answer ends
 * it.
 */
#include "platform/rpc/Association.h"

#include <algorithm>
#include <atomic>

namespace platform::rpc {
namespace {

constexpr size_t kMostContexts = 64;

// Shared by the associations of the process, hence atomic.
std::atomic<ULONG> groups = 0;

}  // namespace

std::optional<std::string> Association::answer(Packet packet) {
  const Header& header = packet.header;
  switch (header.type) {
    case Type::kBind:
    case Type::kAlter:
      // A group of zero means unbound, so a second bind and an alter before the bind both end the
      // connection.
      if ((header.type == Type::kAlter) != (group_ != 0)) return std::nullopt;
      return bind(header, std::get<Bind>(packet.body));
    case Type::kRequest:
      // Only the body is moved away; header still refers to the untouched part of packet.
      if (!request_.add(header, std::get<Message>(std::move(packet.body)))) return std::nullopt;
      if (auto whole = request_.take()) return call(header, std::move(*whole));
      return "";
    case Type::kOrphaned:
      request_ = {};
      return "";
    case Type::kCancel:
      return "";
    default:
      return std::nullopt;
  }
}

std::string Association::bind(const Header& header, const Bind& bind) {
  bool isFirst = header.type == Type::kBind;
  // Zero would mean unbound, so the loop draws again when the counter wraps from 0xFFFFFFFF to 0.
  // An alter keeps group and sizes.
  if (isFirst) {
    while (group_ == 0) group_ = ++groups;
    // Crossed on purpose: what the client takes limits what this side sends.
    sends_ = std::min(bind.takes, kLongestPacket);
    takes_ = std::min(bind.sends, kLongestPacket);
  }
  BindAnswer answer{sends_, takes_, group_, isFirst ? std::to_string(port_) : "", {}};
  for (const Offer& offer : bind.offers) answer.verdicts.push_back(judge(offer));
  return writeBindAnswer(isFirst ? Type::kBindAnswer : Type::kAlterAnswer, header.call, answer);
}

Verdict Association::judge(const Offer& offer) {
  RPC_IF_HANDLE interface = server_.findInterface(offer.interface);
  if (!interface) return Verdict::kNoInterface;
  if (!offer.speaksNdr) return Verdict::kNoSyntax;
  // With 64 contexts a new number is refused, but a known one may still be given another
  // interface.
  if (contexts_.size() == kMostContexts && !contexts_.contains(offer.context)) return Verdict::kTooMany;
  contexts_[offer.context] = interface;
  return Verdict::kAccepted;
}

std::optional<std::string> Association::call(const Header& header, Message request) {
  auto fault = [&](ULONG status) { return writeFault(header.call, {request.context, status}); };
  auto context = contexts_.find(request.context);
  if (context == contexts_.end()) return fault(Fault::kNoInterface);
  const RPC_DISPATCH_TABLE& stubs = *context->second->DispatchTable;
  // Operations count from zero: in a table of five, 4 is the last.
  if (request.operation >= stubs.DispatchTableCount) return fault(Fault::kNoOperation);

  Message reply{request.context, 0, ""};
  RPC_MESSAGE message{.Handle = caller_,
                      .DataRepresentation = header.representation,
                      .Buffer = request.data.data(),
                      .BufferLength = static_cast<UINT>(request.data.size()),
                      .ProcNum = request.operation,
                      .RpcInterfaceInformation = &context->second->InterfaceId,
                      .ReservedForRuntime = &reply.data};
  try {
    if (!server_.dispatch(stubs.DispatchTable[request.operation], message)) return std::nullopt;
  } catch (const RpcException& raised) {
    return fault(static_cast<ULONG>(raised.status));
  }
  // BufferLength starts as the size of the request. A stub that asks for no buffer after a request
  // of 8 bytes leaves it at 8 with no data, and the smaller number, 0, keeps the reply from being
  // padded.
  reply.data.resize(std::min<size_t>(reply.data.size(), message.BufferLength));
  return writeMessage(Type::kResponse, header.call, reply, sends_);
}

}  // namespace platform::rpc
