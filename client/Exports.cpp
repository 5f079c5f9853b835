// VR__vevo, the client library: the public calls for any program. Each is carried to the host program of the
// computer that gave the client its id.

#include <rpc.h>

#include <algorithm>
#include <cstring>

#include "client/CallFrame.h"
#include "client/ClientLifetime.h"
#include "client/EventHandlers.h"
#include "client/HostProgram.h"
#include "client/Lists.h"
#include "client/PrintBuffers.h"
#include "framework/base/Lowercase.h"
#include "framework/libraries/ServerGuids.h"
#include "framework/settings/Localize.h"

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID) {
  if (reason == DLL_PROCESS_ATTACH) {
    DisableThreadLibraryCalls(module);
    kiv::ClientLifetime::setModule(module);
  }
  return TRUE;
}

namespace kiv {
namespace {

/// The method that carries a call.
template <class Call>
constexpr auto kMethod = nullptr;
#define KIV_METHOD(function, method, ...) \
  template <>                             \
  [[maybe_unused]] constexpr auto kMethod<api::function> = &IKiv::method;
KIV_CALLS(KIV_METHOD)
#undef KIV_METHOD

// Every worker ends in one of the functions perform(call, arguments...). This one is for all calls that are just
// carried to the client's host; the more special ones follow.

template <class Call, class... Values>
LONG carry(Call, const std::string& computer, Values... values) {
  return callHost(Call::kName, computer,
                  [&](IKiv& host, LONG* code) { return (host.*kMethod<Call>)(code, values...); });
}

template <class Call, class... Values>
LONG perform(Call call, LONG clientId, Values... values) {
  return carry(call, Clients::getInstance().get(clientId), clientId, values...);
}

/// Searches where the printer is to be used, whoever gave the id.
LONG perform(api::KivDiscovery call, LONG clientId, const char* transport, const char* parameters) {
  return carry(call, "", clientId, transport, parameters ? parameters : "");
}

/// As many bytes as the text has travel, for the length is often left out.
LONG perform(api::KivSetStringPrinter call, LONG clientId, DWORD handle, const char* key, const char* value,
             LONG length) {
  if (length < 1) length = static_cast<LONG>(strlen(value)) + 1;
  return carry(call, Clients::getInstance().get(clientId), clientId, handle, key, value, length);
}

// ---- print jobs: the data goes through a buffer ----

LONG perform(api::KivStartJobPrinter, LONG clientId, DWORD handle, LONG spoolerJobId, const char* printObject,
             const char* machineName, const char* documentName, const char* userName) {
  return PrintBuffers::getInstance().startJobPrinter(clientId, handle, spoolerJobId, printObject, machineName,
                                                     documentName, userName);
}
LONG perform(api::KivWritePrinter, LONG clientId, DWORD handle, const BYTE* data, LONG size, LONG* written) {
  return PrintBuffers::getInstance().writePrinter(clientId, handle, data, size, written);
}
LONG perform(api::KivEndJobPrinter, LONG clientId, DWORD handle) {
  return PrintBuffers::getInstance().endJobPrinter(clientId, handle);
}

// ---- lists: the host answers them whole, and the client's function is called here ----

template <class Call, class Filter>
LONG perform(Call, LONG clientId, const char* transport, Filter filter, EnumPrintersCallback* client) {
  return listDevices(Call::kName, clientId, client, [=](IKiv& host, LONG* code, ListBuffer list) {
    return (host.*kMethod<Call>)(code, clientId, transport, filter, list);
  });
}

template <class Call>
LONG perform(Call, LONG clientId, const char* transport, EnumWindowsCallback* client) {
  return listWindowsPrinters(Call::kName, clientId, client, [=](IKiv& host, LONG* code, ListBuffer list) {
    return (host.*kMethod<Call>)(code, clientId, transport, list);
  });
}

// ---- events: the client's function is entered before the host can report the first one ----

template <class Handler, class Call, class Callback, class... Values>
LONG registerFor(Call call, Callback* client, LONG clientId, DWORD handle, Values... values) {
  Handler& handler = Handler::getInstance();
  handler.registerCallback(clientId, handle, client);
  return carry(call, Clients::getInstance().get(clientId), clientId, handle, values...,
               EventTarget{ServerGuids::getInstance().eventSink, &handler});
}

LONG perform(api::KivRegisterForAlertsPrinter call, LONG clientId, DWORD handle, LONG mask,
             AlertCallback* client) {
  return registerFor<AlertHandler>(call, client, clientId, handle, mask);
}
LONG perform(api::KivRegisterForNotificationsPrinter call, LONG clientId, DWORD handle, LONG category,
             NotificationCallback* client) {
  return registerFor<NotificationHandler>(call, client, clientId, handle, category);
}
LONG perform(api::KivRegisterForNotificationsHid call, LONG clientId, DWORD handle,
             NotificationCallback* client) {
  return registerFor<NotificationHandler>(call, client, clientId, handle);
}
LONG perform(api::KivRegisterForAsyncDataScanner call, LONG clientId, DWORD handle, LONG mask,
             AsyncDataCallback* client) {
  return registerFor<AsyncDataHandler>(call, client, clientId, handle, mask);
}
LONG perform(api::KivRegisterForReportsHid call, LONG clientId, DWORD handle, ReportCallback* client) {
  return registerFor<ReportHandler>(call, client, clientId, handle);
}

template <class Handler, class Call>
LONG unregisterFrom(Call call, LONG clientId, DWORD handle) {
  Handler& handler = Handler::getInstance();
  const DWORD registration = handler.getRegistration(clientId, handle);
  LONG code = carry(call, Clients::getInstance().get(clientId), clientId, handle);
  if (code == ERROR_SUCCESS) handler.endRegistration(clientId, handle, registration);
  return code;
}

LONG perform(api::KivUnregisterForAlertsPrinter call, LONG clientId, DWORD handle) {
  return unregisterFrom<AlertHandler>(call, clientId, handle);
}
LONG perform(api::KivUnregisterForNotificationsPrinter call, LONG clientId, DWORD handle) {
  return unregisterFrom<NotificationHandler>(call, clientId, handle);
}
LONG perform(api::KivUnregisterForNotificationsHid call, LONG clientId, DWORD handle) {
  return unregisterFrom<NotificationHandler>(call, clientId, handle);
}
LONG perform(api::KivUnregisterForAsyncDataScanner call, LONG clientId, DWORD handle) {
  return unregisterFrom<AsyncDataHandler>(call, clientId, handle);
}
/// A panel's last reports are not worth waiting for.
LONG perform(api::KivUnregisterForReportsHid call, LONG clientId, DWORD handle) {
  ReportHandler::getInstance().unregisterCallback(clientId, handle);
  return carry(call, Clients::getInstance().get(clientId), clientId, handle);
}

// ---- the exports; the frame of a few has something more, or nothing at all ----

template <class Call>
struct Export {
  template <class... Values>
  static LONG run(Values... values) {
    return runCall<Call>([=] { return perform(Call{}, values...); }, values...);
  }
};

template <>
struct Export<api::KivInitialize> {
  static LONG run() { return ClientLifetime::start(); }
};
template <>
struct Export<api::KivUninitialize> {
  static LONG run() { return ClientLifetime::end(); }
};

/// A new id, from this computer or another one. The connection may lead to a host that has died since: then
/// one more attempt is made with a new one.
template <>
struct Export<api::KivGetClientId> {
  static LONG run(LONG* clientId, const char* computer) {
    if (!clientId) {
      log(category::kComClient, kLogDetail, "KivClientId() invalid parameter=clientId");
      return ERROR_INVALID_PARAMETER;
    }
    *clientId = 0;
    std::string name(computer ? computer : "");
    if (name.size() > kLongestName) return ERROR_INVALID_PARAMETER;
    LONG code = runOnWorker(api::KivGetClientId::kName, [&] { return ask(clientId, name); });
    if (code != ERROR_SUCCESS) {
      log(category::kComClient, kLogDetail, [&] { return StringBuilder("KivClientId() error=") << code; });
      return code;
    }
    log(category::kComClient, kLogDetail, [&] {
      return StringBuilder("KivGetClientId() clientId=") << *clientId << " assigned to " << getProgramPath();
    });
    return guard([&] { Clients::getInstance().set(*clientId, name); });
  }

private:
  static constexpr size_t kLongestName = 260;
  static constexpr int kAttempts = 2;
  static constexpr DWORD kPause = 1000;

