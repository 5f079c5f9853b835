#pragma once
#include <grp.h>
#include <unistd.h>
#include <windows.h>
#include <wingdi.h>

#include <cstdlib>

constexpr uid_t kOrdinaryUser = 65534, kAnotherUser = 65533;

/// Only root can.
inline bool mayBecomeOrdinaryUser() {
  return geteuid() == 0;
}

/// From then on the process belongs to a user without any rights. The house may lie where he cannot read, so what draws
/// texts is loaded before: else that happens with the first one.
inline void becomeOrdinaryUser(uid_t user = kOrdinaryUser) {
  const HDC context = CreateCompatibleDC(nullptr);
  TEXTMETRICA metrics;
  if (!GetTextMetricsA(context, &metrics)) std::abort();
  DeleteDC(context);
  if (setgroups(0, nullptr) != 0 || setgid(user) != 0 || setuid(user) != 0) std::abort();
}

/// For keys that everybody may change: a descriptor without a list.
struct Everyone : SECURITY_ATTRIBUTES {
  Everyone() : SECURITY_ATTRIBUTES{sizeof(SECURITY_ATTRIBUTES), &descriptor, FALSE} {
    InitializeSecurityDescriptor(&descriptor, SECURITY_DESCRIPTOR_REVISION);
    SetSecurityDescriptorDacl(&descriptor, TRUE, nullptr, FALSE);
  }
  SECURITY_DESCRIPTOR descriptor;
};

inline DWORD openToEveryone(HKEY key) {
  return SetSecurityInfo(key, SE_REGISTRY_KEY, DACL_SECURITY_INFORMATION, nullptr, nullptr, nullptr, nullptr);
}
/// From then on a key is changed by whoever may change the one above it.
inline DWORD closeAgain(HKEY key) {
  ACL none{ACL_REVISION, 0, sizeof none, 0, 0};
  return SetSecurityInfo(key, SE_REGISTRY_KEY, DACL_SECURITY_INFORMATION, nullptr, nullptr, &none, nullptr);
}
