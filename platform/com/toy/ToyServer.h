/*
 * Implements the toy and its class factory, and keeps count of the reasons for the server process
 * to go on. Each living Toy and each LockServer(TRUE) adds a reason through CoAddRefServerProcess;
 * removeToyReason takes one away and sets `toyServerEnd` after the last. Calls may come on several
 * threads, so the kept listener is guarded by a mutex, which is not held while a listener is
 * called or released.
 */
#pragma once
// The server's side of the toy, and clients' listeners, for tests.

#include <objbase.h>
#include <windows.h>

#include <mutex>
#include <stdexcept>
#include <string>

#include "platform/com/Ref.h"
#include "platform/com/toy/Toy.h"

namespace platform {

// Resets by hand: once set it stays set, also for a thread that starts to wait later.
inline HANDLE toyServerEnd = CreateEventA(nullptr, TRUE, FALSE, nullptr);

inline void removeToyReason() {
  if (CoReleaseServerProcess() == 0) SetEvent(toyServerEnd);
}

class Toy final : public Counted<IToy> {
public:
  Toy() { CoAddRefServerProcess(); }
  ~Toy() override { removeToyReason(); }

  HRESULT QueryInterface(REFIID iid, void** object) override {
    if (iid != kToy && iid != IID_IUnknown) return none(object);
    *object = this;
    AddRef();
    return S_OK;
  }

  // `plus` adds in 64 bits and cuts the sum to 32, so 2147483647 and 1 give -2147483648 without a
  // signed overflow.
  HRESULT add(LONG first, LONG second, LONG* sum) override {
    *sum = plus(first, second);
    return S_OK;
  }
  HRESULT copy(const char* text, const BYTE* data, LONG size, char* answer, LONG answerSize) override {
    std::string both = text ? text : "null";
    both.append(reinterpret_cast<const char*>(data), data ? static_cast<size_t>(size) : 0);
    both.copy(answer, static_cast<size_t>(answerSize));
    return S_OK;
  }
  HRESULT tell(ToyListener listener, LONG count, LONG* sum) override {
    if (!listener.sink) return E_POINTER;
    for (LONG number = 0; number < count; ++number) {
      LONG answer = 0;
      // The cast relies on the sink being an IToyListener; `listener.iid` is not looked at. The
      // first failure ends the round, and `sum` keeps what was added before it.
      if (HRESULT code = static_cast<IToyListener*>(listener.sink)->hear(number, &answer); FAILED(code))
        return code;
      *sum = plus(*sum, answer);
    }
    return S_OK;
  }
  HRESULT keep(ToyListener listener) override {
    Ref<IUnknown> next = share(listener.sink);
    std::scoped_lock lock(mutex_);
    // After the swap `next` holds the former listener. It was declared before the lock and so is
    // released after it, when the mutex is free again.
    std::swap(kept_, next);
    return S_OK;
  }
  HRESULT tellKept(LONG number, LONG* answer) override {
    // The lock lasts for this one statement. The reference taken under it keeps the listener alive
    // during the call, even if another thread replaces it, and the listener may itself call keep.
    Ref<IUnknown> listener = (std::scoped_lock(mutex_), share(kept_.get()));
    return listener ? static_cast<IToyListener*>(listener.get())->hear(number, answer) : E_POINTER;
  }
  HRESULT fail(LONG code, LONG* value) override {
    *value = 1;
    if (code == 0) throw std::runtime_error("the toy is broken");
    return code;
  }
  HRESULT serverId(LONG* id) override {
    *id = static_cast<LONG>(GetCurrentProcessId());
    return S_OK;
  }
  HRESULT caller(char* account, LONG size) override {
    DWORD authentication = 0;
    RPC_AUTHZ_HANDLE name = nullptr;
    HRESULT code = CoQueryClientBlanket(&authentication, nullptr, nullptr, nullptr, nullptr, &name, nullptr);
    if (FAILED(code)) return code;
    // A name must come with WINNT authentication and be missing without it.
    if ((authentication == RPC_C_AUTHN_WINNT) != (name != nullptr)) return E_UNEXPECTED;
    const std::u16string wide = name ? static_cast<const WCHAR*>(name) : u"";
    std::string(wide.begin(), wide.end()).copy(account, static_cast<size_t>(size));
    return S_OK;
  }

private:
  /// Callers may send any numbers.
  static LONG plus(LONG first, LONG second) { return static_cast<LONG>(int64_t{first} + second); }
  static Ref<IUnknown> share(IUnknown* object) {
    // Ref takes a reference over without adding one, so it is added here first.
    if (object) object->AddRef();
    return Ref<IUnknown>(object);
  }

  std::mutex mutex_;  // guards the next
  Ref<IUnknown> kept_;
};

class ToyFactory final : public Counted<IClassFactory> {
public:
  HRESULT QueryInterface(REFIID iid, void** object) override {
    if (iid != IID_IClassFactory && iid != IID_IUnknown) return none(object);
    *object = this;
    AddRef();
    return S_OK;
  }
  HRESULT CreateInstance(IUnknown*, REFIID iid, void** object) override {
    // The temporary Ref gives up the maker's reference at the end of the statement. The caller's
    // remains, or if the interface is refused, the new toy is deleted at once.
    return Ref<Toy>(new Toy)->QueryInterface(iid, object);
  }
  HRESULT LockServer(BOOL lock) override {
    if (lock)
      CoAddRefServerProcess();
    else
      removeToyReason();
    return S_OK;
  }
};

}  // namespace platform
