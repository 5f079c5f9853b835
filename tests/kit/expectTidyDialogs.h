#pragma once
// Every dialog of a module as its template describes it: nothing may be cut off or lie on something else, and a picture
// of each is kept for people to look at. What a program writes into it later is for that dialog's own test.

#include <commctrl.h>
#include <gtest/gtest.h>
#include <windows.h>

#include <future>

#include "platform/computer/Desk.h"
#include "tests/kit/keepPicture.h"

namespace kiv {

inline void expectTidyDialogs(const std::string& library, std::initializer_list<int> templates) {
  InitCommonControls();
  HMODULE module = LoadLibraryA(library.c_str());
  ASSERT_TRUE(module) << library;
  auto show = [module](int id) {
    DLGPROC close = [](HWND dialog, UINT message, WPARAM, LPARAM) -> INT_PTR {
      return message == WM_CLOSE ? EndDialog(dialog, 1) : message == WM_INITDIALOG;
    };
    // Pages of a sheet are children: this is the sheet.
    HWND sheet = CreateWindowExA(0, "#32770", "Sheet", WS_POPUP | WS_CAPTION, 0, 0, 800, 600, nullptr,
                                 nullptr, module, nullptr);
    const INT_PTR result = DialogBoxParamA(module, MAKEINTRESOURCEA(id), sheet, close, 0);
    DestroyWindow(sheet);
    return result;
  };
  for (int id : templates) {
    SCOPED_TRACE(id);
    platform::Desk desk;
    auto result = desk.run([&] { return show(id); });
    platform::DeskWindow dialog = desk.window();
    EXPECT_EQ(dialog.flaws(), "");
    keepPicture(dialog, library.substr(0, library.find('.')) + "-" + std::to_string(id));
    dialog.close();
    EXPECT_EQ(result.get(), 1);
  }
  FreeLibrary(module);
}

}  // namespace kiv
