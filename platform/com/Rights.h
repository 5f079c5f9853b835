#pragma once
#include <sys/types.h>

#include <string>

#include "platform/include/unknwn.h"

namespace platform {

/// Who may use the classes that this process serves. Its own user and the administrators always may, and before
/// NT everybody. Others need each of these lists, where it exists:
///
///   HKLM\Software\Microsoft\Ole    MachineLaunchRestriction    whether classes may be used at all
///   HKCR\AppId\{the class's}       LaunchPermission            ... this one
///                                  AccessPermission            ... its objects
///
/// Without lists the classes are for local users, and their objects for whoever the server admits: with
/// CoInitializeSecurity everybody, without it nobody.
bool mayUseClass(REFCLSID clsid, uid_t user, bool isRemote);

/// Root, and the owner of the computer in that folder.
bool isAdministratorOf(const std::string& computer, uid_t user);

/// Before NT there are no users.
bool hasUsers();

}  // namespace platform
