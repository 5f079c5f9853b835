#include "client/loader/KivClient.h"

#include <utility>

#include "client/loader/RemoteHost.h"
#include "framework/devices/FullPrinter.h"
#include "framework/settings/Brand.h"
#include "framework/threads/Patience.h"

namespace kiv {
namespace {

/// Keeps the letters as they are: "VR__vevo.dll" and "vr__vevo.dll" are one file.
std::string makeDllName(HMODULE module) {
  std::string path = getModulePath(module);
  return path.substr(path.rfind('\\') + 1, 4) + "vevo.dll";
}

}  // namespace

KivClient::KivClient(HMODULE module, const std::string& host, bool keepLoaded)
    : KivClient(makeDllName(module), host, keepLoaded) {}

KivClient::KivClient(const std::string& dllName, const std::string& host, bool keepLoaded)
    : host_(host), dllName_(dllName), keepLoaded_(keepLoaded) {}

KivClient::~KivClient() {
  HMODULE module;
  {
    CriticalSectionLock lock(dllLock_);
    isEnding_ = true;
    module = std::exchange(module_, nullptr);
  }
  // Without the lock: the library waits for callbacks, and these may call this object.
  if (module) unloadDll(module);
}

int KivClient::loadDll() {
  CriticalSectionLock lock(dllLock_);
  if (isEnding_) return ERROR_MOD_NOT_FOUND;
  if (!module_) {
    HMODULE module = LoadLibraryA(dllName_.c_str());
    if (!module) return static_cast<int>(GetLastError());
    auto start =
        reinterpret_cast<api::KivInitialize::Function*>(GetProcAddress(module, api::KivInitialize::kName));
    int code = start ? start() : ERROR_SUCCESS;
    if (!start || code != ERROR_SUCCESS) {
      if (DWORD last = GetLastError()) code = static_cast<int>(last);
      FreeLibrary(module);
      return code;
    }
    module_ = module;
  }
  ++loadCount_;
  return ERROR_SUCCESS;
}

void KivClient::releaseDll() {
  CriticalSectionLock lock(dllLock_);
  if (loadCount_ > 0) --loadCount_;
  if (loadCount_ == 0 && module_ && !keepLoaded_) unloadDll(std::exchange(module_, nullptr));
}

void KivClient::unloadDll(HMODULE module) {
  if (auto end = reinterpret_cast<api::KivUninitialize::Function*>(
          GetProcAddress(module, api::KivUninitialize::kName)))
    end();
  FreeLibrary(module);
}

FARPROC KivClient::findFunction(const char* name) {
  CriticalSectionLock lock(dllLock_);
  return module_ ? GetProcAddress(module_, name) : nullptr;
}

int KivClient::getClientId(LONG& id) {
  CriticalSectionLock lock(clientIdLock_);
  if (int code = checkHost()) return code;
  if (clientIdCount_ == 0) {
    auto function = find<api::KivGetClientId>();
    if (!function) return ERROR_PROC_NOT_FOUND;
    LONG given = 0;
    int code = function(&given, host_.c_str());
    clientId_ = code == ERROR_SUCCESS ? given : 0;
    if (code != ERROR_SUCCESS) return code;
  }
  ++clientIdCount_;
  id = clientId_;
  return ERROR_SUCCESS;
}

void KivClient::releaseClientId() {
  CriticalSectionLock lock(clientIdLock_);
  if (clientIdCount_ > 0) --clientIdCount_;
  if (clientIdCount_ == 0) clientId_ = 0;
}

void KivClient::addHandle(DWORD handle, LONG clientId) {
  CriticalSectionLock lock(handleLock_);
  ++handles_.try_emplace(handle, OpenHandle{clientId, 0}).first->second.openCount;
}

bool KivClient::findHandle(DWORD handle, LONG& clientId) {
  CriticalSectionLock lock(handleLock_);
  auto open = handles_.find(handle);
  if (open == handles_.end()) return false;
  clientId = open->second.clientId;
  return true;
}

void KivClient::removeHandle(DWORD handle) {
  CriticalSectionLock lock(handleLock_);
  auto open = handles_.find(handle);
  if (open != handles_.end() && --open->second.openCount == 0) handles_.erase(open);
}

int KivClient::closeAll(int (KivClient::*close)(DWORD)) {
  LibraryUse library(*this);
  if (library.getCode() != ERROR_SUCCESS) return ERROR_MOD_NOT_FOUND;
  IdUse id(*this);
  if (id.getCode() != ERROR_SUCCESS) return id.getCode();
  std::vector<DWORD> opens;
  {
    CriticalSectionLock lock(handleLock_);
    for (const auto& [handle, open] : handles_) opens.insert(opens.end(), open.openCount, handle);
  }
  int code = ERROR_SUCCESS;
  for (DWORD handle : opens) code = (this->*close)(handle);
  return code;
}

int KivClient::writePrinter(DWORD handle, const BYTE* data, LONG size, LONG* written) {
  const Patience pause(kFullPause);
  int code = callHandle<api::KivWritePrinter>(handle, data, size, written);
  if (isFull(code)) Sleep(pause.getLeft());
  return code;
}

int KivClient::setClientInfo(DWORD, const char* key, const char* value) {
  return callGlobal<api::KivSetClientInfo>(key, value);
}

int KivClient::exchangeDataScanner(DWORD handle, const BYTE* request, LONG requestSize, BYTE* reply,
                                   LONG replySize, LONG* length) {
  return callHandle<api::KivExchangeDataScanner>(handle, request, requestSize, reply, replySize, length);
}

int KivClient::exchangeDataScanner(DWORD handle, const BYTE* request, LONG requestSize) {
  LONG length = 0;
  return exchangeDataScanner(handle, request, requestSize, nullptr, 0, &length);
}

int KivClient::install() {
  HMODULE module = LoadLibraryA(dllName_.c_str());
  if (!module) return static_cast<int>(GetLastError());
  auto function =
      reinterpret_cast<api::KivInstall::Function*>(GetProcAddress(module, api::KivInstall::kName));
  int code = function ? function() : static_cast<int>(ERROR_PROC_NOT_FOUND);
  FreeLibrary(module);
  return code;
}

int KivClient::initialize() {
  if (int code = loadDll()) return code;
  LONG id;
  return getClientId(id);
}

int KivClient::uninitialize() {
  releaseClientId();
  releaseDll();
  return ERROR_SUCCESS;
}

LONG KivClient::getOwnId() {
  CriticalSectionLock lock(clientIdLock_);
  return clientId_;
}

int KivClient::checkHost() {
  return checkRemoteHost(host_);
}

}  // namespace kiv
