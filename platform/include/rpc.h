#pragma once
// Remote procedure calls over TCP. A server offers interfaces and listens; the runtime calls its stubs on threads of
// its own. A client names a computer, looks the interface up there and makes one call at a time.
//
//   server   RpcServerUseProtseqA  RpcServerRegisterIf  RpcServerInqBindings  RpcEpRegisterA  RpcServerListen
//   stub     NdrServerInitializeNew  NdrConvert  (the operation)  I_RpcGetBuffer
//   client   RpcBindingFromStringBindingA  RpcEpResolveBinding  I_RpcGetBuffer  I_RpcSendReceive  I_RpcFreeBuffer
//
// Nobody logs in: whoever reaches the computer may call. The functions answer their code and leave the last error
// alone.

#include "rpcndr.h"

using RPC_STATUS = LONG;
constexpr RPC_STATUS RPC_S_OK = 0;
constexpr RPC_STATUS RPC_S_INVALID_STRING_BINDING = 1700;
constexpr RPC_STATUS RPC_S_INVALID_BINDING = 1702;
constexpr RPC_STATUS RPC_S_PROTSEQ_NOT_SUPPORTED = 1703;
constexpr RPC_STATUS RPC_S_TYPE_ALREADY_REGISTERED = 1712;
constexpr RPC_STATUS RPC_S_ALREADY_LISTENING = 1713;
constexpr RPC_STATUS RPC_S_NO_PROTSEQS_REGISTERED = 1714;
constexpr RPC_STATUS RPC_S_NOT_LISTENING = 1715;
constexpr RPC_STATUS RPC_S_UNKNOWN_IF = 1717;
constexpr RPC_STATUS RPC_S_NO_BINDINGS = 1718;
constexpr RPC_STATUS RPC_S_CANT_CREATE_ENDPOINT = 1720;
constexpr RPC_STATUS RPC_S_OUT_OF_RESOURCES = 1721;
constexpr RPC_STATUS RPC_S_SERVER_TOO_BUSY = 1723;
constexpr RPC_STATUS RPC_S_PROTOCOL_ERROR = 1728;
constexpr RPC_STATUS RPC_S_INVALID_BOUND = 1734;
constexpr RPC_STATUS RPC_S_MAX_CALLS_TOO_SMALL = 1742;
constexpr RPC_STATUS RPC_S_PROCNUM_OUT_OF_RANGE = 1745;
constexpr RPC_STATUS EPT_S_CANT_PERFORM_OP = 1752;
constexpr RPC_STATUS EPT_S_NOT_REGISTERED = 1753;
constexpr RPC_STATUS RPC_S_CANNOT_SUPPORT = 1764;
constexpr RPC_STATUS RPC_S_BINDING_INCOMPLETE = 1819;
constexpr DWORD STATUS_DATATYPE_MISALIGNMENT = 0x80000002;
constexpr DWORD STATUS_ACCESS_VIOLATION = 0xC0000005;

/// For a client a server, for an operation its caller. One thread uses it at a time.
using RPC_BINDING_HANDLE = void*;
using handle_t = RPC_BINDING_HANDLE;

struct RPC_BINDING_VECTOR {
  ULONG Count;
  RPC_BINDING_HANDLE* BindingH;
};

// ---- interfaces ----

struct RPC_VERSION {
  USHORT MajorVersion;
  USHORT MinorVersion;

  bool operator==(const RPC_VERSION&) const = default;
};

struct RPC_SYNTAX_IDENTIFIER {
  GUID SyntaxGUID;
  RPC_VERSION SyntaxVersion;

  bool operator==(const RPC_SYNTAX_IDENTIFIER&) const = default;
};

/// The one form of data that is spoken.
constexpr RPC_SYNTAX_IDENTIFIER NDR_TRANSFER_SYNTAX = {
    {0x8A885D04, 0x1CEB, 0x11C9, {0x9F, 0xE8, 0x08, 0x00, 0x2B, 0x10, 0x48, 0x60}}, {2, 0}};
/// Little-endian numbers, ASCII, IEEE floating point.
constexpr ULONG NDR_LOCAL_DATA_REPRESENTATION = 0x10;

/// A request, and afterwards its reply. A client begins with zeros and fills in the handle, the operation, the
/// interface and the length.
struct RPC_MESSAGE {
  RPC_BINDING_HANDLE Handle;
  ULONG DataRepresentation;
  void* Buffer;
  UINT BufferLength;
  UINT ProcNum;
  const RPC_SYNTAX_IDENTIFIER* RpcInterfaceInformation;
  void* ReservedForRuntime;
};

using RPC_DISPATCH_FUNCTION = void (*)(RPC_MESSAGE* message);

/// The stubs of an interface, in the order of its operations.
struct RPC_DISPATCH_TABLE {
  UINT DispatchTableCount;
  const RPC_DISPATCH_FUNCTION* DispatchTable;
};

/// A client's has no table. A server's lives as long as the process.
struct RPC_SERVER_INTERFACE {
  RPC_SYNTAX_IDENTIFIER InterfaceId;
  RPC_SYNTAX_IDENTIFIER TransferSyntax;
  const RPC_DISPATCH_TABLE* DispatchTable;
};
using RPC_CLIENT_INTERFACE = RPC_SERVER_INTERFACE;
using RPC_IF_HANDLE = const RPC_SERVER_INTERFACE*;

