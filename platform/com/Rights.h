#pragma once
#include <sys/types.h>

#include "platform/include/unknwn.h"

namespace platform {

// Who may do what with a class. Administrators may everything, and before NT everybody. Others need each of
// these lists, where it exists:
//
//   HKLM\Software\Microsoft\Ole    MachineLaunchRestriction    to start any class, or get an object of it
//   HKCR\AppId\{the class's}       LaunchPermission            ... this one
//                                  AccessPermission            to use its objects
//
// Without lists a class is for local users, and its objects for whoever the server admits: with
// CoInitializeSecurity everybody, without it only the server's own user.

bool mayStartClass(REFCLSID clsid, uid_t user, bool isRemote);
/// Of a class that this process serves; its own user may.
bool mayUseClass(REFCLSID clsid, uid_t user, bool isRemote);

/// Before NT there are no users.
bool hasUsers();

/// Whose calls this thread serves, for CoQueryClientBlanket. A thread has one at a time.
class ServedAccount {
public:
  explicit ServedAccount(uid_t user);
  ~ServedAccount();
  ServedAccount(const ServedAccount&) = delete;
};

}  // namespace platform
