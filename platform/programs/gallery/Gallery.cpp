// Every control in every state, for people who want to see them and for tests. `gallery 1103` opens one dialog alone.

#include <commctrl.h>
#include <commdlg.h>
#include <prsht.h>
#include <windows.h>

#include <cstdlib>
#include <iterator>

#include "platform/programs/gallery/Fill.h"
#include "platform/programs/gallery/ids.h"

namespace {

void drawPicture(const DRAWITEMSTRUCT& item) {
  RECT area = item.rcItem;
  const bool isPressed = item.itemState & ODS_SELECTED;
  FillRect(item.hDC, &area, GetSysColorBrush(isPressed ? COLOR_HIGHLIGHT : COLOR_INFOBK));
  FrameRect(item.hDC, &area, GetSysColorBrush(COLOR_WINDOWFRAME));
  SetTextColor(item.hDC, GetSysColor(isPressed ? COLOR_HIGHLIGHTTEXT : COLOR_INFOTEXT));
  SetBkMode(item.hDC, TRANSPARENT);
  DrawTextA(item.hDC, "Own picture", -1, &area, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
  const RECT inside{area.left + 3, area.top + 3, area.right - 3, area.bottom - 3};
  if (item.itemState & ODS_FOCUS) DrawFocusRect(item.hDC, &inside);
}

void centre(HWND window) {
  RECT area;
  GetWindowRect(window, &area);
  SetWindowPos(window, nullptr, (GetSystemMetrics(SM_CXSCREEN) - (area.right - area.left)) / 2,
               (GetSystemMetrics(SM_CYSCREEN) - (area.bottom - area.top)) / 2, 0, 0,
               SWP_NOSIZE | SWP_NOZORDER);
}

INT_PTR CALLBACK addPort(HWND dialog, UINT message, WPARAM wParam, LPARAM) {
  if (message == WM_INITDIALOG) {
    centre(dialog);
    fillAddPort(dialog);
    return TRUE;
  }
  if (message != WM_COMMAND || (LOWORD(wParam) != IDOK && LOWORD(wParam) != IDCANCEL)) return FALSE;
  return EndDialog(dialog, LOWORD(wParam));
}

INT_PTR openAddPort(HWND owner) {
  HRSRC found = FindResourceA(nullptr, MAKEINTRESOURCEA(ADD_PORT), RT_DIALOG);
  auto description = static_cast<LPCDLGTEMPLATE>(LockResource(LoadResource(nullptr, found)));
  return DialogBoxIndirectParamA(GetModuleHandleA(nullptr), description, owner, addPort, 0);
}

struct Page {
  int id;
  void (*fill)(HWND page);
};
constexpr Page kPages[] = {{PAGE_BUTTONS, fillButtons},
                           {PAGE_FIELDS, fillFields},
                           {PAGE_LISTS, fillLists},
                           {PAGE_VALUES, fillValues},
                           {PAGE_WINDOWS, nullptr}};
constexpr Page kSelectPort[] = {{SELECT_PORT, fillSelectPort}};

INT_PTR CALLBACK workOnPage(HWND page, UINT message, WPARAM wParam, LPARAM lParam);

template <size_t count>
INT_PTR openSheet(HWND owner, const char* title, const Page (&pages)[count]) {
  PROPSHEETPAGEA described[count] = {};
  for (size_t i = 0; i < count; ++i) {
    described[i].dwSize = sizeof *described;
    described[i].hInstance = GetModuleHandleA(nullptr);
    described[i].pszTemplate = MAKEINTRESOURCEA(pages[i].id);
    described[i].pfnDlgProc = workOnPage;
    described[i].lParam = reinterpret_cast<LPARAM>(&pages[i]);
  }
  PROPSHEETHEADERA sheet{};
  sheet.dwSize = sizeof sheet;
  sheet.dwFlags = PSH_PROPSHEETPAGE | PSH_NOAPPLYNOW;
  sheet.hwndParent = owner;
  sheet.hInstance = GetModuleHandleA(nullptr);
  sheet.pszCaption = title;
  sheet.nPages = count;
  sheet.ppsp = described;
  return PropertySheetA(&sheet);
}

void openFile(HWND owner) {
  char file[MAX_PATH] = "";
  OPENFILENAMEA dialog{};
  dialog.lStructSize = sizeof dialog;
  dialog.hwndOwner = owner;
  dialog.lpstrFilter = "Lists (*.lst)\0*.lst\0All files\0*.*\0";
  dialog.lpstrFile = file;
  dialog.nMaxFile = sizeof file;
  if (GetOpenFileNameA(&dialog)) MessageBoxA(owner, file, "Open File", MB_OK | MB_ICONINFORMATION);
}

void openMenu(HWND page) {
  HMENU menu = CreatePopupMenu();
  AppendMenuA(menu, MF_STRING, 1, "&Print");
  AppendMenuA(menu, MF_STRING | MF_CHECKED, 2, "&Keep");
  AppendMenuA(menu, MF_STRING | MF_GRAYED, 3, "&Delete");
  AppendMenuA(menu, MF_SEPARATOR, 0, nullptr);
  AppendMenuA(menu, MF_STRING, 4, "P&roperties");
  RECT button;
  GetWindowRect(GetDlgItem(page, OPEN_MENU), &button);
  TrackPopupMenu(menu, TPM_LEFTALIGN | TPM_RETURNCMD, button.left, button.bottom, 0, page, nullptr);
  DestroyMenu(menu);
}

void press(HWND page, int id) {
  constexpr struct {
    int id;
    const char *text, *title;
    UINT kind;
  } kMessages[] = {
      {SAY_ERROR, "Failed to locate the printer you specified.", "Error", MB_OK | MB_ICONERROR},
      {SAY_WARNING, "The printer is low on ink.", "Warning", MB_OKCANCEL | MB_ICONWARNING},
      {SAY_INFORMATION, "The port has been added.", "Information", MB_OK | MB_ICONINFORMATION},
      {ASK_QUESTION, "Do you want to print a test page?", "Question", MB_YESNO | MB_ICONQUESTION}};
  for (auto& message : kMessages)
    if (message.id == id) MessageBoxA(page, message.text, message.title, message.kind);
  if (id == OPEN_ADD_PORT) openAddPort(page);
  if (id == OPEN_SELECT_PORT) openSheet(page, "Select Port", kSelectPort);
  if (id == OPEN_FILE) openFile(page);
  if (id == OPEN_MENU) openMenu(page);
}

INT_PTR CALLBACK workOnPage(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_INITDIALOG: {
      if (!IsWindowVisible(GetParent(page))) centre(GetParent(page));
      auto& given = *reinterpret_cast<const Page*>(reinterpret_cast<PROPSHEETPAGEA*>(lParam)->lParam);
      if (given.fill) given.fill(page);
      return TRUE;
    }
    case WM_DRAWITEM:
      drawPicture(*reinterpret_cast<DRAWITEMSTRUCT*>(lParam));
      return TRUE;
    case WM_HSCROLL:
      showSliderValue(page);
      return TRUE;
    case WM_COMMAND:
      if (HIWORD(wParam) == BN_CLICKED) press(page, LOWORD(wParam));
      return TRUE;
  }
  return FALSE;
}

}  // namespace

int WINAPI WinMain(HINSTANCE, HINSTANCE, LPSTR commandLine, int) {
  if (std::atoi(commandLine) == ADD_PORT) return openAddPort(nullptr) == -1;
  return openSheet(nullptr, "Gallery", kPages) == -1;
}
