// Every control in every state, for people who want to see them and for tests. `gallery` opens all of it; `gallery 1103`
// one dialog by its number.

#include <commctrl.h>
#include <commdlg.h>
#include <prsht.h>
#include <windows.h>

#include <cstdlib>
#include <string>

#include "platform/programs/gallery/ids.h"

namespace {

HWND control(HWND page, int id) {
  return GetDlgItem(page, id);
}
LRESULT tell(HWND page, int id, UINT message, WPARAM wParam = 0, LPARAM lParam = 0) {
  return SendMessageA(control(page, id), message, wParam, lParam);
}
LPARAM textOf(const char* text) {
  return reinterpret_cast<LPARAM>(text);
}
/// An enabled control and its disabled neighbour.
template <class Step>
void both(int id, Step step) {
  step(id);
  step(id + 1);
}

constexpr const char* kPorts[] = {"Parallel 1",       "Usb 1",  "Usb 2", "10.0.0.5", "10.0.0.17",
                                  "printer-2.office", "scanner"};

void fillButtons(HWND page) {
  for (int id : {CHECKED, DISABLED_CHECKED, CHOSEN, DISABLED_CHOSEN}) CheckDlgButton(page, id, BST_CHECKED);
  CheckDlgButton(page, MIXED, BST_INDETERMINATE);
}

void fillFields(HWND page) {
  both(FIELD, [&](int id) { SetDlgItemTextA(page, id, "Office"); });
  SetDlgItemTextA(page, READ_ONLY, "Not to be changed");
  both(SECRET, [&](int id) { SetDlgItemTextA(page, id, "secret"); });
  both(NUMBER_ARROWS, [&](int id) {
    tell(page, id, UDM_SETRANGE, 0, MAKELONG(99, 1));
    tell(page, id, UDM_SETPOS, 0, 15);
  });
  both(ADDRESS,
       [&](int id) { tell(page, id, IPM_SETADDRESS, 0, static_cast<LPARAM>(MAKEIPADDRESS(10, 0, 0, 5))); });
  for (int first : {CHOICE, OWN_CHOICE})
    both(first, [&](int id) {
      for (const char* port : kPorts) tell(page, id, CB_ADDSTRING, 0, textOf(port));
      tell(page, id, CB_SETCURSEL, 1);
    });
  both(LINES, [&](int id) { SetDlgItemTextA(page, id, "One line,\r\nand another one"); });
}

void addColumn(HWND page, int id, int index, const char* title, int width) {
  LVCOLUMNA column{};
  column.mask = LVCF_TEXT | LVCF_WIDTH;
  column.pszText = const_cast<LPSTR>(title);
  column.cx = width;
  tell(page, id, LVM_INSERTCOLUMNA, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(&column));
}

void fillTable(HWND page, int id) {
  addColumn(page, id, 0, "Port", 100);
  addColumn(page, id, 1, "State", 60);
  for (int i = 0; const char* port : kPorts) {
    LVITEMA item{};
    item.mask = LVIF_TEXT;
    item.iItem = i;
    item.pszText = const_cast<LPSTR>(port);
    tell(page, id, LVM_INSERTITEMA, 0, reinterpret_cast<LPARAM>(&item));
    item.iSubItem = 1;
    item.pszText = const_cast<LPSTR>(i % 3 ? "ready" : "away");
    tell(page, id, LVM_SETITEMTEXTA, static_cast<WPARAM>(i++), reinterpret_cast<LPARAM>(&item));
  }
  LVITEMA chosen{};
  chosen.stateMask = chosen.state = LVIS_SELECTED | LVIS_FOCUSED;
  tell(page, id, LVM_SETITEMSTATE, 1, reinterpret_cast<LPARAM>(&chosen));
}

void fillLists(HWND page) {
  for (int id : {LIST, LIST + 1, SORTED_LIST}) {
    for (const char* port : kPorts) tell(page, id, LB_ADDSTRING, 0, textOf(port));
    tell(page, id, LB_SETCURSEL, 2);
  }
  tell(page, CHECK_TABLE, LVM_SETEXTENDEDLISTVIEWSTYLE, 0, LVS_EX_CHECKBOXES | LVS_EX_FULLROWSELECT);
  fillTable(page, TABLE);
  fillTable(page, CHECK_TABLE);
}

void showValue(HWND page) {
  SetDlgItemInt(page, SLIDER_VALUE, static_cast<UINT>(tell(page, SLIDER, TBM_GETPOS)), FALSE);
}

void fillValues(HWND page) {
  tell(page, PROGRESS, PBM_SETPOS, 40);
  tell(page, FULL_PROGRESS, PBM_SETPOS, 100);
  for (int first : {SLIDER, UPRIGHT_SLIDER})
    both(first, [&](int id) {
      tell(page, id, TBM_SETRANGE, FALSE, MAKELONG(0, 10));
      tell(page, id, TBM_SETPOS, TRUE, 3);
    });
  showValue(page);
}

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

void fillAddPort(HWND dialog) {
  SetDlgItemTextA(dialog, PORT_NAME, "Office");
  CheckDlgButton(dialog, BY_ADDRESS, BST_CHECKED);
  CheckDlgButton(dialog, KEEP_JOBS, BST_CHECKED);
  addColumn(dialog, DEVICES, 0, "IP Address/Hostname", 115);
}

INT_PTR CALLBACK plainDialog(HWND dialog, UINT message, WPARAM wParam, LPARAM) {
  if (message == WM_INITDIALOG) {
    centre(dialog);
    fillAddPort(dialog);
    return TRUE;
  }
  if (message != WM_COMMAND || (LOWORD(wParam) != IDOK && LOWORD(wParam) != IDCANCEL)) return FALSE;
  return EndDialog(dialog, LOWORD(wParam));
}

INT_PTR openDialog(HWND owner, int id) {
  HRSRC found = FindResourceA(nullptr, MAKEINTRESOURCEA(id), RT_DIALOG);
  auto description = static_cast<LPCDLGTEMPLATE>(LockResource(LoadResource(nullptr, found)));
  return DialogBoxIndirectParamA(GetModuleHandleA(nullptr), description, owner, plainDialog, 0);
}

struct Page {
  int id;
  void (*fill)(HWND page);
};
void fillSelectPort(HWND page) {
  for (int i = 0; i < 3; ++i) tell(page, PORTS, CB_ADDSTRING, 0, textOf(kPorts[i]));
  tell(page, PORTS, CB_SETCURSEL, 0);
}

constexpr Page kPages[] = {{PAGE_BUTTONS, fillButtons},
                           {PAGE_FIELDS, fillFields},
                           {PAGE_LISTS, fillLists},
                           {PAGE_VALUES, fillValues},
                           {PAGE_WINDOWS, nullptr}};

INT_PTR CALLBACK galleryPage(HWND page, UINT message, WPARAM wParam, LPARAM lParam);

PROPSHEETPAGEA describe(int id, LPARAM parameter) {
  PROPSHEETPAGEA page{};
  page.dwSize = sizeof page;
  page.hInstance = GetModuleHandleA(nullptr);
  page.pszTemplate = MAKEINTRESOURCEA(id);
  page.pfnDlgProc = galleryPage;
  page.lParam = parameter;
  return page;
}

INT_PTR openSheet(HWND owner, const char* title, const PROPSHEETPAGEA* pages, UINT count) {
  PROPSHEETHEADERA sheet{};
  sheet.dwSize = sizeof sheet;
  sheet.dwFlags = PSH_PROPSHEETPAGE | PSH_NOAPPLYNOW;
  sheet.hwndParent = owner;
  sheet.hInstance = GetModuleHandleA(nullptr);
  sheet.pszCaption = title;
  sheet.nPages = count;
  sheet.ppsp = pages;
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
  if (id == OPEN_ADD_PORT) openDialog(page, ADD_PORT);
  if (id == OPEN_FILE) openFile(page);
  if (id == OPEN_SELECT_PORT) {
    const auto select = describe(SELECT_PORT, reinterpret_cast<LPARAM>(fillSelectPort));
    openSheet(page, "Select Port", &select, 1);
  }
}

INT_PTR CALLBACK galleryPage(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_INITDIALOG:
      if (auto fill = reinterpret_cast<void (*)(HWND)>(reinterpret_cast<PROPSHEETPAGEA*>(lParam)->lParam))
        fill(page);
      return TRUE;
    case WM_DRAWITEM:
      drawPicture(*reinterpret_cast<DRAWITEMSTRUCT*>(lParam));
      return TRUE;
    case WM_HSCROLL:
      showValue(page);
      return TRUE;
    case WM_COMMAND:
      if (HIWORD(wParam) == BN_CLICKED) press(page, LOWORD(wParam));
      return TRUE;
  }
  return FALSE;
}

}  // namespace

int WINAPI WinMain(HINSTANCE, HINSTANCE, LPSTR commandLine, int) {
  if (int id = std::atoi(commandLine)) return openDialog(nullptr, id) == -1;
  PROPSHEETPAGEA pages[std::size(kPages)];
  for (size_t i = 0; auto& page : kPages) pages[i++] = describe(page.id, reinterpret_cast<LPARAM>(page.fill));
  return openSheet(nullptr, "Gallery", pages, std::size(pages)) == -1;
}
