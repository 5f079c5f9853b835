#include "platform/security/AccessList.h"

#include <algorithm>
#include <cstring>

#include "platform/base/LastError.h"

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

static constexpr DWORD kLast = 0xFFFFFFFF;

BOOL WINAPI InitializeAcl(PACL list, DWORD size, DWORD revision) {
  if (!list || revision != ACL_REVISION || size > 0xFFFF) return fail(ERROR_INVALID_PARAMETER);
  if (size < sizeof(ACL)) return fail(ERROR_INSUFFICIENT_BUFFER);
  *list = {ACL_REVISION, 0, static_cast<WORD>(size & ~3u), 0, 0};
  return TRUE;
}

namespace {

size_t placeIn(PACL list, const ACE_HEADER* entry) {
  return static_cast<size_t>(reinterpret_cast<const BYTE*>(entry) - reinterpret_cast<const BYTE*>(list));
}

/// Room of that size before the entry at an index; null with the last error when there is none.
BYTE* makeRoom(PACL list, DWORD revision, DWORD index, DWORD size) {
  ACE_HEADER* end = list && revision == ACL_REVISION ? entryAt(list, list->AceCount) : nullptr;
  if (!end) return fail<BYTE*>(ERROR_INVALID_ACL);
  if (size > list->AclSize - placeIn(list, end)) return fail<BYTE*>(ERROR_ALLOTTED_SPACE_EXCEEDED);
  auto* place = reinterpret_cast<BYTE*>(entryAt(list, std::min<DWORD>(index, list->AceCount)));
  std::memmove(place + size, place, reinterpret_cast<BYTE*>(end) - place);
  return place;
}

BOOL addEntry(PACL list, DWORD revision, BYTE type, DWORD mask, PSID sid) {
  if (!IsValidSid(sid)) return fail(ERROR_INVALID_SID);
  DWORD sidSize = GetLengthSid(sid), size = offsetof(ACCESS_ALLOWED_ACE, SidStart) + sidSize;
  BYTE* place = makeRoom(list, revision, kLast, size);
  if (!place) return FALSE;
  auto* entry = reinterpret_cast<ACCESS_ALLOWED_ACE*>(place);
  entry->Header = {type, 0, static_cast<WORD>(size)};
  entry->Mask = mask;
  std::memcpy(&entry->SidStart, sid, sidSize);
  ++list->AceCount;
  return TRUE;
}

}  // namespace

BOOL WINAPI AddAccessAllowedAce(PACL list, DWORD revision, DWORD mask, PSID sid) {
  return addEntry(list, revision, ACCESS_ALLOWED_ACE_TYPE, mask, sid);
}
BOOL WINAPI AddAccessDeniedAce(PACL list, DWORD revision, DWORD mask, PSID sid) {
  return addEntry(list, revision, ACCESS_DENIED_ACE_TYPE, mask, sid);
}

BOOL WINAPI AddAce(PACL list, DWORD revision, DWORD index, LPVOID entries, DWORD size) {
  // They have to be whole entries, as many as fill the size.
  WORD count = 0;
  DWORD at = 0;
  for (; entries && size - at >= sizeof(ACE_HEADER); ++count) {
    auto* entry = reinterpret_cast<const ACE_HEADER*>(static_cast<BYTE*>(entries) + at);
    if (entry->AceSize < sizeof(ACE_HEADER) || entry->AceSize > size - at || entry->AceSize % sizeof(DWORD))
      break;
    at += entry->AceSize;
  }
  if (count == 0 || at != size) return fail(ERROR_INVALID_PARAMETER);
  BYTE* place = makeRoom(list, revision, index, size);
  if (!place) return FALSE;
  std::memcpy(place, entries, size);
  list->AceCount = static_cast<WORD>(list->AceCount + count);
  return TRUE;
}

BOOL WINAPI DeleteAce(PACL list, DWORD index) {
  LPVOID entry;
  if (!GetAce(list, index, &entry)) return FALSE;
  auto* end = reinterpret_cast<BYTE*>(entryAt(list, list->AceCount));
  if (!end) return fail(ERROR_INVALID_ACL);
  BYTE* next = static_cast<BYTE*>(entry) + static_cast<ACE_HEADER*>(entry)->AceSize;
  std::memmove(entry, next, end - next);
  --list->AceCount;
  return TRUE;
}

BOOL WINAPI GetAclInformation(PACL list, LPVOID information, DWORD size, ACL_INFORMATION_CLASS what) {
  if (!information || what != AclSizeInformation) return fail(ERROR_INVALID_PARAMETER);
  if (size < sizeof(ACL_SIZE_INFORMATION)) return fail(ERROR_INSUFFICIENT_BUFFER);
  const ACE_HEADER* end = list ? entryAt(list, list->AceCount) : nullptr;
  if (!end) return fail(ERROR_INVALID_ACL);
  auto used = static_cast<DWORD>(placeIn(list, end));
  *static_cast<ACL_SIZE_INFORMATION*>(information) = {list->AceCount, used, list->AclSize - used};
  return TRUE;
}

BOOL WINAPI GetAce(PACL list, DWORD index, LPVOID* entry) {
  ACE_HEADER* found = list && entry && index < list->AceCount ? entryAt(list, index) : nullptr;
  if (!found) return fail(ERROR_INVALID_PARAMETER);
  *entry = found;
  return TRUE;
}
