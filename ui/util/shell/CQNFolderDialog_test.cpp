#include "ui/util/shell/CQNFolderDialog.h"

#include <gtest/gtest.h>

#include "platform/computer/Computer.h"
#include "platform/computer/Desk.h"
#include "tests/kit/keepPicture.h"

using kiv::CQNFolderDialog;
using platform::Desk;

namespace {

/// Takes no folder that is called "Closed".
class Dialog : public CQNFolderDialog {
public:
  using CQNFolderDialog::CQNFolderDialog;

protected:
  void OnSelChanged(LPCITEMIDLIST place) override {
    char path[MAX_PATH];
    SHGetPathFromIDListA(place, path);
    EnableOK(CString(path).Find("Closed") < 0);
  }
};

}  // namespace

TEST(FolderDialog, BeginsWhereItShallAndAnswersTheFolder) {
  for (const char* folder : {"C:\\Scans\\Letters", "C:\\Scans\\Closed"})
    std::filesystem::create_directories(platform::Computer::own().file(folder));
  Desk desk;
  Dialog dialog("Where shall the scans go?", "C:\\scans\\letters");
  auto result = desk.run([&] { return dialog.DoModal(); });
  auto window = desk.window("Browse for Folder");
  kiv::keepPicture(window, "browse-for-folder");
  EXPECT_TRUE(window.isEnabled(IDOK));
  window.key("Up");
  EXPECT_FALSE(window.isEnabled(IDOK));
  window.key("Down").click(IDOK);
  EXPECT_EQ(result.get(), CQNFolderDialog::kChosen);
  EXPECT_STREQ(dialog.GetFolderPath(), "C:\\Scans\\Letters");
  EXPECT_STREQ(dialog.GetFolderDisplayName(), "Letters");
}

TEST(FolderDialog, TellsWhenThereIsNoFolder) {
  Desk desk;
  CQNFolderDialog dialog("Choose", nullptr, nullptr, 0);
  auto open = [&] { return desk.run([&] { return dialog.DoModal(); }); };
  auto result = open();
  desk.window("Browse for Folder").click(IDOK);
  EXPECT_EQ(result.get(), CQNFolderDialog::kNoFolder) << "My Computer";
  result = open();
  desk.window("Browse for Folder").key("Escape");
  EXPECT_EQ(result.get(), CQNFolderDialog::kCancelled);
}