  static LONG ask(LONG* clientId, const std::string& computer) {
    if (!computer.empty()) wakeOwnHost();
    HRESULT result = S_OK;
    for (int attempt = 0; attempt < kAttempts; ++attempt) {
      LONG code = ERROR_SUCCESS;
      result = callServer(computer,
                          [&](IKiv& host) { return host.getClientId(&code, clientId, computer.c_str()); });
      if (SUCCEEDED(result)) return code;
      log(category::kComClient, kLogDetail, [&] {
        return StringBuilder("KivGetClientIdRunnable() releasing COM server error=")
               << StringBuilder(static_cast<DWORD>(result), 16).str();
      });
      // A host that has no room for this call still has all that others have begun there.
      if (toCode(result) != RPC_S_SERVER_TOO_BUSY) COMServers::getInstance().remove(computer);
      Sleep(kPause);
    }
    logComError(api::KivGetClientId::kName, result);
    return toCode(result);
  }

  /// A connection that is there stays as it is. One that has to be made goes again: it is only for this.
  static void wakeOwnHost() {
    ComInitialize apartment;
    LONG code, clientId;
    if (ComPointer<IKiv> host = COMServers::getInstance().find("")) {
      host->getClientId(&code, &clientId, "");
    } else {
      COMServer own("");
      own.getServer()->getClientId(&code, &clientId, "");
    }
  }
};

/// Has no method of its own: the text comes as it is stored, and is converted here.
template <>
struct Export<api::KivGetWideStringPrinter> {
  static LONG run(LONG clientId, DWORD handle, const char* key, char16_t* buffer, LONG size, LONG* length) {
    return runCall<api::KivGetWideStringPrinter>(
        [=] {
          std::string text(kFirstSize, '\0');
          LONG code = ask(clientId, handle, key, text, length);
          if (code == ERROR_INSUFFICIENT_BUFFER && *length > kFirstSize) {
            text.resize(static_cast<size_t>(*length));
            code = ask(clientId, handle, key, text, length);
          }
          if (code != ERROR_SUCCESS) return code;
          std::u16string wide = toWideString(std::string(text.c_str()));
          *length = static_cast<LONG>((wide.size() + 1) * sizeof(char16_t));
          if (*length > size) return static_cast<LONG>(ERROR_INSUFFICIENT_BUFFER);
          memcpy(buffer, wide.c_str(), static_cast<size_t>(*length));
          return code;
        },
        clientId, handle, key, buffer, size, length);
  }

private:
  static constexpr LONG kFirstSize = 1024;

