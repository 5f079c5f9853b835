#pragma once
#include <map>
#include <string>
#include <vector>

#include "api/Calls.h"
#include "framework/base/CriticalSection.h"

namespace kiv {

/// The one way in which programs reach the system: a library with the public calls, bound by name and only for as
/// long as somebody needs it. Each call is looked up when it is made, so a library that lacks one fails that one
/// alone. It brings the client's id along and remembers which devices were opened through it.
///
///   KivClient client(module, "", false);           the client library that lies beside the module
///   if (client.openPrinter(handle) == 0) ...
///   client.closePrinter(handle);                   the last close lets the library go
///
/// Operations have the names of the calls and take their arguments, but for the id. They answer the call's code,
/// or one of their own, and raise nothing:
///
///   126  the library cannot be loaded or started            127  it does not have the call
///     1  the device was not opened through this object
///
/// Any thread may call. A lock is held while the library starts, gives the id and ends, but for no other call.
class KivClient {
public:
  /// Binds "<prefix>vevo.dll" by the first letters of the module's own name; null is the program. An empty host is
  /// this computer.
  KivClient(HMODULE module, const std::string& host, bool keepLoaded);
  /// Binds any library that has the calls, by its name.
  KivClient(const std::string& dllName, const std::string& host, bool keepLoaded);
  /// Lets the library go, but closes nothing.
  ~KivClient();
  KivClient(const KivClient&) = delete;
  KivClient& operator=(const KivClient&) = delete;

  // ---- calls: in a family each needs the same of the library and of the device ----

#define KIV_OPERATION(name, call, family) \
  template <class... Values>              \
  int name(Values... values) {            \
    return family<api::call>(values...);  \
  }
#define KIV_OPERATIONS(OPERATION)                                                                \
  OPERATION(getHostInfo, KivGetHostInfo, callGlobal)                                             \
  OPERATION(setHostInfo, KivSetHostInfo, callGlobal)                                             \
  OPERATION(discovery, KivDiscovery, callGlobal)                                                 \
  OPERATION(getDiscoveryDefaults, KivGetDiscoveryDefaults, callGlobal)                           \
  OPERATION(setDiscoveryDefaults, KivSetDiscoveryDefaults, callGlobal)                           \
  OPERATION(validatePortName, KivValidatePortName, callGlobal)                                   \
  OPERATION(enumPrinters, KivEnumPrinters, callGlobal)                                           \
  OPERATION(enumSpecificPrinter, KivEnumSpecificPrinter, callGlobal)                             \
  OPERATION(enumScanners, KivEnumScanners, callGlobal)                                           \
  OPERATION(enumSpecificScanner, KivEnumSpecificScanner, callGlobal)                             \
  OPERATION(enumWindowsScanners, KivEnumWindowsScanners, callGlobal)                             \
  OPERATION(enumHids, KivEnumHids, callGlobal)                                                   \
  OPERATION(enumSpecificHid, KivEnumSpecificHid, callGlobal)                                     \
  OPERATION(enumWindowsHids, KivEnumWindowsHids, callGlobal)                                     \
  OPERATION(getByteArrayPrinter, KivGetByteArrayPrinter, callGlobal)                             \
  OPERATION(getCachePrinter, KivGetCachePrinter, callGlobal)                                     \
  OPERATION(getCurrentStatePrinter, KivGetCurrentStatePrinter, callGlobal)                       \
  OPERATION(getLongPrinter, KivGetLongPrinter, callGlobal)                                       \
  OPERATION(getStringPrinter, KivGetStringPrinter, callGlobal)                                   \
  OPERATION(setByteArrayPrinter, KivSetByteArrayPrinter, callGlobal)                             \
  OPERATION(setLongPrinter, KivSetLongPrinter, callGlobal)                                       \
  OPERATION(setStringPrinter, KivSetStringPrinter, callGlobal)                                   \
  OPERATION(deletePrinter, KivDeletePrinter, callGlobal)                                         \
  OPERATION(getCurrentStateScanner, KivGetCurrentStateScanner, callGlobal)                       \
  OPERATION(getLongScanner, KivGetLongScanner, callGlobal)                                       \
  OPERATION(getStringScanner, KivGetStringScanner, callGlobal)                                   \
  OPERATION(getCurrentStateHid, KivGetCurrentStateHid, callGlobal)                               \
  OPERATION(getLongHid, KivGetLongHid, callGlobal)                                               \
  OPERATION(getStringHid, KivGetStringHid, callGlobal)                                           \
  OPERATION(deleteHid, KivDeleteHid, callGlobal)                                                 \
  OPERATION(openPrinter, KivOpenPrinter, callOpen)                                               \
  OPERATION(openScanner, KivOpenScanner, callOpen)                                               \
  OPERATION(openHid, KivOpenHid, callOpen)                                                       \
  OPERATION(closePrinter, KivClosePrinter, callClose)                                            \
  OPERATION(closeScanner, KivCloseScanner, callClose)                                            \
  OPERATION(closeHid, KivCloseHid, callClose)                                                    \
  OPERATION(cancelJobPrinter, KivCancelJobPrinter, callHandle)                                   \
  OPERATION(exchangeNpaPrinter, KivExchangeNpaPrinter, callHandle)                               \
  OPERATION(cancelJobScanner, KivCancelJobScanner, callHandle)                                   \
  OPERATION(unregisterForAlertsPrinter, KivUnregisterForAlertsPrinter, callHandle)               \
  OPERATION(unregisterForNotificationsPrinter, KivUnregisterForNotificationsPrinter, callHandle) \
  OPERATION(unregisterForAsyncDataScanner, KivUnregisterForAsyncDataScanner, callHandle)         \
  OPERATION(unregisterForReportsHid, KivUnregisterForReportsHid, callHandle)                     \
  OPERATION(unregisterForNotificationsHid, KivUnregisterForNotificationsHid, callHandle)         \
  OPERATION(registerForAlertsPrinter, KivRegisterForAlertsPrinter, callRegister)                 \
  OPERATION(registerForNotificationsPrinter, KivRegisterForNotificationsPrinter, callRegister)   \
  OPERATION(registerForAsyncDataScanner, KivRegisterForAsyncDataScanner, callRegister)           \
  OPERATION(registerForReportsHid, KivRegisterForReportsHid, callRegister)                       \
  OPERATION(registerForNotificationsHid, KivRegisterForNotificationsHid, callRegister)           \
  OPERATION(startJobPrinter, KivStartJobPrinter, callPrinterJob)                                 \
  OPERATION(endJobPrinter, KivEndJobPrinter, callPrinterJob)                                     \
  OPERATION(startJobScanner, KivStartJobScanner, callScannerJob)                                 \
  OPERATION(endJobScanner, KivEndJobScanner, callScannerJob)                                     \
  OPERATION(uninstall, KivUninstall, callSetup)                                                  \
  OPERATION(resume, KivResume, callSetup)                                                        \
  OPERATION(suspend, KivSuspend, callSetup)                                                      \
  OPERATION(addTransport, KivAddTransport, callSetup)                                            \
  OPERATION(addMonitor, KivAddMonitor, callSetup)
  KIV_OPERATIONS(KIV_OPERATION)
#undef KIV_OPERATIONS
#undef KIV_OPERATION

