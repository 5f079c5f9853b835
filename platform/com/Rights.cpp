/*
 * Decides by access lists in the registry whether a user may start a class or use its objects, and
 * tells a server who is calling it. The two decisions fetch a list with readList and have allows
 * search it for the caller; using a class also takes the right to start it. CoInitializeSecurity
 * sets a flag for the whole process, which counts where a class has no access list. The caller's
 * identity is kept per thread: a ServedAccount sets it for its own lifetime, and
 * CoQueryClientBlanket reports it.
 */
#include "platform/com/Rights.h"

#include <atomic>
#include <cstring>
#include <optional>

#include "platform/base/Root.h"
#include "platform/com/ClassNames.h"
#include "platform/include/objbase.h"
#include "platform/include/winreg.h"
#include "platform/security/AccessList.h"
#include "platform/security/Accounts.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

// Goes from false to true once and stays so; mayUseClass reads it when there is no
// AccessPermission.
std::atomic<bool> isOpen = false;
thread_local std::optional<uid_t> servedUser;

enum Right : DWORD { kExecute = 1, kUseHere = 2, kUseFromAfar = 4, kStartHere = 8, kStartFromAfar = 16 };
constexpr DWORD kAll = 31;

/// A list that was written before the other rights existed has the first alone, and means all.
DWORD rightsOf(DWORD mask) {
  // Mask 1 becomes 31, while 3 stays 3: a second right shows that the list knows the others, and
  // then each counts for itself.
  return (mask & kAll) == kExecute ? kAll : mask;
}

constexpr SID kEveryone = {1, 1, SECURITY_WORLD_SID_AUTHORITY, {SECURITY_WORLD_RID}};
constexpr SID kInteractive = {1, 1, SECURITY_NT_AUTHORITY, {4}};

struct Caller {
  AccountSid account;
  bool isRemote;

  bool isNamedBy(const ACE_HEADER& entry) const {
    // The entry's header and its mask, 4 bytes each, come before the SID.
    constexpr size_t kBefore = 8;
    auto* sid = reinterpret_cast<const BYTE*>(&entry) + kBefore;
    auto is = [&](auto& known) {
      // The size is compared first, so that a short entry is not read beyond its end.
      return entry.AceSize >= kBefore + sizeof known && std::memcmp(sid, &known, sizeof known) == 0;
    };
    // Interactive stands for local users, so an entry for it says nothing about a remote caller.
    return is(account) || is(kEveryone) || (!isRemote && is(kInteractive));
  }
};

/// What a list says in its stored form, whose parts lie where it says. The first entry for the caller decides.
bool allows(const std::string& descriptor, Right right, const Caller& caller) {
  constexpr size_t kHeader = 20, kListAt = 16;
  uint32_t offset = 0;
  // Also the way out for the empty text with which readList reports a failed read: it denies.
  if (descriptor.size() < kHeader) return false;
  std::memcpy(&offset, descriptor.data() + kListAt, sizeof offset);
  // A descriptor without a list sets no limits, unlike a list without entries, which admits
  // nobody.
  if (offset == 0) return true;
  // The offset comes from stored data. In a descriptor of 200 bytes an offset of 196 is refused,
  // as the list's own header would not fit behind it.
  if (offset % 4 || offset + sizeof(ACL) > descriptor.size()) return false;
  auto* list = reinterpret_cast<const ACL*>(descriptor.data() + offset);
  if (list->AclSize > descriptor.size() - offset) return false;
  for (DWORD i = 0; i < list->AceCount; ++i) {
    const ACE_HEADER* entry = entryAt(list, i);
    DWORD mask = 0;
    // A malformed entry ends the search with a denial, even if a later one would have allowed the
    // caller.
    if (!entry || entry->AceSize < sizeof *entry + sizeof mask) return false;
    std::memcpy(&mask, entry + 1, sizeof mask);
    // An entry that names the caller but lacks this right is passed over. The first that has both
    // decides, so a denial must stand before the allowance it limits.
    if (caller.isNamedBy(*entry) && (rightsOf(mask) & right))
      return entry->AceType == ACCESS_ALLOWED_ACE_TYPE;
  }
  return false;
}

std::string applicationOf(REFCLSID clsid) {
  return "AppId\\" + classText("CLSID\\" + textOf(clsid), "AppId");
}

