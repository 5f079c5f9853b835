#include "tools/VR__vire/PeerToPeerLoader.h"

#include <cstdlib>

#include "framework/log/Logger.h"
#include "tools/VR__vire/PplKivHolder.h"
#include "tools/VR__vire/RpcServer.h"

namespace kiv::PeerToPeerLoader {
namespace {

// ---- the operations ----

template <std::invocable Work>
LONG traced(const char* text, Work work) {
  TraceScope trace(category::kPPServer, text);
  return trace.result(guard(work));
}

LONG startKivSystem(handle_t) {
  return traced("start the KIV system", [] { return PplKivHolder::getInstance().startSystem(); });
}

LONG stopKivSystem(handle_t) {
  return traced("stop the KIV system", [] { return PplKivHolder::getInstance().stopSystem(); });
}

LONG stopServer(handle_t caller) {
  return traced("stop the PPL server", [&]() -> LONG {
    return mayEndServer(caller) ? RpcServer::getInstance().stopListening() : LONG{ERROR_ACCESS_DENIED};
  });
}

// ---- their stubs ----

void* midl_user_allocate(size_t size) {
  return std::malloc(size);
}

void midl_user_free(void* memory) {
  std::free(memory);
}

constexpr MIDL_STUB_DESC kStubDescription = {&kServerInterface, midl_user_allocate, midl_user_free};
constexpr BYTE kFormat[] = {FC_IN_PARAM_BASETYPE, FC_IGNORE, FC_RETURN_PARAM_BASETYPE, FC_LONG};
constexpr UINT kReplyRoom = 8;

/// What lies behind the parameters is nobody's business.
void readRequest(RPC_MESSAGE* message) try {
  MIDL_STUB_MESSAGE stub;
  NdrServerInitializeNew(message, &stub, &kStubDescription);
  if ((message->DataRepresentation & 0xFFFF) != NDR_LOCAL_DATA_REPRESENTATION) NdrConvert(&stub, kFormat);
  if (stub.Buffer > stub.BufferEnd) RpcRaiseException(RPC_X_BAD_STUB_DATA);
} catch (const RpcException& raised) {
  for (DWORD badData : {STATUS_ACCESS_VIOLATION, STATUS_DATATYPE_MISALIGNMENT, DWORD{RPC_S_INVALID_BOUND}})
    if (static_cast<DWORD>(raised.status) == badData) RpcRaiseException(RPC_X_BAD_STUB_DATA);
  throw;
}

template <LONG (*operation)(handle_t)>
void serve(RPC_MESSAGE* message) {
  readRequest(message);
  LONG result = operation(message->Handle);
  message->BufferLength = kReplyRoom;
  if (RPC_STATUS status = I_RpcGetBuffer(message)) RpcRaiseException(status);
  ndr::Writer reply(message->Buffer);
  reply.number(static_cast<ULONG>(result));
  message->BufferLength = static_cast<UINT>(reply.size());
}

constexpr RPC_DISPATCH_FUNCTION kStubs[] = {serve<startKivSystem>, serve<stopKivSystem>, serve<stopServer>};
constexpr RPC_DISPATCH_TABLE kTable = {std::size(kStubs), kStubs};

}  // namespace

const RPC_SERVER_INTERFACE kServerInterface = {kId, NDR_TRANSFER_SYNTAX, &kTable};

}  // namespace kiv::PeerToPeerLoader
