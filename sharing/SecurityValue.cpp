#include "sharing/SecurityValue.h"

#include <aclapi.h>

#include <cstring>

#include "framework/base/Exception.h"
#include "framework/base/Handle.h"
#include "framework/base/Lowercase.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {
namespace {

void check(BOOL succeeded, const char* call) {
  if (!succeeded) throwLastError(call);
}

/// Calls a function that first tells the size of what it has.
template <class Call>
std::vector<BYTE> fill(const char* name, Call call) {
  DWORD size = 0;
  call(nullptr, &size);
  std::vector<BYTE> bytes(size);
  check(call(bytes.data(), &size), name);
  return bytes;
}

SecurityValue::Sid copySid(PSID sid) {
  auto bytes = static_cast<const BYTE*>(sid);
  return sid ? SecurityValue::Sid(bytes, bytes + GetLengthSid(sid)) : SecurityValue::Sid();
}

SecurityValue::Sid getUserSid() {
  HANDLE token;
  check(OpenProcessToken(GetCurrentProcess(), TOKEN_QUERY, &token), "OpenProcessToken()");
  Handle owner(token);
  auto user = fill("GetTokenInformation()", [&](BYTE* bytes, DWORD* size) {
    return GetTokenInformation(token, TokenUser, bytes, *size, size);
  });
  return copySid(reinterpret_cast<const TOKEN_USER*>(user.data())->User.Sid);
}

}  // namespace

SecurityValue::SecurityValue(HKEY root, const std::string& key, const std::string& name)
    : root_(root), key_(key), name_(name) {
  Data descriptor;
  try {
    exists_ = RegistryKey(key, false, root).getValue(name, descriptor);
  } catch (const Win32Exception& failure) {
    if (failure.getCode() != ERROR_FILE_NOT_FOUND) throw;
  }
  if (exists_)
    read({descriptor.data(), descriptor.data() + descriptor.size()});
  else
    owner_ = group_ = getUserSid();
}

void SecurityValue::read(std::vector<BYTE> descriptor) {
  constexpr size_t kHeader = 20;
  if (descriptor.size() < kHeader || GetSecurityDescriptorLength(descriptor.data()) > descriptor.size())
    throw Win32Exception("SecurityValue " + name_, ERROR_INVALID_ACL, SourcePlace::here());
  PSID sid = nullptr;
  BOOL isDefault, isPresent;
  check(GetSecurityDescriptorOwner(descriptor.data(), &sid, &isDefault), "GetSecurityDescriptorOwner()");
  owner_ = copySid(sid);
  check(GetSecurityDescriptorGroup(descriptor.data(), &sid, &isDefault), "GetSecurityDescriptorGroup()");
  group_ = copySid(sid);

  PACL list = nullptr;
  check(GetSecurityDescriptorDacl(descriptor.data(), &isPresent, &list, &isDefault),
        "GetSecurityDescriptorDacl()");
  if (!isPresent || !list) return;
  for (DWORD i = 0; i < list->AceCount; ++i) {
    void* found;
    check(GetAce(list, i, &found), "GetAce()");
    auto entry = static_cast<ACCESS_ALLOWED_ACE*>(found);
    entries.push_back(
        {entry->Header.AceType, entry->Header.AceFlags, entry->Mask, copySid(&entry->SidStart)});
  }
}

void SecurityValue::write() const {
  size_t size = sizeof(ACL);
  for (const Entry& entry : entries) size += sizeof(ACCESS_ALLOWED_ACE) - sizeof(DWORD) + entry.sid.size();
  std::vector<BYTE> memory(size);
  auto list = reinterpret_cast<PACL>(memory.data());
  check(InitializeAcl(list, static_cast<DWORD>(size), ACL_REVISION), "InitializeAcl()");
  for (const Entry& entry : entries) {
    std::vector<BYTE> ace(sizeof(ACCESS_ALLOWED_ACE) - sizeof(DWORD) + entry.sid.size());
    ACE_HEADER header = {entry.type, entry.flags, static_cast<WORD>(ace.size())};
    memcpy(ace.data(), &header, sizeof header);
    memcpy(ace.data() + sizeof header, &entry.mask, sizeof entry.mask);
    memcpy(ace.data() + sizeof header + sizeof entry.mask, entry.sid.data(), entry.sid.size());
    check(AddAce(list, ACL_REVISION, 0xFFFFFFFF, ace.data(), static_cast<DWORD>(ace.size())), "AddAce()");
  }

  SECURITY_DESCRIPTOR descriptor;
  check(InitializeSecurityDescriptor(&descriptor, SECURITY_DESCRIPTOR_REVISION),
        "InitializeSecurityDescriptor()");
  auto sid = [](const Sid& bytes) { return bytes.empty() ? nullptr : const_cast<BYTE*>(bytes.data()); };
  check(SetSecurityDescriptorOwner(&descriptor, sid(owner_), FALSE), "SetSecurityDescriptorOwner()");
  check(SetSecurityDescriptorGroup(&descriptor, sid(group_), FALSE), "SetSecurityDescriptorGroup()");
  check(SetSecurityDescriptorDacl(&descriptor, TRUE, list, FALSE), "SetSecurityDescriptorDacl()");
  auto bytes = fill("MakeSelfRelativeSD()", [&](BYTE* piece, DWORD* needed) {
    return MakeSelfRelativeSD(&descriptor, piece, needed);
  });
  RegistryKey::secured(key_, root_).setValue(name_, Data(bytes.data(), bytes.size()));
}

SecurityValue::Sid getPrincipalSid(const std::string& principal) {
  static constexpr struct {
    const char* name;
    BYTE authority;
    DWORD first, second;  // 0: only one
  } kWellKnown[] = {{"administrators", 5, 32, 544}, {"power users", 5, 32, 547}, {"everyone", 1, 0, 0},
                    {"system", 5, 18, 0},           {"self", 5, 10, 0},          {"anonymous", 5, 7, 0},
                    {"interactive", 5, 4, 0}};
  for (const auto& [name, authority, first, second] : kWellKnown) {
    if (toLower(principal) != name) continue;
    SID_IDENTIFIER_AUTHORITY issuer = {{0, 0, 0, 0, 0, authority}};
    PSID sid;
    check(AllocateAndInitializeSid(&issuer, second ? 2 : 1, first, second, 0, 0, 0, 0, 0, 0, &sid),
          "AllocateAndInitializeSid()");
    SecurityValue::Sid copy = copySid(sid);
    FreeSid(sid);
    return copy;
  }
  char domain[256];
  return fill("LookupAccountNameA()", [&](BYTE* sid, DWORD* size) {
    DWORD domainSize = sizeof domain;
    SID_NAME_USE use;
    return LookupAccountNameA(nullptr, principal.c_str(), sid, size, domain, &domainSize, &use);
  });
}

}  // namespace kiv