  /// Pauses for 2 seconds when the print buffer is full (122).
  int writePrinter(DWORD handle, const BYTE* data, LONG size, LONG* written);
  /// The first argument means nothing.
  int setClientInfo(DWORD, const char* key, const char* value);
  int exchangeDataScanner(DWORD handle, const BYTE* request, LONG requestSize, BYTE* reply, LONG replySize,
                          LONG* length);
  /// Asks for no reply.
  int exchangeDataScanner(DWORD handle, const BYTE* request, LONG requestSize);
  /// Works beside the library that is bound, and does not start it.
  int install();

  // Close whatever was opened through this object, as devices of that kind. Answer the last close's code.
  int closeAllPrinters() {
    return closeAll(&KivClient::closePrinter<DWORD>);
  }
  int closeAllHids() {
    return closeAll(&KivClient::closeHid<DWORD>);
  }

  // A program that keeps the library and its id for its whole run begins and ends with these. `initialize` answers
  // the library's own failure; what it got is given back by `uninitialize` in any case.
  int initialize();
  int uninitialize();
  /// Whether the host can be reached: 0, or the network's code.
  int checkHost();
  /// Under which the library knows this object; 0 while nothing is open.
  LONG getOwnId();

private:
  struct OpenHandle {
    LONG clientId;  // under which it was first opened, for all its calls
    int openCount;
  };

  /// A reference to the library for as long as a call lasts.
  class LibraryUse {
  public:
    explicit LibraryUse(KivClient& client) : client_(client), code_(client.loadDll()) {}
    ~LibraryUse() {
      if (code_ == ERROR_SUCCESS && !kept_) client_.releaseDll();
    }
    LibraryUse(const LibraryUse&) = delete;
    LibraryUse& operator=(const LibraryUse&) = delete;
    int getCode() const { return code_; }
    void keep() { kept_ = true; }

  private:
    KivClient& client_;
    const int code_;
    bool kept_ = false;
  };

  /// The same for the client's id, which needs the library.
  class IdUse {
  public:
    explicit IdUse(KivClient& client) : client_(client), code_(client.getClientId(id_)) {}
    ~IdUse() {
      if (code_ == ERROR_SUCCESS && !kept_) client_.releaseClientId();
    }
    IdUse(const IdUse&) = delete;
    IdUse& operator=(const IdUse&) = delete;
    int getCode() const { return code_; }
    LONG get() const { return id_; }
    void keep() { kept_ = true; }

  private:
    KivClient& client_;
    LONG id_ = 0;
    const int code_;
    bool kept_ = false;
  };

  template <class Call>
  auto find() {
    return reinterpret_cast<typename Call::Function*>(findFunction(Call::kName));
  }