  static LONG ask(LONG clientId, DWORD handle, const char* key, std::string& text, LONG* length) {
    return perform(api::KivGetStringPrinter{}, clientId, handle, key, text.data(),
                   static_cast<LONG>(text.size()), length);
  }
};

/// Shows what goes to the device and what comes back, under a switch of its own.
template <class Call, class Show>
LONG exchange(Show show, LONG clientId, DWORD handle, const BYTE* request, LONG requestSize, BYTE* reply,
              LONG replySize, LONG* length) {
  constexpr bool kIsScanner = std::is_same_v<Call, api::KivExchangeDataScanner>;
  auto note = [&](auto text) {
    log(category::kComClientBidi, kLogDetail,
        [&] { return StringBuilder(Call::kName) << "(" << handle << ")" << text(); });
  };
  bool isWhole =
      Call::refuse(api::kClient, clientId, handle, request, requestSize, reply, replySize, length) == 0;
  if (isWhole) note([&] { return " sent=" + show(request, requestSize); });
  if (isWhole && kIsScanner) *length = 0;
  LONG code = runCall<Call>(
      [=] { return perform(Call{}, clientId, handle, request, requestSize, reply, replySize, length); },
      clientId, handle, request, requestSize, reply, replySize, length);
  if (code == ERROR_SUCCESS && *length > 0)
    note([&] { return " resp=" + show(reply, std::min(*length, replySize)); });
  else if (isWhole && kIsScanner)
    note([&] { return " errorCode=" + std::to_string(code) + ", bytesReturned=" + std::to_string(*length); });
  return code;
}

template <>
struct Export<api::KivExchangeNpaPrinter> {
  template <class... Values>
  static LONG run(Values... values) {
    return exchange<api::KivExchangeNpaPrinter>(
        [](const BYTE* bytes, LONG size) { return toHexString(bytes, size); }, values...);
  }
};

template <>
struct Export<api::KivExchangeDataScanner> {
  template <class... Values>
  static LONG run(Values... values) {
    return exchange<api::KivExchangeDataScanner>(showCommand, values...);
  }

private:
  /// " ESC SG...... hex=1b5347..."
  static std::string showCommand(const BYTE* bytes, LONG size) {
    std::string letters(bytes + std::min(size, 1), bytes + size);
    for (char& letter : letters)
      if (strchr("\b\n\f\r", letter)) letter = '.';  // NUL is one of them
    return " ESC " + letters + " hex=" + toHexString(bytes, size);
  }
};

// ---- the installation is the host program's ----

#define KIV_SETUP(name, option)                          \
  template <>                                            \
  struct Export<api::name> {                             \
    static LONG run() { return runHostProgram(option); } \
  };
KIV_SETUP(KivInstall, "-install")
KIV_SETUP(KivUninstall, "-uninstall")
KIV_SETUP(KivResume, "-resume")
KIV_SETUP(KivSuspend, "-suspend")
#undef KIV_SETUP

template <>
struct Export<api::KivAddMonitor> {
  /// There is no monitor without a product.
  static LONG run() {
    LONG code = guard([] { Localize::createInstance(ClientLifetime::getModule()); });
    if (code != ERROR_SUCCESS) return code;
    return Localize::getInstance().hasDefaultModelName() ? runHostProgram("-addmonitor") : ERROR_SUCCESS;
  }
};

template <>
struct Export<api::KivAddTransport> {
  static LONG run(const char* plugin) {
    std::string name(plugin ? plugin : "");
    return isPlainName(name) ? runHostProgram("-addtransport " + name) : ERROR_INVALID_PARAMETER;
  }

private:
  /// The host looks for its options anywhere in its command line: a name must not hold one, or "x-uninstall.dll"
  /// would uninstall the system.
  static bool isPlainName(std::string name) {
    if (name.find_first_of("\\/:") != name.npos) return false;
    name = toLower(name);
    for (const char* option : {"-embedding", "-service", "-install", "-uninstall", "-resume", "-suspend"})
      if (name.find(option) != name.npos) return false;
    return true;
  }
};

}  // namespace

#define KIV_EXPORT(function, method, ...)                                       \
  extern "C" __declspec(dllexport) LONG function(KIV_PARAMETERS(__VA_ARGS__)) { \
    return Export<api::function>::run(KIV_NAMES(__VA_ARGS__));                  \
  }
KIV_CLIENT_CALLS(KIV_EXPORT)

}  // namespace kiv
