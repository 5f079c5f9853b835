// Security identifiers: who an entry of an access list speaks of. S-1-1-0 is Everyone.

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <iterator>

#include "platform/base/LastError.h"
#include "platform/include/aclapi.h"

using platform::fail;

BOOL WINAPI AllocateAndInitializeSid(const SID_IDENTIFIER_AUTHORITY* authority, BYTE count, DWORD sub0,
                                     DWORD sub1, DWORD sub2, DWORD sub3, DWORD sub4, DWORD sub5, DWORD sub6,
                                     DWORD sub7, PSID* result) {
  const DWORD subs[] = {sub0, sub1, sub2, sub3, sub4, sub5, sub6, sub7};
  if (!authority || !result) return fail(ERROR_INVALID_PARAMETER);
  if (count > std::size(subs)) return fail(ERROR_INVALID_SID);
  auto* sid = static_cast<SID*>(std::malloc(offsetof(SID, SubAuthority) + sizeof(subs)));
  if (!sid) return fail(ERROR_NOT_ENOUGH_MEMORY);
  sid->Revision = 1;
  sid->SubAuthorityCount = count;
  sid->IdentifierAuthority = *authority;
  std::copy(subs, subs + std::size(subs), sid->SubAuthority);
  *result = sid;
  return TRUE;
}

PVOID WINAPI FreeSid(PSID sid) {
  std::free(sid);
  return nullptr;
}

BOOL WINAPI IsValidSid(PSID sid) {
  auto* record = static_cast<const SID*>(sid);
  return record && record->Revision == 1 && record->SubAuthorityCount <= 15;
}

DWORD WINAPI GetLengthSid(PSID sid) {
  return sid ? offsetof(SID, SubAuthority) + sizeof(DWORD) * static_cast<const SID*>(sid)->SubAuthorityCount
             : 0;
}

BOOL WINAPI CopySid(DWORD size, PSID copy, PSID sid) {
  if (!copy || !IsValidSid(sid)) return fail(ERROR_INVALID_SID);
  if (size < GetLengthSid(sid)) return fail(ERROR_INSUFFICIENT_BUFFER);
  std::memcpy(copy, sid, GetLengthSid(sid));
  return TRUE;
}

BOOL WINAPI EqualSid(PSID one, PSID other) {
  if (!IsValidSid(one) || !IsValidSid(other)) return fail(ERROR_INVALID_SID);
  return GetLengthSid(one) == GetLengthSid(other) && std::memcmp(one, other, GetLengthSid(one)) == 0;
}
