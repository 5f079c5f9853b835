#pragma once
#include "ui/util/shell/ShortcutCreation.h"

namespace kiv {

/// Puts a shortcut to a program, or a folder, on the desktop. Answers as ShortcutCreation does.
/// No window needs it by now.
inline HRESULT CreateDesktopShortcut(const CString& target, const CString& arguments, const CString& name,
                                     const CString& iconFile, int iconIndex, bool hasIcon, bool isFolder) {
  return ShortcutCreation().CreateShortcut(target, arguments, name, iconFile, iconIndex, hasIcon, isFolder,
                                           ShortcutCreation::kDesktop);
}

}  // namespace kiv
