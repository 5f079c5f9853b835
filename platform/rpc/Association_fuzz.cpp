// What a client sends on one connection, packet after packet, to a server that has every interface of version 1.
// Whatever it answers has to be packets again.

#include <cstdlib>

#include "platform/rpc/Association.h"

using namespace platform::rpc;

namespace {

// Sends the request back as the reply. BufferLength still holds the size of the request, so the
// new buffer is just as long. Operation 1 first converts a long, which takes input through the
// conversion code as well.
void echo(RPC_MESSAGE* message) {
  constexpr BYTE kFormat[] = {FC_IN_PARAM_BASETYPE, FC_LONG, FC_RETURN_PARAM_BASETYPE, FC_LONG};
  MIDL_STUB_MESSAGE stub;
  NdrServerInitializeNew(message, &stub, nullptr);
  if (message->ProcNum == 1) NdrConvert(&stub, kFormat);
  if (I_RpcGetBuffer(message) != RPC_S_OK) abort();
  // message->Buffer is the reply by now; stub.Buffer still leads to the request.
  std::memcpy(message->Buffer, stub.Buffer, message->BufferLength);
}

// Two stubs, so that operation 2 and above reach the fault for an unknown operation.
constexpr RPC_DISPATCH_FUNCTION kStubs[] = {echo, echo};
constexpr RPC_DISPATCH_TABLE kTable = {std::size(kStubs), kStubs};
constexpr RPC_SERVER_INTERFACE kInterface = {{}, NDR_TRANSFER_SYNTAX, &kTable};

struct AnyServer final : Dispatcher {
  RPC_IF_HANDLE findInterface(const RPC_SYNTAX_IDENTIFIER& wanted) override {
    return wanted.SyntaxVersion.MajorVersion == 1 ? &kInterface : nullptr;
  }
  bool dispatch(RPC_DISPATCH_FUNCTION stub, RPC_MESSAGE& message) override {
    stub(&message);
    return true;
  }
};

// Cuts the first packet off the bytes. When they hold no readable packet they stay as they are,
// which ends the loops below.
std::optional<Packet> takePacket(std::string& bytes) {
  auto header = readHeader(bytes.substr(0, kHeaderSize));
  if (!header) return std::nullopt;
  auto packet = readPacket(bytes.substr(0, header->size));
  if (packet) bytes.erase(0, header->size);
  return packet;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  std::string given(bytes, bytes + size);
  AnyServer server;
  // The caller may be null because echo never looks at its handle.
  Association association(server, nullptr, 41475);
  while (auto packet = takePacket(given)) {
    auto answer = association.answer(std::move(*packet));
    if (!answer) break;
    // One answer may consist of several packets; a rest that cannot be read as one is a failure.
    while (!answer->empty())
      if (!takePacket(*answer)) abort();
  }
  return 0;
}
