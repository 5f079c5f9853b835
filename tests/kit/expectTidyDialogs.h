#pragma once
// Every dialog of a module as its template describes it: nothing may be cut off or lie on something else, and a picture
// of each is kept for people to look at. What a program writes into it later is for that dialog's own test.

#include <afxdlgs.h>
#include <gtest/gtest.h>

#include "platform/computer/Desk.h"
#include "tests/kit/keepPicture.h"

namespace kiv {

/// Pages are shown in a sheet.
inline void expectTidyDialogs(const std::string& library, const std::vector<UINT>& dialogs,
                              const std::vector<UINT>& pages = {}) {
  HINSTANCE module = LoadLibraryA(library.c_str()), before = AfxGetResourceHandle();
  ASSERT_TRUE(module) << library;
  AfxSetResourceHandle(module);
  auto look = [&](UINT id, const std::function<void()>& show) {
    SCOPED_TRACE(id);
    platform::Desk desk;
    auto isClosed = desk.run(show);
    platform::DeskWindow dialog = desk.window();
    EXPECT_EQ(dialog.flaws(), "");
    keepPicture(dialog, library.substr(0, library.find('.')) + "-" + std::to_string(id));
    dialog.key("Escape");
    isClosed.get();
  };
  for (UINT id : dialogs) look(id, [id] { CDialog(id).DoModal(); });
  for (UINT id : pages)
    look(id, [id] {
      CPropertyPage page(id);
      CPropertySheet sheet("Sheet");
      sheet.m_psh.dwFlags |= PSH_NOAPPLYNOW;
      sheet.AddPage(&page);
      sheet.DoModal();
    });
  AfxSetResourceHandle(before);
  FreeLibrary(module);
}

}  // namespace kiv
