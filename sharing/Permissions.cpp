#include "sharing/Permissions.h"

#include <aclapi.h>

#include "framework/base/Exception.h"
#include "sharing/SecurityValue.h"

namespace kiv {
namespace {

using Entry = SecurityValue::Entry;

constexpr DWORD kExecute = 1;
constexpr DWORD kAnyPlace = kAllComRights & ~kExecute;

/// What a value begins with that nobody has written yet: it replaces the system's own rules.
struct Default {
  const char* principal;
  DWORD rights;
};

constexpr Default kMachineLaunch[] = {{"Administrators", kAllComRights},
                                      {"Offer Remote Assistance Helpers", kAllComRights},
                                      {"Everyone", 0x0B}};
constexpr Default kLaunch[] = {
    {"SYSTEM", kAllComRights}, {"Administrators", kAllComRights}, {"Interactive", kAllComRights}};
constexpr Default kAccess[] = {{"SYSTEM", 0x03}, {"SELF", 0x07}};

/// Takes rights from an entry, and answers whether it has none left.
bool withdraw(Entry& entry, DWORD rights) {
  entry.mask &= ~rights;
  if (entry.mask & kAnyPlace) entry.mask |= kExecute;
  return (entry.mask & 0xFFFF) == 0;
}

template <class Defaults>
int change(HKEY root, const std::string& key, const char* name, const Defaults& defaults,
           const std::string& principal, bool set, bool permit, DWORD rights) {
  // An unknown principal, on this computer or in the defaults, changes nothing.
  return guard([&] {
    SecurityValue value(root, key, name);
    if (!value.exists() && !set) return;
    if (!value.exists())
      for (const Default& entry : defaults)
        value.entries.push_back({ACCESS_ALLOWED_ACE_TYPE, 0, entry.rights, getPrincipalSid(entry.principal)});

    SecurityValue::Sid sid = getPrincipalSid(principal);
    BYTE type = permit ? ACCESS_ALLOWED_ACE_TYPE : ACCESS_DENIED_ACE_TYPE;
    bool isNew = !value.exists();
    size_t removed = std::erase_if(value.entries, [&](Entry& entry) {
      if (isNew || entry.sid != sid || (entry.mask & 0xFFFF) == 0) return false;
      return !set || entry.type == type || withdraw(entry, rights);
    });
    if (!set && removed == 0) return;
    if (set) {
      Entry entry = {type, 0, rights, sid};
      value.entries.insert(permit ? value.entries.end() : value.entries.begin(), entry);
    }
    value.write();
  });
}

std::string getApplicationKey(const std::string& appId) {
  return appId.starts_with("{") ? "APPID\\" + appId : "APPID\\{" + appId + "}";
}

}  // namespace

int changeMachineLaunchRestriction(const std::string& principal, bool set, bool permit, DWORD rights) {
  return change(HKEY_LOCAL_MACHINE, "Software\\Microsoft\\Ole", "MachineLaunchRestriction", kMachineLaunch,
                principal, set, permit, rights);
}

int changeAppIdLaunchPermission(const std::string& appId, const std::string& principal, bool set, bool permit,
                                DWORD rights) {
  return change(HKEY_CLASSES_ROOT, getApplicationKey(appId), "LaunchPermission", kLaunch, principal, set,
                permit, rights);
}

int changeAppIdAccessPermission(const std::string& appId, const std::string& principal, bool set, bool permit,
                                DWORD rights) {
  return change(HKEY_CLASSES_ROOT, getApplicationKey(appId), "AccessPermission", kAccess, principal, set,
                permit, rights);
}

}  // namespace kiv
