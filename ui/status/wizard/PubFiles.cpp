/*
 * Copies the printer's additional files to the computer and puts the user guide into the start
 * menu. Each copy works out a target and then one source from the preload file, the disc or the
 * folder an installer has left; the order of these differs from file to file. A source that does
 * not exist ends the copy without an error, so callers learn of it only from the log. The shortcut
 * depends on the guide's copy and has to be made after it.
 */
#include "ui/status/wizard/PubFiles.h"

#include <fileapi.h>

#include <cstdlib>

#include "ui/status/centre/StatusLibrary.h"
#include "ui/status/resources/resource.h"
#include "ui/status/wizard/ProgramPlaces.h"
#include "ui/util/shell/ShortcutCreation.h"

namespace kiv {
namespace {

void log(const char* what, const CString& path) {
  shared().spy.OutputData(what);
  shared().spy.OutputData(path);
}

/// Ends in one "\"; empty stays empty.
CString asFolder(CString path) {
  if (!path.IsEmpty() && path.Right(1) != "\\") path += "\\";
  return path;
}

/// A value of the preload file that says something.
bool counts(const CString& value) {
  return !value.IsEmpty() && value != "0" && value != getOption("IDO_DEFAULTSTRING");
}

/// The folder may be new.
void copy(const CString& source, const CString& folder, const CString& name) {
  if (!FileExists(source)) return;
  // Fails harmlessly when the folder exists. It makes only the last level, so the parent has to be
  // there already.
  CreateDirectoryA(folder, nullptr);
  // FALSE lets the copy replace an existing file; callers that want to keep one check before they
  // come here.
  CopyFileA(source, folder + name, FALSE);
}

}  // namespace

CString PubFiles::getInstallRoot() {
  return asFolder(settings_.GetAnyRegKeyValue(getOption("IDO_INSTALL_ROOT_DIR"),
                                              getOption("IDO_INSTALL_ROOT_DIR_KEYNAME")));
}

CString PubFiles::getPreloaded(const char* section, const CString& key) {
  // Without a key the preload file is not asked, and the empty answer sends the caller on to its
  // other sources.
  return key.IsEmpty() ? key : settings_.GetPreloadCustomValue(getOption(section), key);
}

void PubFiles::CopyPubFiles(const CString& name, bool hasLanguageFolder, const CString& preloadKey) {
  shared().spy.OutputData("CInstallBackendWizardSheet::CopyPubFiles()");
  char system[MAX_PATH];
  GetSystemDirectoryA(system, sizeof system);
  const CString folder = asFolder(CString(system) + "\\" + getOption("IDO_TSA_EXECUTABLENAME_PATH"));
  log("filePath ==", folder + name);
  if (FileExists(folder + name)) return;

  CString source;
  // The value is a folder: "C:\Given" becomes "C:\Given\vrkatele.ini". Once it counts, disc and
  // install root are not tried, even if the file is missing there.
  if (const CString preloaded = getPreloaded("IDO_SECTIONNAME", preloadKey); counts(preloaded)) {
    source = asFolder(preloaded) + name;
    log("filePathInCD == (Pre-load)", source);
  } else {
    const CString relative = "pubs\\" + (hasLanguageFolder ? asFolder(language_) : CString()) + name;
    const bool isOnDisc = !disc_.IsEmpty() && FileExists(disc_ + relative);
    // The disc is chosen only when it really has the file; otherwise the same relative path is
    // used below the install root. With neither, source stays empty and copy does nothing.
    if (const CString root = isOnDisc ? disc_ : getInstallRoot(); !root.IsEmpty()) {
      source = root + relative;
      log("filePathInCD (for copy) ==", source);
    }
  }
  copy(source, folder, name);
  log("filePathInCD ==", source);
}

void PubFiles::CopyZunoXmlFile() {
  const CString programs = GetProgramFilesDir(), name = getOption("IDO_ZUNO_XML_FILE_NAME");
  if (programs.IsEmpty()) return;
  CString source;
  // Here the preload file comes last, and only when no install root is known: the root is taken
  // without looking whether it has the file.
  if (!disc_.IsEmpty() && FileExists(disc_ + "pubs\\" + name))
    source = disc_ + "pubs\\" + name;
  else if (const CString root = getInstallRoot(); !root.IsEmpty())
    source = root + "pubs\\" + name;
  else if (const CString folder =
               getPreloaded("IDO_SECTIONNAME", getOption("IDO_PLC_KEYNAME_ZUNOXMLFILEPATH"));
           counts(folder))
    source = asFolder(folder) + name;
  const CString folder = programs + "\\" + getOption("IDO_ZUNO_XMLFILE_DESTFOLDER") + "\\";
  log("strFilePath == (Zuno XML File)", source);
  log("strDest == (Zuno XML File)", folder + name);
  // There is no earlier check of the target, so unlike the other files this one is replaced each
  // time.
  copy(source, folder, name);
}

void PubFiles::CopyOwnUserGuide() {
  const CString programs = GetProgramFilesDir(), name = getOption("IDO_OWN_USERGUIDE_NAME");
  if (programs.IsEmpty()) return;
  const CString folder = programs + "\\" + getOption("IDO_OWN_USERGUIDE_DIRNAME") + "\\";
  log("Dest Path for User Guide", folder + name);
  if (FileExists(folder + name)) return;

  const CString preloaded =
      getPreloaded("IDO_PLC_SECTION_NAME", getOption("IDO_PRELOAD_USER_GUIDE_KEY_NAME"));
  // Broader than counts(): a "0" has to get into this branch, where it means that no guide is
  // wanted. An empty or default value goes on to the disc instead.
  const bool isPreloaded = !preloaded.IsEmpty() && preloaded != getOption("IDO_DEFAULTSTRING");
  if (isPreloaded) {
    shared().spy.OutputData("Preload  file found");
    if (!counts(preloaded) || preloaded == getOption("IDO_NULLSTRING")) return;  // there is to be none
    log("Got correct key in Preload  file", preloaded);
    // The value is the whole path of a file, which may have another name; the copy gets the name
    // from the options.
    copy(preloaded, folder, name);
  } else if (!disc_.IsEmpty()) {
    const CString source = disc_ + "pubs\\" + asFolder(language_) + name;
    log("Install other than preload and source path", source);
    copy(source, folder, name);
  }
}

void PubFiles::CreateUserGuideShortcut() {
  const char* variable = std::getenv("ProgramFiles");
  // A variable that is set but empty counts as missing, and the registry is asked.
  const CString programs = variable && *variable ? CString(variable) : GetProgramFilesDir();
  if (programs.IsEmpty()) return;
  const CString folder = getOption("IDO_OWN_USERGUIDE_DIRNAME");
  const CString guide = programs + "\\" + folder + "\\" + getOption("IDO_OWN_USERGUIDE_NAME");
  log("create program group icon for User Guide)", guide);
  if (!FileExists(guide)) return;
  shared().spy.OutputData("User Guide file has been found");
  ShortcutCreation shortcuts;
  // The first call names no program, only the group; the second puts the guide's link into that
  // group.
  shortcuts.CreateShortcut("", "", folder, "", 0, false, true, ShortcutCreation::kPrograms);
  shortcuts.CreateShortcut(guide, " ", getText(IDS_USER_GUIDE), " ", 0, false, false,
                           ShortcutCreation::kPrograms, folder);
}

}  // namespace kiv
