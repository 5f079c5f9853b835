#include <gtest/gtest.h>

#include <algorithm>

#include "platform/gui/dialogs/TestDialog.h"
#include "platform/include/commctrl.h"
#include "platform/include/prsht.h"

using namespace platform;

namespace {

constexpr int kSelectPort = 1041;

HPROPSHEETPAGE page(const char* title, const Handler* handler = nullptr,
                    const DLGTEMPLATE* dialog = nullptr) {
  PROPSHEETPAGEA record = {};
  record.dwSize = sizeof record;
  record.dwFlags = PSP_DLGINDIRECT | PSP_USETITLE;
  record.pResource = dialog ? dialog : dialogTemplate(kSelectPort);
  record.pszTitle = title;
  record.pfnDlgProc = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> INT_PTR {
    if (message == WM_INITDIALOG) lParam = reinterpret_cast<const PROPSHEETPAGEA*>(lParam)->lParam;
    return callHandler(window, message, wParam, lParam);
  };
  record.lParam = reinterpret_cast<LPARAM>(handler);
  return CreatePropertySheetPageA(&record);
}

INT_PTR runSheet(std::vector<HPROPSHEETPAGE> pages, DWORD flags = PSH_NOAPPLYNOW, UINT first = 0) {
  PROPSHEETHEADERA header = {};
  header.dwSize = sizeof header;
  header.dwFlags = flags;
  header.pszCaption = "Sheet";
  header.nPages = static_cast<UINT>(pages.size());
  header.nStartPage = first;
  header.phpage = pages.data();
  return PropertySheetA(&header);
}

LRESULT send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) {
  return SendMessageA(FindWindowA(nullptr, "Sheet"), message, wParam, lParam);
}

TEST(Sheets, IsAsLargeAsItsPageAndAsksForOnePort) {
  Handler selectPort = [](HWND page, UINT message, WPARAM, LPARAM) -> INT_PTR {
    if (message != WM_INITDIALOG) return FALSE;
    HWND combo = GetDlgItem(page, 1039);
    for (const char* port : {"Parallel 1", "Parallel 2", "Usb 1"})
      SendMessageA(combo, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(port));
    SendMessageA(combo, CB_SETCURSEL, 0, 0);
    RECT field;
    GetWindowRect(combo, &field);
    LRESULT height = SendMessageA(combo, CB_GETITEMHEIGHT, -1, 0) +
                     3 * SendMessageA(combo, CB_GETITEMHEIGHT, 0, 0) + 4 * GetSystemMetrics(SM_CYEDGE);
    SetWindowPos(combo, nullptr, 0, 0, field.right - field.left, static_cast<int>(height),
                 SWP_NOMOVE | SWP_NOZORDER);
    return TRUE;
  };
  Desk desk;
  auto result = desk.run([&] { return runSheet({page("Select Port", &selectPort)}); });
  auto sheet = desk.window("Sheet");
  const Area client = sheet.inside();
  EXPECT_EQ(sheet.area(), (Area{0, 0, 232, 261}));
  EXPECT_EQ(sheet.area(IDOK), (Area{client.x + 63, client.y + 206, 75, 23}));
  EXPECT_EQ(sheet.area(IDCANCEL), (Area{client.x + 144, client.y + 206, 75, 23}));
  EXPECT_EQ(sheet.area(1039).height, 21);
  EXPECT_EQ(sheet.rows(1039), (std::vector<std::string>{"Parallel 1", "Parallel 2", "Usb 1"}));
  sheet.choose(1039, "Usb 1");
  EXPECT_EQ(sheet.chosen(1039), "Usb 1");
  sheet.key("Enter");
  EXPECT_EQ(result.get(), IDOK);
}

TEST(Sheets, TurnsPagesByKeysUnlessOneRefuses) {
  std::atomic<bool> refuses = false;
  Handler first = [&](HWND page, UINT message, WPARAM, LPARAM lParam) -> INT_PTR {
    if (message != WM_NOTIFY || reinterpret_cast<NMHDR*>(lParam)->code != PSN_KILLACTIVE) return FALSE;
    SetWindowLongPtrA(page, DWLP_MSGRESULT, refuses);
    return TRUE;
  };
  Desk desk;
  auto result = desk.run([&] { return runSheet({page("First", &first), page("Second"), page("&Third")}); });
  auto sheet = desk.window("Sheet");
  EXPECT_EQ(sheet.chosen(ID_PSTABCONTROL), "First");
  EXPECT_TRUE(sheet.hasFocus(1039)) << "the first control of the page";
  EXPECT_EQ(send(PSM_INDEXTOHWND, 1), 0) << "nobody has seen it yet";

  sheet.key("Ctrl+Shift+Tab");
  EXPECT_EQ(sheet.chosen(ID_PSTABCONTROL), "&Third");
  sheet.key("Ctrl+PageUp");
  EXPECT_EQ(sheet.chosen(ID_PSTABCONTROL), "Second");
  sheet.key("Alt+T").key("Ctrl+Tab");
  EXPECT_EQ(sheet.chosen(ID_PSTABCONTROL), "First");
  EXPECT_TRUE(sheet.hasFocus(1039)) << "it goes with the pages";

  refuses = true;
  sheet.key("Ctrl+Tab");
  EXPECT_EQ(send(PSM_SETCURSEL, 1), FALSE);
  sheet.choose(ID_PSTABCONTROL, "Second");
  EXPECT_EQ(sheet.chosen(ID_PSTABCONTROL), "First");
  refuses = false;
  sheet.choose(ID_PSTABCONTROL, "Second");
  EXPECT_EQ(sheet.chosen(ID_PSTABCONTROL), "Second");
  sheet.key("Escape");
  EXPECT_EQ(result.get(), 0);
}