  template <class Call, class... Values>
  int callGlobal(Values... values);
  template <class Call>
  int callOpen(DWORD handle);
  template <class Call>
  int callClose(DWORD handle);
  template <class Call, class... Values>
  int callHandle(DWORD handle, Values... values);
  template <class Call, class... Values>
  int callRegister(DWORD handle, Values... values);
  template <class Call, class... Values>
  int callPrinterJob(DWORD handle, Values... values);
  template <class Call, class... Values>
  int callScannerJob(DWORD handle, Values... values);
  template <class Call, class... Values>
  int callSetup(Values... values);
  int closeAll(int (KivClient::*close)(DWORD));

  int loadDll();
  void releaseDll();
  static void unloadDll(HMODULE module);
  FARPROC findFunction(const char* name);
  int getClientId(LONG& id);
  void releaseClientId();
  void addHandle(DWORD handle, LONG clientId);
  bool findHandle(DWORD handle, LONG& clientId);
  void removeHandle(DWORD handle);

  const std::string host_, dllName_;

  CriticalSection dllLock_;  // guards the library, also while it starts
  HMODULE module_ GUARDED_BY(dllLock_) = nullptr;
  int loadCount_ GUARDED_BY(dllLock_) = 0;
  bool keepLoaded_ GUARDED_BY(dllLock_);
  bool isEnding_ GUARDED_BY(dllLock_) = false;

  CriticalSection clientIdLock_;  // guards the id, also while it is asked for
  LONG clientId_ GUARDED_BY(clientIdLock_) = 0;
  int clientIdCount_ GUARDED_BY(clientIdLock_) = 0;

  CriticalSection handleLock_;
  std::map<DWORD, OpenHandle> handles_ GUARDED_BY(handleLock_);
};

// ---- the families ----

template <class Call, class... Values>
int KivClient::callGlobal(Values... values) {
  LibraryUse library(*this);
  if (library.getCode() != ERROR_SUCCESS) return ERROR_MOD_NOT_FOUND;
  IdUse id(*this);
  if (id.getCode() != ERROR_SUCCESS) return id.getCode();
  auto function = find<Call>();
  return function ? function(id.get(), values...) : static_cast<int>(ERROR_PROC_NOT_FOUND);
}

template <class Call>
int KivClient::callOpen(DWORD handle) {
  LibraryUse library(*this);
  if (library.getCode() != ERROR_SUCCESS) return ERROR_MOD_NOT_FOUND;
  IdUse id(*this);
  if (id.getCode() != ERROR_SUCCESS) return id.getCode();
  auto function = find<Call>();
  int code = function ? function(id.get(), handle) : static_cast<int>(ERROR_PROC_NOT_FOUND);
  if (code != ERROR_SUCCESS) return code;
  addHandle(handle, id.get());
  id.keep();
  library.keep();
  return code;
}

/// Gives back what the matching open took, whatever the library says.
template <class Call>
int KivClient::callClose(DWORD handle) {
  LONG clientId;
  if (!findHandle(handle, clientId)) return ERROR_INVALID_FUNCTION;
  int code = ERROR_PROC_NOT_FOUND;
  if (auto function = find<Call>()) {
    code = function(clientId, handle);
    removeHandle(handle);
  }
  releaseClientId();
  releaseDll();
  return code;
}

template <class Call, class... Values>
int KivClient::callHandle(DWORD handle, Values... values) {
  LONG clientId;
  if (!findHandle(handle, clientId)) return ERROR_INVALID_FUNCTION;
  // Another thread may close the device, and with it the library, while this call runs.
  LibraryUse library(*this);
  if (library.getCode() != ERROR_SUCCESS) return ERROR_MOD_NOT_FOUND;
  auto function = find<Call>();
  return function ? function(clientId, handle, values...) : static_cast<int>(ERROR_PROC_NOT_FOUND);
}

/// From the first event on the library stays as long as this object: its end waits for the threads that deliver
/// events, and one of these may be about to make the last close.
template <class Call, class... Values>
int KivClient::callRegister(DWORD handle, Values... values) {
  int code = callHandle<Call>(handle, values...);
  if (code == ERROR_SUCCESS) {
    CriticalSectionLock lock(dllLock_);
    keepLoaded_ = true;
  }
  return code;
}

template <class Call, class... Values>
int KivClient::callPrinterJob(DWORD handle, Values... values) {
  int code = callHandle<Call>(handle, values...);
  if (code == ERROR_PROC_NOT_FOUND) closePrinter(handle);
  return code;
}

template <class Call, class... Values>
int KivClient::callScannerJob(DWORD handle, Values... values) {
  int code = callHandle<Call>(handle, values...);
  if (code == ERROR_PROC_NOT_FOUND) closeScanner(handle);
  return code;
}

template <class Call, class... Values>
int KivClient::callSetup(Values... values) {
  LibraryUse library(*this);
  if (library.getCode() != ERROR_SUCCESS) return ERROR_MOD_NOT_FOUND;
  auto function = find<Call>();
  return function ? function(values...) : static_cast<int>(ERROR_PROC_NOT_FOUND);
}

}  // namespace kiv