// ---- servers ----

/// "ncacn_ip_tcp", without a descriptor: a free port on each of the computer's own addresses.
PLATFORM_API RPC_STATUS WINAPI RpcServerUseProtseqA(LPCSTR protocol, UINT maxCalls, void* securityDescriptor);
/// Without a type of manager, and without a vector of managers.
PLATFORM_API RPC_STATUS WINAPI RpcServerRegisterIf(RPC_IF_HANDLE interface, GUID* managerType,
                                                   void* managers);
PLATFORM_API RPC_STATUS WINAPI RpcServerInqBindings(RPC_BINDING_VECTOR** bindings);
PLATFORM_API RPC_STATUS WINAPI RpcBindingVectorFree(RPC_BINDING_VECTOR** bindings);
/// Tells clients where the interface is, until the process ends or another one says otherwise. Without objects.
PLATFORM_API RPC_STATUS WINAPI RpcEpRegisterA(RPC_IF_HANDLE interface, RPC_BINDING_VECTOR* bindings,
                                              void* objects, LPCSTR annotation);
/// So many calls run, the next ones wait. Returns after a stop, when those that ran have ended and their replies are
/// written; it cannot be told not to wait.
PLATFORM_API RPC_STATUS WINAPI RpcServerListen(UINT minimumThreads, UINT maxCalls, UINT dontWait);
/// Null is this process; a server that is named asks its authorization function. Does not wait for the end, so an
/// operation may call it.
PLATFORM_API RPC_STATUS WINAPI RpcMgmtStopServerListening(RPC_BINDING_HANDLE server);

constexpr ULONG RPC_C_MGMT_STOP_SERVER_LISTEN = 4;
/// FALSE refuses, with the status or, where that stays 0, with 5. Without such a function all are refused.
using RPC_MGMT_AUTHORIZATION_FN = int (*)(RPC_BINDING_HANDLE caller, ULONG request, RPC_STATUS* status);
PLATFORM_API RPC_STATUS WINAPI RpcMgmtSetAuthorizationFn(RPC_MGMT_AUTHORIZATION_FN authorize);
/// Whether the caller is on this computer.
PLATFORM_API RPC_STATUS WINAPI I_RpcBindingIsClientLocal(RPC_BINDING_HANDLE caller, UINT* isLocal);

// ---- stubs ----

/// What RpcRaiseException raises. When it leaves a stub, the call fails with its status.
struct __declspec(dllexport) RpcException {
  RPC_STATUS status;
};
PLATFORM_API void WINAPI RpcRaiseException [[noreturn]] (RPC_STATUS status);

struct MIDL_STUB_DESC {
  RPC_IF_HANDLE RpcInterfaceInformation;
  void* (*pfnAllocate)(size_t size);
  void (*pfnFree)(void* memory);
};

struct MIDL_STUB_MESSAGE {
  RPC_MESSAGE* RpcMsg;
  BYTE* Buffer;  // what is read next
  BYTE* BufferEnd;
  const MIDL_STUB_DESC* StubDesc;
};

// The parameters of an operation: format = { FC_IN_PARAM_BASETYPE type } FC_RETURN_PARAM_BASETYPE type
constexpr BYTE FC_LONG = 0x08;
constexpr BYTE FC_IGNORE = 0x0F;  // a binding handle, which does not travel
constexpr BYTE FC_IN_PARAM_BASETYPE = 0x4E;
constexpr BYTE FC_RETURN_PARAM_BASETYPE = 0x53;

PLATFORM_API void WINAPI NdrServerInitializeNew(RPC_MESSAGE* message, MIDL_STUB_MESSAGE* stub,
                                                const MIDL_STUB_DESC* description);
/// Brings a request into the local representation, where it stands. Raises 1783 when it is too short.
PLATFORM_API void WINAPI NdrConvert(MIDL_STUB_MESSAGE* stub, const BYTE* format);
/// Room for BufferLength bytes, 64 KB at the most: a client's request, a stub's reply. Fewer may be sent.
PLATFORM_API RPC_STATUS WINAPI I_RpcGetBuffer(RPC_MESSAGE* message);

// ---- clients ----

/// "ncacn_ip_tcp:NAME"; without a name it is this computer. The port is not said but looked up.
PLATFORM_API RPC_STATUS WINAPI RpcBindingFromStringBindingA(LPCSTR text, RPC_BINDING_HANDLE* server);
PLATFORM_API RPC_STATUS WINAPI RpcBindingFree(RPC_BINDING_HANDLE* server);
/// 1722: there is no way to that computer; 1753: nobody offers the interface there.
PLATFORM_API RPC_STATUS WINAPI RpcEpResolveBinding(RPC_BINDING_HANDLE server, RPC_IF_HANDLE interface);
/// The reply takes the place of the request. 1722: the server has not got the call; 1726: it may have, but there was
/// no reply, or none within two minutes.
PLATFORM_API RPC_STATUS WINAPI I_RpcSendReceive(RPC_MESSAGE* message);
/// For clients, however the call went.
PLATFORM_API RPC_STATUS WINAPI I_RpcFreeBuffer(RPC_MESSAGE* message);
