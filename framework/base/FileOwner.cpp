#include "framework/base/FileOwner.h"

#include <aclapi.h>

#include "framework/base/Handle.h"
#include "framework/base/OsVersion.h"

namespace kiv {
namespace {

bool isOwnUser(PSID user) {
  HANDLE opened;
  if (!OpenProcessToken(GetCurrentProcess(), TOKEN_QUERY, &opened)) return false;
  Handle token(opened);
  alignas(TOKEN_USER) BYTE own[256];
  DWORD size;
  return GetTokenInformation(opened, TokenUser, own, sizeof own, &size) &&
         EqualSid(reinterpret_cast<const TOKEN_USER*>(own)->User.Sid, user);
}

bool isAdministrators(PSID owner) {
  PSID administrators;
  if (!AllocateAndInitializeSid(&SECURITY_NT_AUTHORITY, 2, 32, 544, 0, 0, 0, 0, 0, 0, &administrators))
    return false;
  const bool isSame = EqualSid(owner, administrators);
  FreeSid(administrators);
  return isSame;
}

}  // namespace

bool isOfTrustedOwner(HANDLE file) {
  alignas(SECURITY_DESCRIPTOR) BYTE security[256];
  DWORD size;
  PSID owner = nullptr;
  BOOL isDefault;
  if (OsVersion::getInstance().isWin9x()) return true;  // this family has no accounts
  return GetKernelObjectSecurity(file, OWNER_SECURITY_INFORMATION, security, sizeof security, &size) &&
         GetSecurityDescriptorOwner(security, &owner, &isDefault) && owner &&
         (isAdministrators(owner) || isOwnUser(owner));
}

}  // namespace kiv
