#pragma once
// The Start menu's entries of a printer, as its shortcut INF lists them:
//
//   [DefaultInstall]
//   ProfileItems=One                      the names of their sections
//   [One]
//   Name=Status                           P\Vorn 580\Status.lnk, P being everybody's Programs folder
//   SubDir="Vorn 580"
//   CmdLine=16422,Vendor,tool.exe         points to C:\Program Files\Vendor\tool.exe
//
// All else in that file is the system's to do, which is started for it.

#include <windows.h>

#include <string>

namespace kiv {

/// Has the system run the section "DefaultInstall", without waiting, and makes its shortcuts. Answers 0 or an error.
DWORD addShortCuts(const std::string& infPath);
/// Has the system run the section "DefaultUnInstall", without waiting.
DWORD removeShortCuts(const std::string& infPath);

/// False when one could not be made; the others are there then. When the first one exists already, nothing is made: its
/// user may have removed the others.
bool createShortcutsFromSection(const std::string& infPath, const std::string& section);
bool doesShortcutExist(const std::string& infPath, const std::string& section);

/// Makes the folders that the shortcut needs, too.
bool createShortcutLink(const std::string& title, const std::string& shortcutFile, const std::string& target,
                        const std::string& arguments);

/// The shell's folder for a directory id of INF files; everybody's Programs folder for an unknown one.
int transformDirIdIntoCSIDL(int directoryId);

}  // namespace kiv
