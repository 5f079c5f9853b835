#include "host/KivSystem.h"

#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "host/CriticalLog.h"

namespace kiv {
namespace {

constexpr DWORD kIdleCheck = 15000;
constexpr DWORD kMonitorLimit = 5000;

/// KivOpenPrinter is openPrinter here.
std::string getMethodName(const char* exportName) {
  std::string name(exportName + 3);
  name[0] = static_cast<char>(name[0] - 'A' + 'a');
  return name;
}

}  // namespace

void ServerDllHandler::init(BoundDll& library) {
  int code = library.getFunction<LONG()>(api::KivInitialize::kName)();
  if (code == ERROR_SUCCESS) return;
  if (DWORD last = GetLastError()) code = static_cast<int>(last);
  throw Win32Exception("Unable to initialize Server DLL", code, "ServerDllHandler", 34);
}

void ServerDllHandler::uninit(BoundDll& library) {
  library.getFunction<LONG()>(api::KivUninitialize::kName)();
}

KivSystem::KivSystem() {
  try {
    dllName_ = Localize::getInstance().getLocalId() + "dude.dll";
    thread_ = std::make_unique<Thread>([this](ThreadRun& run) { return monitor(run); });
    thread_->start();
  } catch (const Exception& failure) {
    dllName_.clear();
    log(category::kCOMServer, kLogError,
        [&] { return StringBuilder("KivSystem::initialize() exception=") << failure.getCode(); });
  }
}

KivSystem::~KivSystem() {
  if (thread_) thread_->stop(kMonitorLimit);
  if (dll_) left_ = dll_.release();
}

DWORD KivSystem::monitor(ThreadRun& run) {
  while (run.sleep(kIdleCheck)) {
    CriticalSectionLock lock(lock_);
    if (holds_ > 0 || !dll_) continue;
    log(category::kCOMServer, kLogDetail, "KivSystem::monitor() unloading system module");
    dll_.reset();
  }
  return 0;
}

KivSystem::Library& KivSystem::acquire() {
  CriticalSectionLock lock(lock_);
  if (!dll_) dll_ = std::make_unique<Library>(dllName_);
  ++holds_;
  return *dll_;
}

void KivSystem::release() {
  CriticalSectionLock lock(lock_);
  --holds_;
}

bool KivSystem::isOpen(DWORD handle) {
  CriticalSectionLock lock(lock_);
  return openDevices_.contains(handle);
}

void KivSystem::noteOpened(DWORD handle) {
  CriticalSectionLock lock(lock_);
  ++holds_;
  ++openDevices_[handle];
}

void KivSystem::noteClosed(DWORD handle) {
  CriticalSectionLock lock(lock_);
  auto device = openDevices_.find(handle);
  if (device == openDevices_.end()) return;  // another thread's close was faster
  --holds_;
  if (--device->second == 0) openDevices_.erase(device);
}

LONG KivSystem::fail(const char* name, int code) {
  log(category::kCOMServer, kLogError, [&] {
    std::string method = getMethodName(name);
    StringBuilder text("KivSystem::" + method);
    text << (method == "cancelJobScanner" ? ": " : method == "setClientInfo" ? "(): " : "() ");
    return text << "exception=" << static_cast<DWORD>(code);
  });
  return code;
}

LONG KivSystem::failSetUp(const char* name, const Exception& failure) {
  criticalLog("KivSystem::" + getMethodName(name) + "() exception=" + failure.getMessage());
  return ERROR_SUCCESS;
}

}  // namespace kiv
