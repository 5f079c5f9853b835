/*
 * Creates objects by class, from the nearest source to the farthest: a class or library in this
 * process, a running server, then a server started for the purpose. CoCreateInstance wraps its
 * single interface in a MULTI_QI and calls CoCreateInstanceEx, which checks arguments and the
 * thread's membership before create chooses the way.
 */
#include <cstring>
#include <system_error>

#include "platform/base/Root.h"
#include "platform/com/Apartment.h"
#include "platform/com/ClassNames.h"
#include "platform/com/ClassSocket.h"
#include "platform/com/ClassTable.h"
#include "platform/com/Launch.h"
#include "platform/com/Libraries.h"
#include "platform/com/RemoteObject.h"
#include "platform/include/rpcproxy.h"
#include "platform/sockets/Hosts.h"
#include "platform/text/CodePage.h"
#include "platform/threads/Child.h"
#include "platform/threads/CommandLine.h"

namespace platform {
namespace {

constexpr HRESULT kUnreachable = HRESULT_FROM_WIN32(RPC_S_SERVER_UNAVAILABLE);

/// Asks a running server for a new object.
HRESULT askServer(const std::string& computer, REFCLSID clsid, REFIID iid, IUnknown** object) {
  Descriptor socket = connectToClass(computer, clsid);
  auto link = socket ? Link::make(std::move(socket), Link::End::kClient) : nullptr;
  if (!link) return kUnreachable;
  // The class itself is the first object on the link. This channel lives for one request, and its
  // destructor gives the reference back.
  Channel offer(link, Link::kFirst);
  // The request is an interface id of 16 bytes and a flag of 4, so 20 bytes.
  RPCOLEMESSAGE message{nullptr, nullptr, sizeof iid + sizeof(ULONG), 0};
  if (HRESULT code = offer.GetBuffer(&message, iid); FAILED(code)) return code;
  ndr::Output request(message);
  std::memcpy(request.space(sizeof iid), &iid, sizeof iid);
  // The server bases its check of rights on this flag, too.
  request.number(computer != root());
  // After a failure the channel has already disposed of the line, so there is nothing to free.
  if (HRESULT code = offer.SendReceive(&message, nullptr); FAILED(code)) return code;
  // The answer lies in the line's own buffer and must be read before FreeBuffer returns the line.
  HRESULT code = NdrUnmarshalInterface(&message, ndr::Input(message).number(), iid, object);
  offer.FreeBuffer(&message);
  return code;
}

/// The other computer does it itself.
HRESULT launchOn(const std::string& computer, REFCLSID clsid) try {
  Command command = findProgram("comlaunch " + textOf(clsid), computer);
  Child launcher(command.file, command.words, {.variables = {"WINROOT=" + computer, "WINCONF="}});
  // The launcher reports its HRESULT as exit code.
  return static_cast<HRESULT>(launcher.exitCode());
} catch (const std::system_error&) {
  return CO_E_SERVER_EXEC_FAILURE;
}

HRESULT createRemotely(const std::string& computer, REFCLSID clsid, REFIID iid, IUnknown** object) {
  auto ask = [&] { return askServer(computer, clsid, iid, object); };
  HRESULT code = ask();
  // Only an answer that means nobody is there justifies a launch; success and other failures go
  // straight to the caller.
  if (!isNobody(code)) return code;
  if (computer == root()) return launchServer(clsid, ask);
  code = launchOn(computer, clsid);
  return SUCCEEDED(code) ? ask() : code;
}

HRESULT create(REFCLSID clsid, DWORD context, const WCHAR* computerName, REFIID iid, IUnknown** object) {
  std::string computer = findComputer(computerName ? fromUtf16(computerName) : "");
  if (computer == root() && (context & CLSCTX_INPROC_SERVER)) {
    if (ClassTable::own().isInside(clsid)) return ClassTable::own().create(clsid, iid, object);
    Ref<IClassFactory> factory;
    HRESULT code = findClassObject(clsid, IID_IClassFactory, factory.outVoid());
    if (SUCCEEDED(code)) return factory->CreateInstance(nullptr, iid, reinterpret_cast<void**>(object));
    // Only a class without a library goes on to the servers. A library that fails reports its own
    // error.
    if (code != REGDB_E_CLASSNOTREG) return code;
  }
  if (!(context & (CLSCTX_LOCAL_SERVER | CLSCTX_REMOTE_SERVER))) return REGDB_E_CLASSNOTREG;
  // Channels refuse calls from other threads as well, so this saves a connection or launch that
  // could not be used.
  if (!Apartment::isMultithreaded()) return CO_E_NOTINITIALIZED;
  return computer.empty() ? kUnreachable : createRemotely(computer, clsid, iid, object);
}

}  // namespace
}  // namespace platform

using namespace platform;

HRESULT WINAPI CoCreateInstanceEx(REFCLSID clsid, IUnknown* outer, DWORD context, COSERVERINFO* server,
                                  DWORD count, MULTI_QI* results) {
  if (count != 1 || !results || !results->pIID) return E_INVALIDARG;
  if (outer) return CLASS_E_NOAGGREGATION;
  if (!Apartment::isMember()) return CO_E_NOTINITIALIZED;
  results->pItf = nullptr;
  results->hr = create(clsid, context, server ? server->pwszName : nullptr, *results->pIID, &results->pItf);
  return results->hr;
}

HRESULT WINAPI CoCreateInstance(REFCLSID clsid, IUnknown* outer, DWORD context, REFIID iid, LPVOID* object) {
  if (!object) return E_POINTER;
  // The null pointer reaches the caller even when the call below refuses before it touches the
  // result.
  MULTI_QI result{&iid, nullptr, S_OK};
  HRESULT code = CoCreateInstanceEx(clsid, outer, context, nullptr, 1, &result);
  *object = result.pItf;
  return code;
}
