#pragma once
#include <map>
#include <memory>

#include "api/Calls.h"
#include "framework/base/CriticalSection.h"
#include "framework/base/Exception.h"
#include "framework/base/SingleInstance.h"
#include "framework/libraries/BasicDll.h"
#include "framework/threads/Thread.h"

namespace kiv {

/// Starts the system library when it has been loaded, and ends it before it is freed.
class ServerDllHandler {
public:
  /// Raises a Win32Exception when the library does not start.
  void init(BoundDll& library);
  void uninit(BoundDll& library);
};

/// The host's only road into the system library. The library is loaded by the first call that needs it, and
/// freed again when a check every 15 seconds finds that no call is running and no device open: a host that has
/// served somebody once keeps neither threads nor connections.
///
///   KivSystem::getInstance().call<api::KivEndJobPrinter>(clientId, handle)
///
/// Any number of calls may run at once. They answer the library's own code, or that of the failure to reach
/// it; nothing is raised.
class KivSystem : public SingleInstance<KivSystem> {
public:
  /// Does not free the library: its threads may still run, and the process is about to end.
  ~KivSystem();

  template <class Call, class... Values>
  LONG call(Values... values) {
    return guardCall(Call::kName, [&](Library& library) { return enter<Call>(library, values...); });
  }

  // An open device keeps the library until it is closed here. A close without an open answers 6.

  template <class Call>
  LONG open(LONG clientId, DWORD handle) {
    return guardCall(Call::kName, [&](Library& library) {
      LONG code = enter<Call>(library, clientId, handle);
      if (code == ERROR_SUCCESS) noteOpened(handle);
      return code;
    });
  }
  template <class Call>
  LONG close(LONG clientId, DWORD handle) {
    return guardCall(Call::kName, [&](Library& library) -> LONG {
      if (!isOpen(handle)) return ERROR_INVALID_HANDLE;
      LONG code = enter<Call>(library, clientId, handle);
      if (code == ERROR_SUCCESS) noteClosed(handle);
      return code;
    });
  }

  /// Steps of the installation: a failure to reach the library goes to the fallback log, and counts as 0.
  template <class Call, class... Values>
  LONG setUp(Values... values) {
    try {
      return enter<Call>(Hold(*this).library(), values...);
    } catch (const Exception& failure) {
      return failSetUp(Call::kName, failure);
    }
  }

private:
  friend SingleInstance;

  using Library = BasicDll<ServerDllHandler>;

  /// Keeps the library loaded for a call.
  class Hold {
  public:
    explicit Hold(KivSystem& system) : system_(system), library_(system.acquire()) {}
    ~Hold() { system_.release(); }
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
    Library& library() const { return library_; }

  private:
    KivSystem& system_;
    Library& library_;
  };

  KivSystem();

  /// Looked up at every call: the library may have come back to another place.
  template <class Call, class... Values>
  static LONG enter(Library& library, Values... values) {
    return library.getFunction<typename Call::Function>(Call::kName)(values...);
  }

  template <class Work>
  LONG guardCall(const char* name, Work work) {
    try {
      return work(Hold(*this).library());
    } catch (...) {
      return fail(name, caughtCode());
    }
  }
  static LONG fail(const char* name, int code);
  static LONG failSetUp(const char* name, const Exception& failure);

  Library& acquire();
  void release();
  bool isOpen(DWORD handle);
  void noteOpened(DWORD handle);
  void noteClosed(DWORD handle);
  DWORD monitor(ThreadRun& run);

  std::string dllName_;
  // Guards what follows, and is held while the library starts and ends: no call begins meanwhile.
  CriticalSection lock_;
  int holds_ = 0;  // one for each running call and each open device
  std::unique_ptr<Library> dll_;
  std::map<DWORD, int> openDevices_;  // by handle, whoever opened them
  std::unique_ptr<Thread> thread_;
  static inline Library* left_ = nullptr;  // what the end of the host leaves loaded
};

}  // namespace kiv
