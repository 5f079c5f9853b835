#pragma once
// For the components that the layer itself has: no library, no registration.

#include "platform/com/Ref.h"

namespace platform {

/// With one interface besides IUnknown.
template <class Interface>
class Component : public Counted<Interface> {
public:
  explicit Component(const IID& iid = IID_IUnknown) : iid_(iid) {}

  HRESULT QueryInterface(REFIID iid, void** object) override {
    if (!object) return E_POINTER;
    if (iid != IID_IUnknown && iid != iid_) return this->none(object);
    *object = this;
    this->AddRef();
    return S_OK;
  }

private:
  const IID iid_;
};

/// Makes objects of one class.
template <class Object>
struct Factory : Component<IClassFactory> {
  Factory() : Component(IID_IClassFactory) {}
  HRESULT CreateInstance(IUnknown* outer, REFIID iid, void** object) override {
    if (outer) return CLASS_E_NOAGGREGATION;
    auto* made = new Object;
    HRESULT code = made->QueryInterface(iid, object);
    made->Release();
    return code;
  }
  HRESULT LockServer(BOOL) override { return S_OK; }
};

template <class Object>
HRESULT findFactory(REFIID iid, void** object) {
  auto* factory = new Factory<Object>;
  HRESULT code = factory->QueryInterface(iid, object);
  factory->Release();
  return code;
}

}  // namespace platform
