#include "ui/util/services/QnlMessageBox.h"

#include "ui/util/options/SettingsLibrary.h"

namespace kiv {

int QnlMessageBox(HWND owner, const char* text, const char* caption, UINT type) {
  SettingsLibrary library;
  library.findOrTell();
  constexpr UINT kLanguage = 8003;
  const CString language = library.getString(kLanguage);
  if (language == "hebrew" || language == "arabic") type |= MB_RTLREADING | MB_RIGHT;
  return MessageBoxA(owner, text, caption, type);
}

}  // namespace kiv
