/*
 * Gets class objects by way of the registry: it loads the library named for a class and asks its
 * DllGetClassObject, and findMarshaller goes the same way with the class named for an interface.
 */
#include "platform/com/Libraries.h"

#include "platform/com/ClassNames.h"
#include "platform/firewall/Firewall.h"
#include "platform/include/winbase.h"
#include "platform/shell/ShellLink.h"

namespace platform {

HRESULT findClassObject(REFCLSID clsid, REFIID iid, void** object) {
  std::string file = classText("CLSID\\" + textOf(clsid) + "\\InProcServer32");
  if (file.empty()) {  // the layer's own
    HRESULT code = findFirewallClass(clsid, iid, object);
    // Only 0x80040154 passes the question on to the shell's classes; any other answer, success or
    // failure, is final.
    return code == REGDB_E_CLASSNOTREG ? findShellClass(clsid, iid, object) : code;
  }
  HMODULE library = LoadLibraryA(file.c_str());
  if (!library) return HRESULT_FROM_WIN32(GetLastError());
  using GetClassObject = HRESULT WINAPI(REFCLSID, REFIID, void**);
  auto* get = reinterpret_cast<GetClassObject*>(GetProcAddress(library, "DllGetClassObject"));
  return get ? get(clsid, iid, object) : HRESULT_FROM_WIN32(GetLastError());
}

HRESULT findMarshaller(REFIID iid, Ref<IPSFactoryBuffer>& marshaller) {
  CLSID clsid;
  if (!readGuid(classText("Interface\\" + textOf(iid) + "\\ProxyStubClsid32"), clsid))
    return REGDB_E_IIDNOTREG;
  return findClassObject(clsid, IID_IPSFactoryBuffer, marshaller.outVoid());
}

}  // namespace platform
