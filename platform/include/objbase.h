#pragma once
// Components in other processes. A server registers its class; a client names the class and gets an object,
// whose methods it calls as if it were its own. The server is started when none runs.
//
//   client   CoCreateInstanceEx --> object --> call --> channel --> stub --> the server's object
//                                                       made by the library that is registered for
//                                                       the interface (rpcproxy.h)
//
// Calls run side by side, each on a thread of its own in the server, and may call back. Who dies is noticed
// at once: the server gives back what a dead client held; a call to a dead server answers 0x800706BA, one that
// is just running 0x800706BE. 0x800706BB: the server has no room for another call of this account at the same time.
// Nothing else is lost.

#include "aclapi.h"
#include "unknwn.h"

// ---- threads --------------------------------------------------------------------------------------------

constexpr DWORD COINIT_MULTITHREADED = 0;
constexpr DWORD COINIT_APARTMENTTHREADED = 2;
constexpr DWORD COINIT_DISABLE_OLE1DDE = 4;

/// Each success, S_FALSE too, needs its CoUninitialize. Objects of other processes work on every
/// multithreaded thread, whichever got them, and on no other. When the last such thread leaves, all
/// connections of the process end.
PLATFORM_API HRESULT WINAPI CoInitializeEx(LPVOID reserved, DWORD mode);
/// Single-threaded: for components of the own process only, since nobody serves messages here.
PLATFORM_API HRESULT WINAPI CoInitialize(LPVOID reserved);
PLATFORM_API void WINAPI CoUninitialize();

// ---- clients --------------------------------------------------------------------------------------------

constexpr DWORD CLSCTX_INPROC_SERVER = 1;
constexpr DWORD CLSCTX_INPROC_HANDLER = 2;
constexpr DWORD CLSCTX_LOCAL_SERVER = 4;
constexpr DWORD CLSCTX_REMOTE_SERVER = 0x10;
constexpr DWORD CLSCTX_SERVER = CLSCTX_INPROC_SERVER | CLSCTX_LOCAL_SERVER | CLSCTX_REMOTE_SERVER;
constexpr DWORD CLSCTX_ALL = CLSCTX_SERVER | CLSCTX_INPROC_HANDLER;

/// The computer: null, empty and the own name are this one, with or without "\\" before it.
struct COSERVERINFO {
  DWORD dwReserved1;
  LPWSTR pwszName;
  void* pAuthInfo;
  DWORD dwReserved2;
};

struct MULTI_QI {
  const IID* pIID;
  IUnknown* pItf;
  HRESULT hr;
};

/// One interface only. 0x80040154: no such class; 0x80080005: its server did not start; 0x800706BA: the
/// computer cannot be reached; 0x80070005: its access lists do not admit this user.
PLATFORM_API HRESULT WINAPI CoCreateInstanceEx(REFCLSID clsid, IUnknown* outer, DWORD context,
                                               COSERVERINFO* server, DWORD count, MULTI_QI* results);
PLATFORM_API HRESULT WINAPI CoCreateInstance(REFCLSID clsid, IUnknown* outer, DWORD context, REFIID iid,
                                             LPVOID* object);

// ---- servers --------------------------------------------------------------------------------------------

constexpr DWORD REGCLS_MULTIPLEUSE = 1;
constexpr DWORD REGCLS_SUSPENDED = 4;

/// A suspended class is not there for others until CoResumeClassObjects.
PLATFORM_API HRESULT WINAPI CoRegisterClassObject(REFCLSID clsid, IUnknown* factory, DWORD context,
                                                  DWORD flags, LPDWORD cookie);
/// 0x800401FC while another process offers the class.
PLATFORM_API HRESULT WINAPI CoResumeClassObjects();
PLATFORM_API HRESULT WINAPI CoRevokeClassObject(DWORD cookie);

// How many reasons there are for the server to go on. When the count falls to 0 no class of the process is
// there for others any more, in the same step: whoever comes late gets a new server.
PLATFORM_API ULONG WINAPI CoAddRefServerProcess();
PLATFORM_API ULONG WINAPI CoReleaseServerProcess();

/// Takes the object from all clients. Returns when no call is inside it, but for those that the calling thread
/// itself is in; from then on the object may be destroyed.
PLATFORM_API HRESULT WINAPI CoDisconnectObject(IUnknown* object, DWORD reserved);

// ---- security -------------------------------------------------------------------------------------------

constexpr DWORD RPC_C_AUTHN_NONE = 0;
constexpr DWORD RPC_C_AUTHN_WINNT = 10;
constexpr DWORD RPC_C_AUTHZ_NONE = 0;
constexpr DWORD RPC_C_AUTHN_LEVEL_NONE = 1;
constexpr DWORD RPC_C_AUTHN_LEVEL_CONNECT = 2;
constexpr DWORD RPC_C_AUTHN_LEVEL_PKT = 4;
constexpr DWORD RPC_C_IMP_LEVEL_IDENTIFY = 2;
constexpr DWORD RPC_C_IMP_LEVEL_IMPERSONATE = 3;
constexpr DWORD EOAC_NONE = 0;

struct SOLE_AUTHENTICATION_SERVICE;

/// Without a descriptor: everybody may use the process's objects, as far as the registry's access lists let them.
/// Once in a process; later 0x80010119.
PLATFORM_API HRESULT WINAPI CoInitializeSecurity(PSECURITY_DESCRIPTOR descriptor, LONG serviceCount,
                                                 SOLE_AUTHENTICATION_SERVICE* services, void* reserved1,
                                                 DWORD authenticationLevel, DWORD impersonationLevel,
                                                 void* authenticationList, DWORD capabilities,
                                                 void* reserved3);

constexpr HRESULT RPC_E_CALL_COMPLETE = static_cast<HRESULT>(0x80010117);
using RPC_AUTHZ_HANDLE = void*;

/// Who makes the call that this thread serves; 0x80010117 when it serves none. With RPC_C_AUTHN_WINNT `client` is his
/// account, a const WCHAR* "COMPUTER\user" that lasts until the call is over. Before NT it is null, with
/// RPC_C_AUTHN_NONE. Null for what nobody wants to know; the server's own name cannot be asked for.
PLATFORM_API HRESULT WINAPI CoQueryClientBlanket(DWORD* authentication, DWORD* authorization, LPWSTR* server,
                                                 DWORD* authenticationLevel, DWORD* impersonationLevel,
                                                 RPC_AUTHZ_HANDLE* client, DWORD* capabilities);

// ---- names ----------------------------------------------------------------------------------------------

/// Reads "{...}", 38 characters, or a name that the registry gives a class.
PLATFORM_API HRESULT WINAPI CLSIDFromString(LPCWSTR text, CLSID* clsid);
