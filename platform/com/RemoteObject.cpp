/*
 * Carries interface pointers across a link as small numbers in a message. On the way out,
 * NdrMarshalInterface wraps the object in a stub, gives it to the link and writes its place in the
 * line's `given` list. On the way in, NdrUnmarshalInterface looks the number up in `received` and
 * has RemoteObject::make build a proxy for the reference it finds. Numbers count from 1 in both
 * directions, because 0 stands for a null pointer.
 */
#include "platform/com/RemoteObject.h"

#include "platform/com/Libraries.h"
#include "platform/include/rpcproxy.h"

namespace platform {

HRESULT RemoteObject::make(std::shared_ptr<Link> link, uint32_t reference, REFIID iid, IUnknown** object) {
  Ref<RemoteObject> made(new RemoteObject(std::move(link), reference, iid));
  Ref<IPSFactoryBuffer> marshaller;
  if (HRESULT code = findMarshaller(iid, marshaller); FAILED(code)) return code;
  Ref<IUnknown> proxy;
  // `made` is the outer object of the proxy, so by COM's aggregation rule the reference that comes
  // with `proxy` counts on `made`.
  HRESULT code = marshaller->CreateProxy(made.get(), iid, made->proxy_.out(), proxy.outVoid());
  if (FAILED(code)) return code;
  // Kept without a reference: one on the proxy's interface would count on this object itself,
  // which could then never reach zero.
  made->interface_ = proxy.get();
  made->proxy_->Connect(&made->channel_);
  return made->QueryInterface(iid, reinterpret_cast<void**>(object));
}

HRESULT RemoteObject::QueryInterface(REFIID iid, void** object) {
  *object = iid == iid_ ? interface_ : iid == IID_IUnknown ? this : nullptr;
  if (!*object) return E_NOINTERFACE;
  // Right for both answers, since the proxy's interface shares this object's count.
  AddRef();
  return S_OK;
}

}  // namespace platform

using namespace platform;

HRESULT WINAPI NdrMarshalInterface(RPCOLEMESSAGE* message, REFIID iid, IUnknown* object, ULONG* number) {
  *number = 0;
  if (!object) return S_OK;
  Ref<IPSFactoryBuffer> marshaller;
  Ref<IRpcStubBuffer> stub;
  Ref<IUnknown> identity;
  if (HRESULT code = findMarshaller(iid, marshaller); FAILED(code)) return code;
  if (HRESULT code = object->QueryInterface(IID_IUnknown, identity.outVoid()); FAILED(code)) return code;
  if (HRESULT code = marshaller->CreateStub(iid, object, stub.out()); FAILED(code)) return code;
  auto& line = *static_cast<Line*>(message->reserved1);
  line.given.push_back(line.link().give(Export::make(std::move(stub), identity.get())));
  *number = static_cast<ULONG>(line.given.size());
  return S_OK;
}

HRESULT WINAPI NdrUnmarshalInterface(RPCOLEMESSAGE* message, ULONG number, REFIID iid, IUnknown** object) {
  *object = nullptr;
  if (number == 0) return S_OK;
  auto* line = static_cast<Line*>(message->reserved1);  // of a message that came through a channel
  bool isThere = line && number <= line->received.size();
  // Taking a reference leaves 0 behind, so that no two objects own it: number 1 takes
  // `received[0]`, and a second 1 in the same message fails as bad data.
  uint32_t reference = isThere ? std::exchange(line->received[number - 1], 0) : 0;
  if (reference == 0) return HRESULT_FROM_WIN32(RPC_X_BAD_STUB_DATA);
  return RemoteObject::make(line->link().shared_from_this(), reference, iid, object);
}