// Keeps "no such list" apart from "a list that cannot be read". The first is nullopt and leaves
// the caller to its default; the second is an empty text, which allows refuses. A value of more
// than 65536 bytes ends as the second.
std::optional<std::string> readList(HKEY root, const std::string& path, const char* name) {
  HKEY key;
  if (RegOpenKeyExA(root, path.c_str(), 0, KEY_READ, &key) != ERROR_SUCCESS) return std::nullopt;
  std::string list(65536, '\0');
  auto size = static_cast<DWORD>(list.size());
  LONG code = RegQueryValueExA(key, name, nullptr, nullptr, reinterpret_cast<BYTE*>(list.data()), &size);
  RegCloseKey(key);
  if (code == ERROR_FILE_NOT_FOUND) return std::nullopt;
  list.resize(code == ERROR_SUCCESS ? size : 0);
  return list;
}

}  // namespace

bool hasUsers() {
  OSVERSIONINFOA version{};
  version.dwOSVersionInfoSize = sizeof version;
  // If the version cannot be told, users are assumed to exist, so the checks stay on.
  return !GetVersionExA(&version) || version.dwPlatformId == VER_PLATFORM_WIN32_NT;
}

bool mayStartClass(REFCLSID clsid, uid_t user, bool isRemote) {
  if (!hasUsers() || isAdministrator(user)) return true;
  auto allowsStart = [&](const std::optional<std::string>& list) {
    // A missing list admits local users alone. As both lists are asked, a remote caller needs both
    // to exist and to allow it.
    return list ? allows(*list, isRemote ? kStartFromAfar : kStartHere, {sidOfUser(user), isRemote})
                : !isRemote;
  };
  return allowsStart(readList(HKEY_LOCAL_MACHINE, "Software\\Microsoft\\Ole", "MachineLaunchRestriction")) &&
         allowsStart(readList(HKEY_CLASSES_ROOT, applicationOf(clsid), "LaunchPermission"));
}

bool mayUseClass(REFCLSID clsid, uid_t user, bool isRemote) {
  if (user == geteuid() || !hasUsers() || isAdministrator(user)) return true;
  auto list = readList(HKEY_CLASSES_ROOT, applicationOf(clsid), "AccessPermission");
  // An AccessPermission, where it exists, replaces the flag of CoInitializeSecurity: a user it
  // does not name stays out even when the server admits everybody.
  return mayStartClass(clsid, user, isRemote) &&
         (list ? allows(*list, isRemote ? kUseFromAfar : kUseHere, {sidOfUser(user), isRemote})
               : isOpen.load());
}

ServedAccount::ServedAccount(uid_t user) {
  servedUser = user;
}

ServedAccount::~ServedAccount() {
  // Clears the user instead of restoring an earlier one, so these objects must not be nested on a
  // thread.
  servedUser.reset();
}

}  // namespace platform

using namespace platform;

// Users are known to each other by the kernel, whatever level of authentication or impersonation is asked for.
// Descriptors are not asked for: programs admit everybody, and the registry's lists hold for all.
HRESULT WINAPI CoInitializeSecurity(PSECURITY_DESCRIPTOR descriptor, LONG, SOLE_AUTHENTICATION_SERVICE*,
                                    void*, DWORD, DWORD, void*, DWORD, void*) {
  if (descriptor) return E_NOTIMPL;
  // The exchange lets exactly one call succeed, even when several threads try at once.
  return isOpen.exchange(true) ? RPC_E_TOO_LATE : S_OK;
}

HRESULT WINAPI CoQueryClientBlanket(DWORD* authentication, DWORD* authorization, LPWSTR* server,
                                    DWORD* authenticationLevel, DWORD* impersonationLevel,
                                    RPC_AUTHZ_HANDLE* client, DWORD* capabilities) {
  // The caller gets a pointer into this text and does not own it. It holds until the thread's next
  // query or its end.
  thread_local std::u16string account;
  char computer[MAX_COMPUTERNAME_LENGTH + 1];
  DWORD size = sizeof computer;
  // Outside a served call there is nobody to report.
  if (!servedUser) return RPC_E_CALL_COMPLETE;
  if (server) return E_NOTIMPL;
  const bool isKnown = hasUsers() && GetComputerNameA(computer, &size);
  // For user anna on computer PC this is PC\anna.
  if (isKnown) account = toUtf16(std::string(computer) + '\\' + nameOfUser(*servedUser));
  if (authentication) *authentication = isKnown ? RPC_C_AUTHN_WINNT : RPC_C_AUTHN_NONE;
  if (authorization) *authorization = RPC_C_AUTHZ_NONE;
  if (authenticationLevel)
    *authenticationLevel = isKnown ? RPC_C_AUTHN_LEVEL_CONNECT : RPC_C_AUTHN_LEVEL_NONE;
  if (impersonationLevel) *impersonationLevel = RPC_C_IMP_LEVEL_IDENTIFY;
  // A null name goes together with the authentication values for none, set above.
  if (client) *client = isKnown ? account.data() : nullptr;
  if (capabilities) *capabilities = EOAC_NONE;
  return S_OK;
}
