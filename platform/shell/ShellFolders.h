#pragma once
// The folders that people know: Desktop, Start Menu and its Programs, each one's own and those of all users. Where they
// lie depends on the Windows version:
//
//                    98                     NT 4.0                          later
//   own              C:\WINDOWS             C:\WINDOWS\Profiles\NAME        C:\Documents and Settings\NAME
//   all users'       C:\WINDOWS\All Users   C:\WINDOWS\Profiles\All Users   C:\Documents and Settings\All Users

#include <string>

namespace platform {

/// By its CSIDL_ number; empty for others than these.
std::string shellFolder(int number);

/// Whether another user has made this one's folder, to have his desktop and menus. Says so on the terminal, once.
bool isProfilePlanted();

/// For a registry that is made now: the entries of the key "Shell Folders", which has this id, as SQL. Makes the
/// folders, too, so that each place in the registry is there.
std::string makeShellFolders(bool forAllUsers, int key);

}  // namespace platform
