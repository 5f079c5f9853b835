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

class Sheets : public testing::Test {
protected:
  DeskWindow sheet() { return desk.window("Sheet"); }
  LRESULT send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) {
    return SendMessageA(FindWindowA(nullptr, "Sheet"), message, wParam, lParam);
  }
  Desk desk;
};

TEST_F(Sheets, IsAsLargeAsItsPageAndAsksForOnePort) {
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
  auto result = desk.run([&] { return runSheet({page("Select Port", &selectPort)}); });
  const Area client = sheet().inside();
  EXPECT_EQ(sheet().area(), (Area{0, 0, 232, 261}));
  EXPECT_EQ(sheet().area(IDOK), (Area{client.x + 63, client.y + 206, 75, 23}));
  EXPECT_EQ(sheet().area(IDCANCEL), (Area{client.x + 144, client.y + 206, 75, 23}));
  EXPECT_EQ(sheet().area(1039).height, 21);
  EXPECT_EQ(sheet().rows(1039), (std::vector<std::string>{"Parallel 1", "Parallel 2", "Usb 1"}));
  sheet().choose(1039, "Usb 1");
  EXPECT_EQ(sheet().chosen(1039), "Usb 1");
  sheet().key("Enter");
  EXPECT_EQ(result.get(), IDOK);
}

}  // namespace
