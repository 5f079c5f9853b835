#pragma once
#include <afxwin.h>

namespace kiv {

/// Puts shortcuts and folders where people look for programs: for all users, or on Windows 98 for this one.
///
///   ShortcutCreation().CreateShortcut(program, "/T=100", "Status Monitor", program, 1, true, false,
///                                     ShortcutCreation::kDesktop);
class ShortcutCreation {
public:
  enum Location { kDesktop = 1, kPrograms, kStartMenu };

  virtual ~ShortcutCreation() = default;

  /// Makes "name.lnk", in place of an older one, or a folder of that name. The sub-folder must be there. A name that
  /// has ".lnk" anywhere in it is taken as it is, and any other location is the root of the drive. Answers 0 or what
  /// has gone wrong: for a folder -1, for a shortcut the code of COM.
  HRESULT CreateShortcut(const CString& target, const CString& arguments, const CString& name,
                         const CString& iconFile, int iconIndex, bool hasIcon, bool isFolder, int location,
                         const CString& subFolder = "");

private:
  CString findFolder(int location);
  bool read(HKEY root, const char* value, CString& path);

  bool hasFailed_ = false;  // a look-up: then the next ones ask for the user's own folder, too
};

}  // namespace kiv
