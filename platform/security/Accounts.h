#pragma once
#include <sys/types.h>

#include <string>

#include "platform/base/Object.h"
#include "platform/include/aclapi.h"

namespace platform {

/// The identifier of an account of this computer: S-1-5-21-x-y-z-number, the same numbers on every computer, so
/// what one has stored is read by the others in tests.
struct AccountSid {
  BYTE revision = 1;
  BYTE count = 5;
  SID_IDENTIFIER_AUTHORITY authority = SECURITY_NT_AUTHORITY;
  DWORD numbers[5] = {21, 1000, 2000, 3000, 0};

  explicit AccountSid(DWORD number) { numbers[4] = number; }
};
static_assert(sizeof(AccountSid) == 28);

AccountSid sidOfUser(uid_t user);

/// His number when he has no name.
PLATFORM_INNER std::string nameOfUser(uid_t user);

/// Says who a process works for; always this one's own user.
class Token : public Object {};

}  // namespace platform
