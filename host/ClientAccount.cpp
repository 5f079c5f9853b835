#include "host/ClientAccount.h"

#include <lmaccess.h>
#include <objbase.h>

namespace kiv {
namespace {

bool isAdministrator(const std::u16string& account) {
  const std::u16string user = account.substr(account.find(u'\\') + 1);
  BYTE* record = nullptr;
  if (NetUserGetInfo(nullptr, user.c_str(), 1, &record) != NERR_Success) return false;
  const bool isOne = reinterpret_cast<const USER_INFO_1*>(record)->usri1_priv == USER_PRIV_ADMIN;
  NetApiBufferFree(record);
  return isOne;
}

}  // namespace

ClientAccount ClientAccount::ofCaller() {
  ClientAccount account;
  DWORD authentication = RPC_C_AUTHN_NONE;
  RPC_AUTHZ_HANDLE name = nullptr;
  if (FAILED(CoQueryClientBlanket(&authentication, nullptr, nullptr, nullptr, nullptr, &name, nullptr)) ||
      authentication != RPC_C_AUTHN_WINNT || !name)
    return account;
  account.name_ = static_cast<const WCHAR*>(name);
  account.isAdministrator_ = isAdministrator(account.name_);
  return account;
}

}  // namespace kiv
