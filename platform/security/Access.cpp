#include "platform/security/Access.h"

#include <cstring>

#include "platform/security/AccessList.h"

namespace platform {
namespace {

constexpr BYTE kEveryone[] = {1, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0};  // S-1-1-0

bool admitsEveryone(const ACE_HEADER& entry) {
  return entry.AceType == ACCESS_ALLOWED_ACE_TYPE && entry.AceSize >= 8 + sizeof(kEveryone) &&
         std::memcmp(reinterpret_cast<const BYTE*>(&entry) + 8, kEveryone, sizeof(kEveryone)) == 0;
}

}  // namespace

bool opensToEveryone(const ACL* list) {
  if (!list) return true;
  for (DWORD i = 0; i < list->AceCount; ++i) {
    const ACE_HEADER* entry = entryAt(list, i);
    if (!entry) return false;
    if (admitsEveryone(*entry)) return true;
  }
  return false;
}

bool opensToEveryone(const SECURITY_ATTRIBUTES* attributes) {
  if (!attributes || !attributes->lpSecurityDescriptor) return false;
  BOOL present = FALSE, defaulted;
  PACL list = nullptr;
  return GetSecurityDescriptorDacl(attributes->lpSecurityDescriptor, &present, &list, &defaulted) &&
         opensToEveryone(present ? list : nullptr);
}

}  // namespace platform
