#pragma once
#include <atomic>
#include <utility>

#include "platform/include/unknwn.h"

namespace platform {

/// Owns one reference on a component.
template <class T>
class Ref {
public:
  /// Takes over the caller's.
  explicit Ref(T* component = nullptr) : component_(component) {}
  Ref(Ref&& other) noexcept : component_(std::exchange(other.component_, nullptr)) {}
  Ref& operator=(Ref&& other) noexcept {
    std::swap(component_, other.component_);
    return *this;
  }
  ~Ref() {
    if (component_) component_->Release();
  }

  T* operator->() const { return component_; }
  T* get() const { return component_; }
  T* release() { return std::exchange(component_, nullptr); }
  explicit operator bool() const { return component_; }

  /// For calls that answer a component through a pointer.
  T** out() { return &component_; }
  void** outVoid() { return reinterpret_cast<void**>(&component_); }

private:
  T* component_;
};

/// A component that lives as long as somebody has a reference on it. The first one is the maker's.
template <class Interface>
class Counted : public Interface {
public:
  ULONG AddRef() override { return ++references_; }
  ULONG Release() override {
    ULONG left = --references_;
    if (left == 0) delete this;
    return left;
  }

protected:
  virtual ~Counted() = default;

  static HRESULT none(void** object) {
    *object = nullptr;
    return E_NOINTERFACE;
  }

private:
  std::atomic<ULONG> references_ = 1;
};

}  // namespace platform
