#include "platform/security/AccessList.h"

#include <cstring>

#include "platform/laws/LastError.h"

namespace platform {

ACE_HEADER* entryAt(const ACL* list, DWORD index) {
  if (index > list->AceCount) return nullptr;
  auto* place = const_cast<BYTE*>(reinterpret_cast<const BYTE*>(list));
  size_t at = sizeof(ACL);
  for (DWORD i = 0; at <= list->AclSize; ++i) {
    auto* entry = reinterpret_cast<ACE_HEADER*>(place + at);
    if (i == list->AceCount) return entry;
    size_t room = list->AclSize - at;
    if (room < sizeof(ACE_HEADER)) return nullptr;
    if (entry->AceSize < sizeof(ACE_HEADER) || entry->AceSize > room || entry->AceSize % sizeof(DWORD))
      return nullptr;
    if (i == index) return entry;
    at += entry->AceSize;
  }
  return nullptr;
}

}  // namespace platform

using namespace platform;

BOOL WINAPI InitializeAcl(PACL list, DWORD size, DWORD revision) {
  if (!list || revision != ACL_REVISION || size > 0xFFFF) return fail(ERROR_INVALID_PARAMETER);
  if (size < sizeof(ACL)) return fail(ERROR_INSUFFICIENT_BUFFER);
  *list = {ACL_REVISION, 0, static_cast<WORD>(size & ~3u), 0, 0};
  return TRUE;
}

BOOL WINAPI AddAccessAllowedAce(PACL list, DWORD revision, DWORD mask, PSID sid) {
  if (!IsValidSid(sid)) return fail(ERROR_INVALID_SID);
  ACE_HEADER* entry = list && revision == ACL_REVISION ? entryAt(list, list->AceCount) : nullptr;
  if (!entry) return fail(ERROR_INVALID_ACL);

  size_t used = reinterpret_cast<BYTE*>(entry) - reinterpret_cast<BYTE*>(list);
  DWORD sidSize = GetLengthSid(sid), size = offsetof(ACCESS_ALLOWED_ACE, SidStart) + sidSize;
  if (size > list->AclSize - used) return fail(ERROR_ALLOTTED_SPACE_EXCEEDED);
  auto* allowed = reinterpret_cast<ACCESS_ALLOWED_ACE*>(entry);
  allowed->Header = {ACCESS_ALLOWED_ACE_TYPE, 0, static_cast<WORD>(size)};
  allowed->Mask = mask;
  std::memcpy(&allowed->SidStart, sid, sidSize);
  ++list->AceCount;
  return TRUE;
}

BOOL WINAPI GetAce(PACL list, DWORD index, LPVOID* entry) {
  ACE_HEADER* found = list && entry && index < list->AceCount ? entryAt(list, index) : nullptr;
  if (!found) return fail(ERROR_INVALID_PARAMETER);
  *entry = found;
  return TRUE;
}
