/*
 * Tells a program who owns an open file, and nothing else: an administrator's file belongs to the
 * group of administrators, any other to its user.
 */
#include <cstring>

#include "platform/base/Root.h"
#include "platform/files/PlainFile.h"
#include "platform/security/Accounts.h"

using namespace platform;

namespace {

/// "Administrators".
struct GroupSid {
  // Laid out as Windows keeps a SID with two numbers, so that its address can pass for a PSID.
  BYTE revision = 1;
  BYTE count = 2;
  SID_IDENTIFIER_AUTHORITY authority = SECURITY_NT_AUTHORITY;
  DWORD numbers[2] = {32, 544};
};

}  // namespace

BOOL WINAPI GetKernelObjectSecurity(HANDLE object, SECURITY_INFORMATION what, PSECURITY_DESCRIPTOR descriptor,
                                    DWORD size, LPDWORD needed) {
  auto file = find<PlainFile>(object);
  if (!file) return FALSE;
  if (what != OWNER_SECURITY_INFORMATION || !needed) return fail(ERROR_INVALID_PARAMETER);
  GroupSid administrators;
  AccountSid user = sidOfUser(file->getOwner());
  // Holds only pointers to the SIDs, which must live until MakeSelfRelativeSD() has copied them
  // into the caller's buffer.
  SECURITY_DESCRIPTOR whole;
  InitializeSecurityDescriptor(&whole, SECURITY_DESCRIPTOR_REVISION);
  SetSecurityDescriptorOwner(&whole, isAdministrator(file->getOwner()) ? PSID{&administrators} : PSID{&user},
                             FALSE);
  *needed = size;
  return MakeSelfRelativeSD(&whole, descriptor, needed);
}
