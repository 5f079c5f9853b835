// vr__rura.dll, the client of the peer-to-peer loader server. It is not the product's own: the client library and the
// host's uninstallation bind it by name where it is there.
//
// A host is a computer's name; none is this computer. The answer is the operation's, or why the server was not reached.

#include <windows.h>

#include "framework/base/Exception.h"
#include "framework/base/Lowercase.h"
#include "tools/VR__vire/PeerToPeerLoader.h"

using namespace kiv;
using namespace kiv::PeerToPeerLoader;

namespace {

constexpr RPC_CLIENT_INTERFACE kInterface = {kId, NDR_TRANSFER_SYNTAX, nullptr};

struct Call : RPC_MESSAGE {
  explicit Call(Operation operation) : RPC_MESSAGE{} {
    ProcNum = operation;
    RpcInterfaceInformation = &kInterface.InterfaceId;
  }
  ~Call() {
    I_RpcFreeBuffer(this);
    if (Handle) RpcBindingFree(&Handle);
  }
  Call(const Call&) = delete;
};

int callServer(const char* host, Operation operation) {
  return guard([&]() -> int {
    Call call(operation);
    std::string server = std::string(kProtocol) + ':' + (host ? host : "");
    RPC_STATUS status = RpcBindingFromStringBindingA(server.c_str(), &call.Handle);
    if (status == RPC_S_OK) status = RpcEpResolveBinding(call.Handle, &kInterface);
    if (status == RPC_S_OK) status = I_RpcGetBuffer(&call);
    if (status == RPC_S_OK) status = I_RpcSendReceive(&call);
    if (status != RPC_S_OK) return status;
    ndr::Reader reply(call.Buffer, call.BufferLength);
    ULONG result = reply.number();
    bool isSound = !reply.isSpoilt() && call.DataRepresentation == NDR_LOCAL_DATA_REPRESENTATION;
    return static_cast<int>(isSound ? result : RPC_X_BAD_STUB_DATA);
  });
}

bool isThisComputer(const char* host) {
  char own[MAX_COMPUTERNAME_LENGTH + 1] = "";
  DWORD size = sizeof own;
  GetComputerNameA(own, &size);
  return !host || !*host || toLower(host) == toLower(own);
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

// Nothing is kept between the calls.

extern "C" __declspec(dllexport) int Initialize() {
  return ERROR_SUCCESS;
}

extern "C" __declspec(dllexport) int Uninitialize() {
  return ERROR_SUCCESS;
}

/// Not on this computer: the server is a client there itself, and when its own start fails it comes here. Then it
/// would wait for the very start that is waiting for it.
extern "C" __declspec(dllexport) int StartRemoteKiv(const char* host) {
  return guard(
      [&] { return isThisComputer(host) ? int{ERROR_NOT_SUPPORTED} : callServer(host, kStartKivSystem); });
}

extern "C" __declspec(dllexport) int StopRemoteKiv(const char* host) {
  return callServer(host, kStopKivSystem);
}

extern "C" __declspec(dllexport) int StopPeerToPeerLoaderServer(const char* host) {
  return callServer(host, kStopServer);
}