TEST(Sheets, StaysOpenUntilAllPagesHaveApplied) {
  std::atomic<LRESULT> answer = PSNRET_INVALID;
  Handler second = [&](HWND page, UINT message, WPARAM, LPARAM lParam) -> INT_PTR {
    if (message != WM_NOTIFY || reinterpret_cast<NMHDR*>(lParam)->code != PSN_APPLY) return FALSE;
    SetWindowLongPtrA(page, DWLP_MSGRESULT, answer);
    return TRUE;
  };
  Desk desk;
  auto result = desk.run([&] { return runSheet({page("First"), page("Second", &second)}, 0, 1); });
  auto sheet = desk.window("Sheet");
  EXPECT_FALSE(sheet.isEnabled(ID_APPLYNOW));
  sheet.choose(ID_PSTABCONTROL, "First");
  send(PSM_CHANGED, send(PSM_INDEXTOHWND, 0));
  sheet.click(ID_APPLYNOW);
  EXPECT_EQ(sheet.chosen(ID_PSTABCONTROL), "Second") << "this one has something wrong in it";
  EXPECT_TRUE(sheet.isEnabled(ID_APPLYNOW));
  answer = PSNRET_NOERROR;
  sheet.click(ID_APPLYNOW);
  EXPECT_FALSE(sheet.isEnabled(ID_APPLYNOW));
  send(PSM_PRESSBUTTON, PSBTN_OK);
  EXPECT_EQ(result.get(), IDOK);
}

TEST(Sheets, NeedNoPage) {
  Desk desk;
  auto result = desk.run([] { return runSheet({}); });
  desk.window("Sheet").key("Enter");
  EXPECT_EQ(result.get(), IDOK);
}

/// A sheet in a dialog, as preferences have it: without tabs, its window moved by the dialog.
HWND embedSheet(HWND dialog, std::vector<HPROPSHEETPAGE> pages) {
  PROPSHEETHEADERA header = {};
  header.dwSize = sizeof header;
  header.dwFlags = PSH_MODELESS | PSH_USECALLBACK;
  header.hwndParent = dialog;
  header.nPages = static_cast<UINT>(pages.size());
  header.phpage = pages.data();
  header.pfnCallback = [](HWND, UINT, LPARAM lParam) {
    reinterpret_cast<DLGTEMPLATE*>(lParam)->style = WS_CHILD | WS_VISIBLE;
    return 0;
  };
  HWND sheet = reinterpret_cast<HWND>(PropertySheetA(&header));
  SetWindowLongA(sheet, GWL_EXSTYLE, GetWindowLongA(sheet, GWL_EXSTYLE) | WS_EX_CONTROLPARENT);
  for (int id : {ID_PSTABCONTROL, IDOK, IDCANCEL, ID_APPLYNOW}) ShowWindow(GetDlgItem(sheet, id), SW_HIDE);
  return sheet;
}

TEST(Sheets, AnEmbeddedOneLeavesTheKeysToItsDialog) {
  std::atomic<HWND> embedded = nullptr;
  Handler owner = [&](HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) -> INT_PTR {
    if (message == WM_INITDIALOG) {
      SetWindowTextA(dialog, "Sheet");
      embedded = embedSheet(dialog, {page("First"), page("Second")});
    }
    return endByButton(dialog, message, wParam, lParam);
  };
  Desk desk;
  auto result = desk.run([&] { return runTestDialog(dialogTemplate(1103), owner); });
  auto sheet = desk.window("Sheet");
  EXPECT_TRUE(sheet.hasFocus(1000));
  sheet.key("Shift+Tab");
  EXPECT_TRUE(sheet.hasFocus(1039)) << "its page has the last control of the dialog";
  sheet.key("Ctrl+Tab");
  EXPECT_EQ(SendMessageA(embedded, PSM_INDEXTOHWND, 1, 0), 0) << "the other page was never shown";
  sheet.key("Tab");
  EXPECT_TRUE(sheet.hasFocus(1000));
  sheet.key("Escape");
  EXPECT_EQ(result.get(), IDCANCEL);
}

}  // namespace
