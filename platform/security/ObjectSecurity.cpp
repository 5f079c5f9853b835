// Gives an existing object another access list. Only one question about it counts, see Access.h.

#include "platform/laws/Object.h"
#include "platform/security/Access.h"

using namespace platform;

BOOL WINAPI SetKernelObjectSecurity(HANDLE handle, SECURITY_INFORMATION what,
                                    PSECURITY_DESCRIPTOR descriptor) {
  auto object = find<Object>(handle);
  if (!object) return FALSE;
  if (what != DACL_SECURITY_INFORMATION || !descriptor) return fail(ERROR_INVALID_PARAMETER);
  SECURITY_ATTRIBUTES attributes = {sizeof(attributes), descriptor, FALSE};
  DWORD code = object->setOpenToEveryone(opensToEveryone(&attributes));
  return code == ERROR_SUCCESS ? TRUE : fail(code);
}
