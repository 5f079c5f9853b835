// Gives an existing object another access list. Only one question about it counts, see Access.h.

#include "platform/base/Object.h"
#include "platform/registry/Registry.h"
#include "platform/security/Access.h"

using namespace platform;

static DWORD setOpenToEveryone(HANDLE handle, bool everyone) {
  auto object = findObject(handle);
  return object ? object->setOpenToEveryone(everyone) : ERROR_INVALID_HANDLE;
}

BOOL WINAPI SetKernelObjectSecurity(HANDLE handle, SECURITY_INFORMATION what,
                                    PSECURITY_DESCRIPTOR descriptor) {
  if (what != DACL_SECURITY_INFORMATION || !descriptor) return fail(ERROR_INVALID_PARAMETER);
  SECURITY_ATTRIBUTES attributes = {sizeof(attributes), descriptor, FALSE};
  DWORD code = setOpenToEveryone(handle, opensToEveryone(&attributes));
  return code == ERROR_SUCCESS ? TRUE : fail(code);
}

DWORD WINAPI SetSecurityInfo(HANDLE object, SE_OBJECT_TYPE type, SECURITY_INFORMATION what, PSID, PSID,
                             PACL dacl, PACL) {
  if (what != DACL_SECURITY_INFORMATION) return ERROR_INVALID_PARAMETER;
  bool everyone = opensToEveryone(dacl);
  if (type == SE_KERNEL_OBJECT) return setOpenToEveryone(object, everyone);
  if (everyone) return openToEveryone(static_cast<HKEY>(object));
  // A key has the access of the one above it, too. Without an entry of its own that is all.
  return dacl->AceCount == 0 ? closeAgain(static_cast<HKEY>(object)) : ERROR_NOT_SUPPORTED;
}
