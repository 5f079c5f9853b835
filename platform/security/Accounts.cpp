// Who is who on this computer.

#include "platform/security/Accounts.h"

#include <pwd.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <sstream>
#include <string>

#include "platform/base/Object.h"
#include "platform/base/Root.h"
#include "platform/include/lmaccess.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

struct Account {
  std::string name;
  DWORD number;
  SID_NAME_USE use;
  uid_t user = static_cast<uid_t>(-1);  // none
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
  if (name == "administrator") return {name, kAdministrator, SidTypeUser, 0};
  std::istringstream accounts(computerSetting("accounts", "Guest,Offer Remote Assistance Helpers"));
  DWORD number = kFirstNamed;
  for (std::string account; std::getline(accounts, account, ','); ++number) {
    if (foldCase(account) != name) continue;
    return name == "guest" ? Account{account, kGuest, SidTypeUser} : Account{account, number, SidTypeAlias};
  }
  char texts[4096];
  passwd entry, *user = nullptr;
  getpwnam_r(toUtf8(wanted).c_str(), &entry, texts, sizeof texts, &user);
  if (!user) return {name, 0, SidTypeUser};
  return {name, numberOfUser(user->pw_uid), SidTypeUser, user->pw_uid};
}

}  // namespace

AccountSid platform::sidOfUser(uid_t user) {
  return AccountSid(numberOfUser(user));
}

std::string platform::nameOfUser(uid_t user) {
  char texts[4096];
  passwd entry, *found = nullptr;
  getpwuid_r(user, &entry, texts, sizeof texts, &found);
  return found ? fromUtf8(found->pw_name) : std::to_string(user);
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

NET_API_STATUS WINAPI NetUserGetInfo(LPCWSTR computer, LPCWSTR user, DWORD level, LPBYTE* record) {
  if (!user || !record) return ERROR_INVALID_PARAMETER;
  if (level != 1) return ERROR_INVALID_LEVEL;
  if (computer && *computer) return RPC_S_SERVER_UNAVAILABLE;
  const Account account = find(fromUtf16(user));
  if (!account.number || account.use != SidTypeUser) return NERR_UserNotFound;
  struct Piece : USER_INFO_1 {
    WCHAR name[256], nothing;
  };
  auto* piece = static_cast<Piece*>(std::calloc(1, sizeof(Piece)));
  if (!piece) return ERROR_NOT_ENOUGH_MEMORY;
  toUtf16(account.name).copy(piece->name, std::size(piece->name) - 1);
  piece->usri1_name = piece->name;
  piece->usri1_priv = isAdministrator(account.user) ? USER_PRIV_ADMIN : USER_PRIV_USER;
  piece->usri1_home_dir = piece->usri1_comment = piece->usri1_script_path = &piece->nothing;
  *record = reinterpret_cast<LPBYTE>(static_cast<USER_INFO_1*>(piece));
  return NERR_Success;
}

NET_API_STATUS WINAPI NetApiBufferFree(LPVOID record) {
  std::free(record);
  return NERR_Success;
}
