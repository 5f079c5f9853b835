#include "tools/VR__vire/RpcServer.h"

#include "framework/log/Logger.h"
#include "tools/VR__vire/PeerToPeerLoader.h"

namespace kiv {
namespace {

constexpr UINT kLeastThreads = 1, kMostCalls = 10;

int authorizeManagement(handle_t caller, ULONG, RPC_STATUS*) {
  return mayEndServer(caller);
}

}  // namespace

bool mayEndServer(handle_t caller) {
  UINT isLocal = FALSE;
  return I_RpcBindingIsClientLocal(caller, &isLocal) == RPC_S_OK && isLocal;
}

RpcServer::RpcServer() {
  RpcMgmtSetAuthorizationFn(authorizeManagement);
}

RpcServer::~RpcServer() {
  if (bindings_) RpcBindingVectorFree(&bindings_);
}

RPC_STATUS RpcServer::start() {
  TraceScope trace(category::kPPServer, "RpcServer::start()");
  RPC_IF_HANDLE interface = &PeerToPeerLoader::kServerInterface;
  RPC_STATUS status = RpcServerUseProtseqA(PeerToPeerLoader::kProtocol, kMostCalls, nullptr);
  if (status == RPC_S_OK) status = RpcServerRegisterIf(interface, nullptr, nullptr);
  if (status == RPC_S_OK) status = RpcServerInqBindings(&bindings_);
  if (status == RPC_S_OK) status = RpcEpRegisterA(interface, bindings_, nullptr, nullptr);
  if (status == RPC_S_OK) status = RpcServerListen(kLeastThreads, kMostCalls, FALSE);
  return trace.result(status);
}

RPC_STATUS RpcServer::stopListening() {
  return RpcMgmtStopServerListening(bindings_->BindingH[0]);
}

}  // namespace kiv
