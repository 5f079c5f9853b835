// The keys of dialogs, in each kind of control.

#include <gtest/gtest.h>

#include <atomic>
#include <string>

#include "platform/computer/Desk.h"
#include "platform/gui/dialogs/TestDialog.h"
#include "platform/include/commctrl.h"

using namespace platform;

namespace {

constexpr int kFirst = 100;
// Focus is kept per thread, so the test cannot ask for it directly: these messages let the handler
// set and read it on the dialog's own thread.
constexpr UINT kFocus = WM_APP, kWhoHasFocus = WM_APP + 1;

// A row's index gives its control's number, its place in the window and its turn for Tab, so the
// order of the rows matters to the test.
constexpr struct {
  const char* name;
  const char* className;
  DWORD style;
} kControls[] = {{"check box", "Button", BS_AUTOCHECKBOX},
                 {"field", "Edit", ES_AUTOHSCROLL},
                 {"text", "Edit", ES_MULTILINE},
                 {"combo box", "ComboBox", CBS_DROPDOWNLIST},
                 {"combo box to type into", "ComboBox", CBS_DROPDOWN},
                 {"list", "ListBox", 0},
                 {"list view", WC_LISTVIEWA, LVS_REPORT},
                 {"tree", WC_TREEVIEWA, 0},
                 {"tabs", WC_TABCONTROLA, 0},
                 {"slider", TRACKBAR_CLASSA, 0},
                 {"address", WC_IPADDRESSA, 0}};
constexpr int kCount = std::size(kControls);

void fill(HWND dialog) {
  for (int i = 0; i < kCount; ++i)
    CreateWindowExA(0, kControls[i].className, "",
                    kControls[i].style | WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_BORDER, 5, 5 + i * 30, 150,
                    25, dialog, reinterpret_cast<HMENU>(static_cast<INT_PTR>(kFirst + i)), nullptr, nullptr);
  // The test looks the dialog up by this title, which is set only when all the controls exist.
  SetWindowTextA(dialog, "Keys");
}

/// The number of the control, also when the focus is in a part of it.
int controlWithFocus(HWND dialog) {
  // The focus may be in a window inside the control, such as the edit field of a combo box, so
  // this climbs until the parent is the dialog. It ends at null if the focus is elsewhere.
  HWND control = GetFocus();
  while (control && GetParent(control) != dialog) control = GetParent(control);
  return GetDlgCtrlID(control);
}

}  // namespace

// Each control in turn gets the focus and then the same keys. The handler writes down what reaches
// the dialog, and the test compares that with the control's number.
TEST(Keys, AllReachTheDialogFromEachKindOfControl) {
  std::string heard;
  const Handler handler = [&](HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) -> INT_PTR {
    switch (message) {
      case WM_INITDIALOG:
        fill(dialog);
        return TRUE;
      case WM_HELP:
        heard += "help " + std::to_string(reinterpret_cast<HELPINFO*>(lParam)->iCtrlId) + ' ';
        return TRUE;
      case WM_CONTEXTMENU:
        heard += "menu " + std::to_string(GetDlgCtrlID(reinterpret_cast<HWND>(wParam))) + ' ';
        return TRUE;
      case WM_COMMAND:
        if (LOWORD(wParam) == IDOK) heard += "ok ";
        if (LOWORD(wParam) == IDCANCEL) heard += "cancel ";
        return TRUE;
      case kFocus:
        SetFocus(GetDlgItem(dialog, static_cast<int>(wParam)));
        return TRUE;
      case kWhoHasFocus:
        // What a dialog procedure returns only says that the message was handled; the value for
        // the caller of SendMessageA has to go through DWLP_MSGRESULT.
        SetWindowLongPtrA(dialog, DWLP_MSGRESULT, controlWithFocus(dialog));
        return TRUE;
      case WM_CLOSE:
        return EndDialog(dialog, 0);
    }
    return FALSE;
  };
  Desk desk;
  // Style, place and size of an empty one; no menu, no class and no title of its own.
  constexpr DWORD kStyle = WS_POPUP | WS_CAPTION | WS_SYSMENU;
  // The 110 by 220 units make 165 by 358 pixels, enough for eleven rows, the last of which ends at
  // 5 + 300 + 25 = 330.
  constexpr WORD kEmpty[] = {LOWORD(kStyle), HIWORD(kStyle), 0, 0, 0, 0, 0, 110, 220, 0, 0, 0};
  auto result =
      desk.run([&] { return runTestDialog(reinterpret_cast<const DLGTEMPLATE*>(kEmpty), handler); });
  auto window = desk.window("Keys");
  HWND dialog = FindWindowA(nullptr, "Keys");
  for (int i = 0; i < kCount; ++i) {
    SCOPED_TRACE(kControls[i].name);
    const std::string id = std::to_string(kFirst + i);
    // This returns only after the handler has moved the focus, so the keys that follow meet the
    // right control.
    SendMessageA(dialog, kFocus, static_cast<WPARAM>(kFirst + i), 0);
    heard.clear();
    window.key("F1").key("Menu").key("Shift+F10").key("Enter").key("Escape");
    // The menu is heard twice because the Menu key and Shift+F10 both ask for it.
    EXPECT_EQ(heard, "help " + id + " menu " + id + " menu " + id + " ok cancel ");
    window.key("Tab").key("Shift+Tab").key("Tab");
    // Forward, back and forward again is one step in all. From the last control, with i = 10, it
    // leads round to kFirst.
    EXPECT_EQ(SendMessageA(dialog, kWhoHasFocus, 0, 0), kFirst + (i + 1) % kCount);
  }
  // Alt+F4 leads to WM_CLOSE, where the handler ends the dialog; result.get() waits for that, and
  // the handler must live until then.
  window.key("Alt+F4");
  result.get();
}
