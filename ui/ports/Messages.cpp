#include "ui/ports/Messages.h"

namespace kiv {

void showMessage(HWND owner, UINT text, UINT caption, UINT type) {
  CString texts[2];
  texts[0].LoadString(text);
  texts[1].LoadString(caption);
  MessageBoxA(owner, texts[0], texts[1], type);
}

}  // namespace kiv
