#include "host/CoKivFactory.h"

#include "framework/libraries/ComInitialize.h"
#include "host/CoKiv.h"
#include "host/ServerProcess.h"

namespace kiv {

CoKivFactory& CoKivFactory::getInstance() {
  static CoKivFactory factory;
  return factory;
}

HRESULT CoKivFactory::QueryInterface(REFIID iid, void** object) {
  if (!object) return E_INVALIDARG;
  bool isOurs = iid == IID_IUnknown || iid == IID_IClassFactory;
  *object = isOurs ? this : nullptr;
  return isOurs ? S_OK : E_NOINTERFACE;
}

HRESULT CoKivFactory::CreateInstance(IUnknown* outer, REFIID iid, void** object) {
  *object = nullptr;
  if (outer) return CLASS_E_NOAGGREGATION;
  ComPointer<CoKiv> kiv;
  if (guard([&] { kiv = ComPointer<CoKiv>::share(new CoKiv); })) return E_OUTOFMEMORY;
  return kiv->QueryInterface(iid, object);
}

HRESULT CoKivFactory::LockServer(BOOL lock) {
  lock ? addRefServerProcess() : releaseServerProcess();
  return S_OK;
}

}  // namespace kiv
