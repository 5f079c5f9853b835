// Who is who on this computer.

#include "platform/security/Accounts.h"

#include <pwd.h>

#include <algorithm>
#include <cstring>
#include <sstream>
#include <string>

#include "platform/base/Object.h"
#include "platform/base/Root.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

struct Account {
  std::string name;
  DWORD number;
  SID_NAME_USE use;
};

constexpr DWORD kAdministrator = 500;
constexpr DWORD kGuest = 501;
constexpr DWORD kFirstNamed = 1000;
constexpr DWORD kFirstUser = 100'000;

DWORD numberOfUser(uid_t user) {
  return user == 0 ? kAdministrator : kFirstUser + user;
}

// Unknown names have the number 0.
Account find(std::string_view wanted) {
  std::string name = foldCase(wanted);
  if (name == "administrator") return {name, kAdministrator, SidTypeUser};
  std::istringstream accounts(computerSetting("accounts", "Guest,Offer Remote Assistance Helpers"));
  DWORD number = kFirstNamed;
  for (std::string account; std::getline(accounts, account, ','); ++number) {
    if (foldCase(account) != name) continue;
    return name == "guest" ? Account{account, kGuest, SidTypeUser} : Account{account, number, SidTypeAlias};
  }
  char texts[4096];
  passwd entry, *user = nullptr;
  getpwnam_r(toUtf8(wanted).c_str(), &entry, texts, sizeof texts, &user);
  return {name, user ? numberOfUser(user->pw_uid) : 0, SidTypeUser};
}

}  // namespace

AccountSid platform::sidOfUser(uid_t user) {
  return AccountSid(numberOfUser(user));
}

BOOL WINAPI LookupAccountNameA(LPCSTR system, LPCSTR name, PSID sid, LPDWORD sidSize, LPSTR domain,
                               LPDWORD domainSize, SID_NAME_USE* use) {
  if (!name || !sidSize || !domainSize || !use) return fail(ERROR_INVALID_PARAMETER);
  if (system && *system) return fail(RPC_S_SERVER_UNAVAILABLE);
  Account account = find(name);
  if (!account.number) return fail(ERROR_NONE_MAPPED);
  char computer[MAX_COMPUTERNAME_LENGTH + 1];
  DWORD length = sizeof computer;
  GetComputerNameA(computer, &length);
  bool fits = sid && *sidSize >= sizeof(AccountSid) && domain && *domainSize > length;
  *sidSize = sizeof(AccountSid);
  *domainSize = length + !fits;
  if (!fits) return fail(ERROR_INSUFFICIENT_BUFFER);
  AccountSid found(account.number);
  std::memcpy(sid, &found, sizeof found);
  std::memcpy(domain, computer, length + 1);
  *use = account.use;
  return TRUE;
}

BOOL WINAPI OpenProcessToken(HANDLE process, DWORD, PHANDLE token) {
  if (process != GetCurrentProcess()) return fail(ERROR_INVALID_HANDLE);
  if (!token) return fail(ERROR_INVALID_PARAMETER);
  *token = publish(std::make_shared<Token>());
  return *token != nullptr;
}

BOOL WINAPI GetTokenInformation(HANDLE token, TOKEN_INFORMATION_CLASS what, LPVOID information, DWORD size,
                                LPDWORD needed) {
  if (!platform::find<Token>(token)) return FALSE;
  if (what != TokenUser || !needed) return fail(ERROR_INVALID_PARAMETER);
  *needed = sizeof(TOKEN_USER) + sizeof(AccountSid);
  if (!information || size < *needed) return fail(ERROR_INSUFFICIENT_BUFFER);
  auto* user = static_cast<TOKEN_USER*>(information);
  AccountSid self = sidOfUser(geteuid());
  *user = {{user + 1, 0}};
  std::memcpy(user + 1, &self, sizeof self);
  return TRUE;
}
