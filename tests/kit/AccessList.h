/*
 * Reads a security descriptor from a registry value and writes each entry of its access list as
 * text that a test can compare.
 */
#pragma once
#include <aclapi.h>
#include <gtest/gtest.h>

#include "framework/base/StringBuilder.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {

/// Who stands in an access list, with his rights: "S-1-1-0 1f".
inline std::vector<std::string> readAccess(HKEY root, const std::string& key, const std::string& name) {
  Data value;
  RegistryKey(key, false, root).getValue(name, value);
  BOOL isPresent, isDefault;
  PACL list = nullptr;
  EXPECT_TRUE(GetSecurityDescriptorDacl(value.data(), &isPresent, &list, &isDefault));
  std::vector<std::string> entries;
  // A null list admits everybody and an empty one nobody, but both answer no entries.
  for (DWORD i = 0; list && i < list->AceCount; ++i) {
    void* found;
    EXPECT_TRUE(GetAce(list, i, &found));
    auto entry = static_cast<const ACCESS_ALLOWED_ACE*>(found);
    // The identifier begins inside the entry, at SidStart, and runs on behind it.
    auto sid = reinterpret_cast<const SID*>(&entry->SidStart);
    StringBuilder text("S-1-");
    text << sid->IdentifierAuthority.Value[5];
    for (int part = 0; part < sid->SubAuthorityCount; ++part) text << "-" << sid->SubAuthority[part];
    entries.push_back((text << " " << StringBuilder(entry->Mask, 16).str()).str());
  }
  return entries;
}

}  // namespace kiv
