#pragma once
#include <objbase.h>

#include <utility>

#include "framework/base/Exception.h"

namespace kiv {

/// A failed call of COM; the code is its HRESULT.
class ComException : public Exception {
public:
  using Exception::Exception;
  std::string description() const override;
};

/// Joins the calling thread to the multithreaded apartment, for the scope. Raises a ComException when the
/// thread lives in another one.
class ComInitialize {
public:
  ComInitialize();
  ~ComInitialize() { CoUninitialize(); }
  ComInitialize(const ComInitialize&) = delete;
  ComInitialize& operator=(const ComInitialize&) = delete;
};

/// The same for a thread of somebody else: one that lives in an apartment stays there, another gets its own for the
/// scope.
class ComForThread {
public:
  ComForThread() : result_(CoInitialize(nullptr)) {}
  ~ComForThread() {
    if (SUCCEEDED(result_)) CoUninitialize();
  }
  ComForThread(const ComForThread&) = delete;
  ComForThread& operator=(const ComForThread&) = delete;

  /// Why there is no COM, or S_OK.
  HRESULT code() const { return SUCCEEDED(result_) || result_ == RPC_E_CHANGED_MODE ? S_OK : result_; }

private:
  const HRESULT result_;
};

/// A counted pointer to a COM interface.
template <class Interface>
class ComPointer {
public:
  ComPointer() = default;
  /// Takes the reference over.
  explicit ComPointer(Interface* object) : object_(object) {}
  ComPointer(const ComPointer& other) : object_(other.object_) {
    if (object_) object_->AddRef();
  }
  ComPointer(ComPointer&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  ComPointer& operator=(ComPointer other) noexcept {
    std::swap(object_, other.object_);
    return *this;
  }
  ~ComPointer() {
    if (object_) object_->Release();
  }

  /// Takes a reference of its own.
  static ComPointer share(Interface* object) {
    object->AddRef();
    return ComPointer(object);
  }

  Interface* get() const { return object_; }
  Interface* operator->() const { return object_; }
  Interface& operator*() const { return *object_; }
  explicit operator bool() const { return object_ != nullptr; }

private:
  Interface* object_ = nullptr;
};

/// Lets everybody call this process who is let in by the system's own lists. Only the first call of a process
/// counts; later ones get RPC_E_TOO_LATE.
HRESULT initializeComSecurity();

}  // namespace kiv
