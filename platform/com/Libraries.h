#pragma once
#include "platform/com/Ref.h"
#include "platform/include/objidl.h"

namespace platform {

// What libraries that the registry names have to offer. They are loaded for good.

/// The class object for a class; 0x80040154 when there is none.
HRESULT findClassObject(REFCLSID clsid, REFIID iid, void** object);

/// What makes the proxies and stubs of an interface; 0x80040155 when there is none.
HRESULT findMarshaller(REFIID iid, Ref<IPSFactoryBuffer>& marshaller);

}  // namespace platform
