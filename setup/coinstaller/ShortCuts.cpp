/*
 * Makes Start menu shortcuts from the sections of an INF file and starts the system's own handling
 * of that file. addShortCuts launches the command, then createShortcutsFromSection reads each item
 * through readShortcut and readTarget and saves it with createShortcutLink. removeShortCuts only
 * launches a command. Failures inside the helpers are traced where they happen and come back as
 * false or an empty optional.
 */
#include "setup/coinstaller/ShortCuts.h"

#include <shlobj.h>
#include <winuser.h>

#include <cstdlib>

#include "framework/base/StringBuilder.h"
#include "framework/libraries/ComInitialize.h"
#include "setup/coinstaller/CInfIni.h"
#include "setup/coinstaller/Paths.h"
#include "setup/coinstaller/Process.h"
#include "setup/coinstaller/Text.h"
#include "setup/coinstaller/Trace.h"

namespace kiv {
namespace {

constexpr size_t kCommandSize = 1024, kShortcutSize = 520;

/// The command that runs a section of the file. False when there is no room for it.
bool makeCommand(const char* section, const std::string& infPath, std::string& command) {
  char shortPath[kPathSize];
  std::string path;
  DWORD length = GetShortPathNameA(infPath.c_str(), shortPath, sizeof shortPath);
  // On success the length excludes the closing zero; a buffer that is too small yields the size
  // needed, and a failure yields 0. So only a length between 1 and sizeof shortPath - 1 means that
  // the buffer holds a path.
  if (length > 0 && length < sizeof shortPath) {
    path = shortPath;
  } else {
    trace(kFailure, "Error obtaining Short Path Name -- attempting to recover");
    if (FAILED(formatText(path, kPathSize, "%s", infPath.c_str()))) {
      // addShortCuts and removeShortCuts return GetLastError() after a false from here, so the
      // error is set before leaving.
      SetLastError(ERROR_INSUFFICIENT_BUFFER);
      trace(kFailure, "Error copying buffer psNlsFile to psShortPath!");
      return false;
    }
    trace(kFlow, "Copied psNlsFile=%s to psShortPath=%s", infPath.c_str(), path.c_str());
  }
  return SUCCEEDED(formatText(command, kCommandSize, "RUNDLL32.EXE SETUPAPI.DLL,InstallHinfSection %s 132 %s",
                              section, path.c_str()));
}

std::string specialFolder(int folder) {
  // Starts out empty, so a call that writes nothing gives "" and not random bytes.
  char path[kPathSize] = "";
  SHGetSpecialFolderPathA(nullptr, path, folder, FALSE);
  return path;
}

/// A shortcut stays below the Programs folder, whatever its file says.
bool leadsUp(const std::string& path) {
  // The added "\" at both ends lets one search find ".." as the first, middle or last part: "..\x"
  // becomes "\..\x\" and is caught, while "a..b" becomes "\a..b\" and passes. Slashes are turned
  // first, as Windows takes them as separators too.
  std::string whole = '\\' + path + '\\';
  for (char& c : whole)
    if (c == '/') c = '\\';
  return whole.find("\\..\\") != whole.npos;
}

// The description that the link carries, and the full path of the .lnk file to write.
struct Shortcut {
  std::string title, file;
};

/// What a shortcut's section says about its file; none when something is missing.
std::optional<Shortcut> readShortcut(const CInfIni& inf, const std::string& section,
                                     const std::string& programs) {
  // Values count from 1, as field 0 is the key itself.
  auto name = inf.getField(section, "Name", 1), folder = inf.getField(section, "SubDir", 1);
  if (!name || !folder) return std::nullopt;
  Shortcut shortcut{*name, ""};
  HRESULT code = formatText(shortcut.file, kShortcutSize, "%s\\%s\\%s.lnk", programs.c_str(), folder->c_str(),
                            name->c_str());
  // Folder and name are checked together, since either could hold a "..". A path cut at
  // kShortcutSize is refused as well, or the link would land under another name.
  if (SUCCEEDED(code) && !leadsUp(*folder + '\\' + *name)) return shortcut;
  trace(kFailure, "%s is no place for a shortcut", shortcut.file.c_str());
  return std::nullopt;
}

/// The file that a shortcut leads to; none when its section does not say it in three parts.
std::optional<std::string> readTarget(const CInfIni& inf, const std::string& section) {
  auto base = inf.getField(section, "CmdLine", 1), folder = inf.getField(section, "CmdLine", 2),
       file = inf.getField(section, "CmdLine", 3);
  if (!base || !folder || !file) {
    trace(kFlow, "Not enough data to create shortcut. It should be three parameters in CmdLine key");
    return std::nullopt;
  }
  // A base that is still a number was not replaced by a folder: "16422" gives 16422 and is looked
  // up here. For "C:\Tools" atoi gives 0, and the text is used as it stands.
  if (int directoryId = atoi(base->c_str())) {
    trace(kFlow, "Setup API could not resolve DIRID %s. Do it manually.", base->c_str());
    base = specialFolder(transformDirIdIntoCSIDL(directoryId));
  }
  std::string target;
  HRESULT code = formatText(target, kPathSize, "%s\\%s\\%s", base->c_str(), folder->c_str(), file->c_str());
  trace(kFlow, "Command line for shortcut is %s", target.c_str());
  // A target that was cut to fit would point to some other file, so it counts as none.
  return SUCCEEDED(code) ? std::optional(target) : std::nullopt;
}

// Passes the outcome on as a bool, so that steps can be chained with || and stop at the first
// failure, which is traced by its name.
bool worked(HRESULT code, const char* step) {
  if (FAILED(code)) trace(kFailure, "Failed in %s", step);
  return SUCCEEDED(code);
}

bool saveLink(const std::string& title, const std::string& shortcutFile, const std::string& target,
              const std::string& arguments) {
  // Declared before both pointers, so it is destroyed after them: interfaces have to be released
  // while COM is still initialized.
  ComForThread com;
  void* object = nullptr;
  if (!worked(CoCreateInstance(CLSID_ShellLink, nullptr, CLSCTX_INPROC_SERVER, IID_IShellLinkA, &object),
              "CoCreateInstance"))
    return false;
  ComPointer link(static_cast<IShellLinkA*>(object));
  if (!worked(link->QueryInterface(IID_IPersistFile, &object), "pShLink->QueryInterface")) return false;
  ComPointer file(static_cast<IPersistFile*>(object));
  if (!worked(link->SetPath(target.c_str()), "pShLink->SetPath") ||
      !worked(link->SetArguments(arguments.c_str()), "pShLink->SetArguments") ||
      !worked(link->SetDescription(title.c_str()), "pShLink->SetDescription"))
    return false;
  // Saving does not make folders, so the parent has to exist by now. It is made only after the
  // link accepted all its values, which leaves no empty folder behind when one was refused.
  createNestedDirectory(parentOf(shortcutFile));
  bool fits = shortcutFile.size() < kPathSize;  // as a wide text
  // A path that is too long never reaches Save; it is traced as a failure of this step.
  return worked(fits ? file->Save(toWideString(shortcutFile).c_str(), TRUE) : E_INVALIDARG, "ppf->Save");
}

}  // namespace

DWORD addShortCuts(const std::string& infPath) {
  trace(kFlow, "Begin addShortCuts( %s )", infPath.c_str());
  DWORD result = NO_ERROR;
  std::string command;
  if (makeCommand("DefaultInstall", infPath, command)) {
    trace(kFlow, "Calling Command: %s", command.c_str());
    // A failed launch is only traced. The shortcuts are made either way, and the result stays
    // NO_ERROR.
    if (!runApp(command, false)) trace(kFailure, "Calling %s failed to launch", command.c_str());
    createShortcutsFromSection(infPath, "DefaultInstall");
  } else {
    result = GetLastError();
  }
  trace(kFlow, "End addShortCuts( %s ) - returning %u", infPath.c_str(), result);
  return result;
}

DWORD removeShortCuts(const std::string& infPath) {
  trace(kFlow, "Begin removeShortCuts( %s )", infPath.c_str());
  constexpr UINT kLastFailure = 32;
  DWORD result = NO_ERROR;
  std::string command;
  if (!makeCommand("DefaultUnInstall", infPath, command)) {
    result = GetLastError();
  } else if (WinExec(command.c_str(), SW_HIDE) <= kLastFailure) {
    // Unlike in addShortCuts, a failed launch counts in the result. The error is read before
    // trace() is called.
    result = GetLastError();
    trace(kFailure, "Call to WinExec Fails in removeShortCuts");
  }
  trace(kFlow, "End removeShortCuts( %s ) - returning %u", infPath.c_str(), result);
  return result;
}

bool createShortcutsFromSection(const std::string& infPath, const std::string& section) {
  trace(kFlow, "createShortcutsFromSection(char *psInfFile=%s, char *psSectionName=%s) - ENTRY",
        infPath.c_str(), section.c_str());
  // Only a failed createShortcutLink turns this false; shortcuts that exist already leave it true.
  bool areMade = true;
  if (doesShortcutExist(infPath, section)) {
    trace(kFlow, "Shortcuts already exist. Exit.");
  } else if (doesFileExist(infPath)) {
    CInfIni inf(infPath);
    int count = static_cast<int>(inf.getNumFields(section, "ProfileItems"));
    trace(kFlow, "Total %u section to proceed", static_cast<unsigned>(count));
    std::string programs = specialFolder(CSIDL_COMMON_PROGRAMS);
    trace(kFlow, "Get Start/Programs location: %s", programs.c_str());
    // Runs from 1 up to and including count, because field 0 is the key: three items are fields 1,
    // 2 and 3.
    for (int i = 1; i <= count; ++i) {
      std::string item = inf.getField(section, "ProfileItems", i).value_or("");
      auto shortcut = readShortcut(inf, item, programs);
      auto target = shortcut ? readTarget(inf, item) : std::nullopt;
      // An incomplete item is skipped and the next ones still get their turn.
      if (!target) continue;
      trace(kFlow, "Will create shortcut file %s", shortcut->file.c_str());
      // &= calls the function even after an earlier failure, which && would not do, so one bad
      // item does not cost the others.
      areMade &= createShortcutLink(shortcut->title, shortcut->file, *target, "");
    }
  }
  trace(kFlow, "createShortcutsFromSection() returning %u - EXIT", unsigned{areMade});
  return areMade;
}

// The first item stands for the whole section. If the INF file, that item or a field of its
// section is missing, the answer is false, and createShortcutsFromSection goes on to read the list
// itself.
bool doesShortcutExist(const std::string& infPath, const std::string& section) {
  trace(kFlow, "doesShortcutExist(char *psInfFile=%s, char *psSectionName=%s) - ENTRY", infPath.c_str(),
        section.c_str());
  bool exists = false;
  if (doesFileExist(infPath)) {
    CInfIni inf(infPath);
    auto first = inf.getField(section, "ProfileItems", 1);
    auto shortcut = first ? readShortcut(inf, *first, specialFolder(CSIDL_COMMON_PROGRAMS)) : std::nullopt;
    if (shortcut) {
      trace(kFlow, "Check for first shortcut: %s", shortcut->file.c_str());
      exists = doesFileExist(shortcut->file);
    }
  }
  trace(kFlow, "doesShortcutExist() returning %u - EXIT", unsigned{exists});
  return exists;
}

bool createShortcutLink(const std::string& title, const std::string& shortcutFile, const std::string& target,
                        const std::string& arguments) {
  trace(kFlow,
        "createShortcutLink(char *psShortcutTitle=%s, char *psShortcutFile=%s, char *psExeName=%s, "
        "char *psParameters=%s) - ENTRY",
        title.c_str(), shortcutFile.c_str(), target.c_str(), arguments.c_str());
  // All the work is in saveLink, so that its many early returns still pass the closing trace line.
  bool isMade = saveLink(title, shortcutFile, target, arguments);
  trace(kFlow, "createShortcutLink() returning %u - EXIT", unsigned{isMade});
  return isMade;
}

int transformDirIdIntoCSIDL(int directoryId) {
  trace(kFlow, "transformDirIdIntoCSIDL(int iDirId=%u) - ENTRY", static_cast<unsigned>(directoryId));
  constexpr struct {
    int directoryId, folder;
  } kFolders[] = {{10, CSIDL_WINDOWS},
                  {11, CSIDL_SYSTEM},
                  {16409, CSIDL_COMMON_DESKTOPDIRECTORY},
                  {16422, CSIDL_PROGRAM_FILES}};
  // Stays in place when no row fits: 16422 gives CSIDL_PROGRAM_FILES, while 99, not in the table,
  // gives CSIDL_COMMON_PROGRAMS.
  int folder = CSIDL_COMMON_PROGRAMS;
  for (auto& known : kFolders)
    if (known.directoryId == directoryId) folder = known.folder;
  trace(kFlow, "transformDirIdIntoCSIDL() returning %u - EXIT", static_cast<unsigned>(folder));
  return folder;
}

}  // namespace kiv
