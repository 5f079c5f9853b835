#include "host/CoKiv.h"

#include <cstring>

#include "framework/libraries/ServerGuids.h"
#include "framework/log/Logger.h"
#include "host/EventClients.h"
#include "host/FailureLine.h"
#include "host/ServerProcess.h"

namespace kiv {
namespace {

// Every method ends in one of the functions perform(call, the client's connection, arguments...). This one is for
// all calls that are just passed on; the more special ones follow.

template <class Call, class... Values>
LONG perform(Call, ClientConnection&, Values... values) {
  return KivSystem::getInstance().call<Call>(values...);
}

// ---- who calls ----

LONG perform(api::KivGetClientId, ClientConnection& client, LONG* clientId, const char* computer) {
  return client.getId(clientId, computer);
}

// ---- opening and closing ----

#define KIV_DEVICE(kind)                                                                     \
  LONG perform(api::KivOpen##kind, ClientConnection& client, LONG clientId, DWORD handle) {  \
    return client.open<api::KivOpen##kind, api::KivClose##kind>(clientId, handle);           \
  }                                                                                          \
  LONG perform(api::KivClose##kind, ClientConnection& client, LONG clientId, DWORD handle) { \
    return client.close<api::KivClose##kind>(clientId, handle);                              \
  }
KIV_DEVICE(Printer)
KIV_DEVICE(Scanner)
KIV_DEVICE(Hid)
#undef KIV_DEVICE

// ---- texts that come as counted bytes: behind them lies whatever the host's memory holds ----

LONG perform(api::KivSetStringPrinter call, ClientConnection&, LONG clientId, DWORD handle, const char* key,
             const char* value, LONG length) {
  if (!value || length < 1) return ERROR_INVALID_PARAMETER;
  std::string text(value, static_cast<size_t>(length));
  return KivSystem::getInstance().call<decltype(call)>(clientId, handle, key, text.c_str(), length);
}

LONG perform(api::KivSetHostInfo call, ClientConnection&, LONG clientId, const char* key, const char* value,
             LONG length) {
  if (!value || length < 1) return ERROR_INVALID_PARAMETER;
  std::string text(value, static_cast<size_t>(length));
  return KivSystem::getInstance().call<decltype(call)>(clientId, key, text.c_str(), length);
}

// ---- lists: the library reports its devices to a plain function, one after the other ----

/// What one kind of enumeration has found. Only one runs at a time.
template <class Call, class Entry>
struct Found {
  static inline CriticalSection lock;  // held for a whole enumeration
  static inline std::vector<Entry> entries;
};

template <class Call>
constexpr const char* kListLabel = "EnumPrintersCallback()";
template <>
constexpr const char* kListLabel<api::KivEnumScanners> = "EnumScannersCallback()";
template <>
constexpr const char* kListLabel<api::KivEnumHids> = "::EnumHidsCallback()";

template <class Call>
int addDevice(LONG, DWORD handle) {
  log(category::kCOMServer, kLogDetail,
      [&] { return StringBuilder(kListLabel<Call>) << " handle=" << handle; });
  return guard([&] { Found<Call, DWORD>::entries.push_back(handle); });
}

/// "8193:8194:"
template <class Call, class Filter>
LONG perform(Call, ClientConnection&, LONG clientId, const char* transport, Filter filter, ListBuffer list) {
  using Devices = Found<Call, DWORD>;
  CriticalSectionLock lock(Devices::lock);
  Devices::entries.clear();
  if (LONG code = KivSystem::getInstance().call<Call>(clientId, transport, filter, addDevice<Call>))
    return code;
  StringBuilder text;
  for (DWORD handle : Devices::entries) text << handle << ":";
  std::string handles = text.str();
  if (list.size < 1 || handles.size() >= static_cast<size_t>(list.size)) return ERROR_INSUFFICIENT_BUFFER;
  memcpy(list.bytes, handles.c_str(), handles.size() + 1);
  return ERROR_SUCCESS;
}

struct WindowsPrinter {
  std::string name, port;
};
using WindowsPrinters = Found<void, WindowsPrinter>;

int addWindowsPrinter(LONG, const char* name, const char* port) {
  log(category::kCOMServer, kLogDetail, [&] {
    return StringBuilder("EnumPrintersCallback() Printer Object Name=") << name << " Port Name=" << port;
  });
  return guard([&] { WindowsPrinters::entries.push_back({name, port}); });
}

/// Appends the text with its length in one byte before it.
void appendShort(std::string& block, const std::string& text) {
  block += static_cast<char>(text.size());
  block += text;
}

/// For each printer its name and its port, and a 0 at the end. What has no room in this form is left out, or it
/// would be read as the end.
template <class Call>
LONG perform(Call, ClientConnection&, LONG clientId, const char* transport, ListBuffer list) {
  constexpr size_t kLongest = 255;
  if (list.size > 0) memset(list.bytes, 0, static_cast<size_t>(list.size));
  CriticalSectionLock lock(WindowsPrinters::lock);
  WindowsPrinters::entries.clear();
  if (LONG code = KivSystem::getInstance().call<Call>(clientId, transport, addWindowsPrinter)) return code;
  std::string block;
  for (const auto& [name, port] : WindowsPrinters::entries) {
    if (name.empty() || name.size() > kLongest || port.size() > kLongest) continue;
    appendShort(block, name);
    appendShort(block, port);
  }
  if (list.size < 0 || static_cast<size_t>(list.size) < block.size() + 1) return ERROR_INSUFFICIENT_BUFFER;
  memcpy(list.bytes, block.data(), block.size());
  return ERROR_SUCCESS;
}

// ---- jobs: the host has to know whether one runs, and whose scan it is ----

template <class... Texts>
LONG perform(api::KivStartJobPrinter call, ClientConnection& client, LONG clientId, DWORD handle,
             LONG spoolerJobId, Texts... texts) {
  return client.startJob(clientId, handle, [&] {
    return KivSystem::getInstance().call<decltype(call)>(clientId, handle, spoolerJobId, texts...);
  });
}

LONG perform(api::KivEndJobPrinter call, ClientConnection& client, LONG clientId, DWORD handle) {
  LONG code = KivSystem::getInstance().call<decltype(call)>(clientId, handle);
  client.noteJobEnded(clientId, handle);
  return code;
}

LONG perform(api::KivStartJobScanner call, ClientConnection& client, LONG clientId, DWORD handle,
             const char* parameters) {
  return client.startJob(clientId, handle, [&] {
    return EventClients::startScan(handle, clientId, [&] {
      return KivSystem::getInstance().call<decltype(call)>(clientId, handle, parameters);
    });
  });
}

LONG perform(api::KivEndJobScanner call, ClientConnection& client, LONG clientId, DWORD handle) {
  LONG code = KivSystem::getInstance().call<decltype(call)>(clientId, handle);
  if (code == ERROR_SUCCESS) EventClients::endScan(handle);
  client.noteJobEnded(clientId, handle);
  return code;
}

// ---- events ----

LONG perform(api::KivRegisterForAlertsPrinter call, ClientConnection& client, LONG clientId, DWORD handle,
             LONG mask, EventTarget target) {
  client.listen<api::KivUnregisterForAlertsPrinter>(EventKind::ALERT, clientId, handle, target.sink);
  return KivSystem::getInstance().call<decltype(call)>(clientId, handle, mask, EventClients::onAlert);
}

LONG perform(api::KivRegisterForNotificationsPrinter call, ClientConnection& client, LONG clientId,
             DWORD handle, LONG category, EventTarget target) {
  client.listen<api::KivUnregisterForNotificationsPrinter>(EventKind::NOTIFICATION, clientId, handle,
                                                           target.sink, true);
  return KivSystem::getInstance().call<decltype(call)>(clientId, handle, category,
                                                       EventClients::onNotification);
}

LONG perform(api::KivRegisterForNotificationsHid call, ClientConnection& client, LONG clientId, DWORD handle,
             EventTarget target) {
  client.listen<api::KivUnregisterForNotificationsHid>(EventKind::NOTIFICATION, clientId, handle,
                                                       target.sink);
  return KivSystem::getInstance().call<decltype(call)>(clientId, handle, EventClients::onNotification);
}

LONG perform(api::KivRegisterForAsyncDataScanner call, ClientConnection& client, LONG clientId, DWORD handle,
             LONG mask, EventTarget target) {
  client.listen<api::KivUnregisterForAsyncDataScanner>(EventKind::SCAN_DATA, clientId, handle, target.sink);
  return KivSystem::getInstance().call<decltype(call)>(clientId, handle, mask, EventClients::onAsyncData);
}

LONG perform(api::KivRegisterForReportsHid call, ClientConnection& client, LONG clientId, DWORD handle,
             EventTarget target) {
  client.listen<api::KivUnregisterForReportsHid>(EventKind::REPORT, clientId, handle, target.sink);
  return KivSystem::getInstance().call<decltype(call)>(clientId, handle, EventClients::onReport);
}

#define KIV_UNREGISTER(function, kind)                                                 \
  LONG perform(api::function, ClientConnection& client, LONG clientId, DWORD handle) { \
    return client.leave<api::function>(EventKind::kind, clientId, handle);             \
  }
KIV_UNREGISTER(KivUnregisterForAlertsPrinter, ALERT)
KIV_UNREGISTER(KivUnregisterForNotificationsPrinter, NOTIFICATION)
KIV_UNREGISTER(KivUnregisterForNotificationsHid, NOTIFICATION)
KIV_UNREGISTER(KivUnregisterForAsyncDataScanner, SCAN_DATA)
KIV_UNREGISTER(KivUnregisterForReportsHid, REPORT)
#undef KIV_UNREGISTER

constexpr HRESULT kForeignSink = static_cast<HRESULT>(0x80004020);

/// Refuses what is no sink of our own, before anything is entered.
template <class Call, class Value>
HRESULT check(const Value&) {
  return S_OK;
}
template <class Call>
HRESULT check(const EventTarget& client) {
  if (client.iid != getServerGuids().eventSink)
    return std::is_same_v<Call, api::KivRegisterForNotificationsHid> ? E_NOINTERFACE : kForeignSink;
  return client.sink ? S_OK : E_INVALIDARG;
}

template <class Call, class... Values>
HRESULT answer(LONG* result, ClientConnection& client, Values... values) {
  try {
    HRESULT refusal = S_OK;
    ((refusal = refusal == S_OK ? check<Call>(values) : refusal), ...);
    if (refusal != S_OK) return refusal;
    if constexpr (Call::kIsInOwnName)
      if (!client.owns(std::get<0>(std::tie(values...)))) return *result = RPC_S_SERVER_UNAVAILABLE, S_OK;
    *result = perform(Call{}, client, values...);
  } catch (...) {
    *result = caughtCode();
    log(category::kCOMServer, kLogDetail,
        [&] { return getFailureLine<Call>(static_cast<DWORD>(*result), values...); });
  }
  return S_OK;
}

}  // namespace

#define KIV_METHOD(function, method, ...)                                      \
  HRESULT CoKiv::method(LONG* result, KIV_LIST(KIV_CARRIED, __VA_ARGS__)) {    \
    return answer<api::function>(result, connection_, KIV_NAMES(__VA_ARGS__)); \
  }
KIV_CALLS(KIV_METHOD)
#undef KIV_METHOD

CoKiv::CoKiv() {
  addRefServerProcess();
}

CoKiv::~CoKiv() {
  // First of all: the host may end with its last reference.
  guard([this] { connection_.end(); });
  releaseServerProcess();
}

HRESULT CoKiv::QueryInterface(REFIID iid, void** object) {
  if (!object) return E_INVALIDARG;
  *object = nullptr;
  if (iid == IID_IExternalConnection)
    *object = static_cast<IExternalConnection*>(this);
  else if (iid == IID_IUnknown || iid == getServerGuids().serverInterface)
    *object = static_cast<IKiv*>(this);
  else
    return E_NOINTERFACE;
  AddRef();
  return S_OK;
}

DWORD CoKiv::ReleaseConnection(DWORD, DWORD, BOOL) {
  const DWORD left = --connections_;
  if (left == 0) guard([this] { connection_.end(); });
  return left;
}

ULONG CoKiv::Release() {
  ULONG left = --references_;
  if (left == 0) delete this;
  return left;
}

}  // namespace kiv
