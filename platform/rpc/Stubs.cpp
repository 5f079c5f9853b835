// What stubs work with. The runtime's part of a message is the string that holds its bytes: a server's association
// lends it, a client's lives from I_RpcGetBuffer to I_RpcFreeBuffer.

#include <algorithm>
#include <memory>

#include "platform/rpc/Packet.h"

using namespace platform::rpc;

void WINAPI RpcRaiseException(RPC_STATUS status) {
  throw RpcException{status};
}

void WINAPI NdrServerInitializeNew(RPC_MESSAGE* message, MIDL_STUB_MESSAGE* stub,
                                   const MIDL_STUB_DESC* description) {
  auto* start = static_cast<BYTE*>(message->Buffer);
  *stub = {message, start, start + message->BufferLength, description};
}

// Numbers do not care about the set of characters, nor about the form of floating point.
void WINAPI NdrConvert(MIDL_STUB_MESSAGE* stub, const BYTE* format) {
  ndr::Reader request(stub->Buffer, static_cast<size_t>(stub->BufferEnd - stub->Buffer));
  for (; format[0] == FC_IN_PARAM_BASETYPE; format += 2) {
    if (format[1] == FC_IGNORE) continue;
    if (format[1] != FC_LONG) RpcRaiseException(RPC_S_CANNOT_SUPPORT);
    BYTE* number = request.space(sizeof(LONG));
    if (!number) RpcRaiseException(RPC_X_BAD_STUB_DATA);
    if (isBigEndian(stub->RpcMsg->DataRepresentation)) std::reverse(number, number + sizeof(LONG));
  }
}

RPC_STATUS WINAPI I_RpcGetBuffer(RPC_MESSAGE* message) {
  if (message->BufferLength > kLongestCall) return RPC_S_OUT_OF_RESOURCES;
  if (!message->ReservedForRuntime) message->ReservedForRuntime = std::make_unique<std::string>().release();
  auto& bytes = *static_cast<std::string*>(message->ReservedForRuntime);
  message->Buffer = bytes.assign(message->BufferLength, '\0').data();
  return RPC_S_OK;
}

RPC_STATUS WINAPI I_RpcFreeBuffer(RPC_MESSAGE* message) {
  delete static_cast<std::string*>(std::exchange(message->ReservedForRuntime, nullptr));
  message->Buffer = nullptr;
  message->BufferLength = 0;
  return RPC_S_OK;
}
