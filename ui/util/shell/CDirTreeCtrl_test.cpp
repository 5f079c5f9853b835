#include "ui/util/shell/CDirTreeCtrl.h"

#include <gtest/gtest.h>

#include <fstream>

#include "platform/computer/Computer.h"
#include "platform/computer/Desk.h"
#include "platform/computer/DroppedFiles.h"
#include "tests/kit/keepPicture.h"

using kiv::CDirTreeCtrl;
using kiv::keepPicture;
using platform::Computer;
using platform::Desk;

namespace {

constexpr int kTree = 50;

class Dialog : public CDialog {
public:
  explicit Dialog(CDirTreeCtrl& tree) : CDialog(1), tree_(tree) {}

protected:
  BOOL OnInitDialog() override {
    CDialog::OnInitDialog();
    return tree_.Create(WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP | TVS_HASBUTTONS | TVS_SHOWSELALWAYS,
                        CRect(10, 10, 290, 200), this, kTree);
  }

private:
  CDirTreeCtrl& tree_;
};

/// C:\Scans with two folders, of which the first has one, and a file.
class DirTree : public testing::Test {
protected:
  DirTree() {
    makeFolder("C:\\Scans\\beta");
    makeFolder("C:\\Scans\\Alpha\\Inner");
    std::ofstream(Computer::own().file("C:\\Scans\\page.txt")) << "first";
  }
  ~DirTree() override {
    window_.click(IDCANCEL);
    result_.get();
  }
  static void makeFolder(const char* path) {
    std::filesystem::create_directories(Computer::own().file(path));
  }

  /// All items, those below others in brackets behind them.
  std::string shown(HTREEITEM item) {
    std::string all;
    for (; item; item = tree_.GetNextSiblingItem(item)) {
      if (!all.empty()) all += ' ';
      all += tree_.GetItemText(item);
      if (HTREEITEM child = tree_.GetChildItem(item)) all += '(' + shown(child) + ')';
    }
    return all;
  }
  std::string shown() { return shown(tree_.GetRootItem()); }

  /// Where the box or the text of a row is; each level is 19 pixels to the right.
  CPoint inTree(int row, int level, bool isBox = false) {
    return {level * 19 + (isBox ? 7 : 40), row * 16 + 8};
  }
  void click(CPoint point) {
    window_.clickAt(window_.area(kTree).x + point.x + 1, window_.area(kTree).y + point.y + 1);
  }

  /// Its thread takes no message before it has copied.
  void finishDrop() { tree_.SendMessage(WM_NULL); }

  Desk desk_;
  CDirTreeCtrl tree_;
  Dialog dialog_{tree_};
  std::future<INT_PTR> result_ = desk_.run([this] { return dialog_.DoModal(); });
  platform::DeskWindow window_ = desk_.window("Folders");
};

}  // namespace

TEST_F(DirTree, ReadsAFolderWheneverItOpens) {
  ASSERT_TRUE(tree_.DisplayTree("C:\\Scans\\", FALSE));
  EXPECT_EQ(shown(), "C:\\Scans(Alpha() beta)");
  ASSERT_TRUE(tree_.DisplayTree("C:\\Scans", TRUE));
  EXPECT_EQ(shown(), "C:\\Scans(Alpha() beta page.txt)");
  click(inTree(0, 0, true));
  click(inTree(1, 1, true));
  EXPECT_EQ(shown(), "C:\\Scans(Alpha(Inner) beta page.txt)");
  keepPicture(window_, "folder-tree");
  makeFolder("C:\\Scans\\Alpha\\Another");
  click(inTree(1, 1, true));
  EXPECT_EQ(shown(), "C:\\Scans(Alpha() beta page.txt)");

  // Somebody drags something over it.
  CPoint point = inTree(1, 1);
  tree_.ClientToScreen(&point);
  dialog_.ScreenToClient(&point);
  tree_.TryToExpand(point);
  EXPECT_EQ(shown(), "C:\\Scans(Alpha(Another Inner) beta page.txt)");

  EXPECT_FALSE(tree_.DisplayTree("C:\\none", FALSE));
  EXPECT_EQ(tree_.GetErrorText(), "Error Gettting SystemFileInfo!");
}

TEST_F(DirTree, OpensTheWayToAFolder) {
  ASSERT_TRUE(tree_.DisplayTree(nullptr, FALSE));
  for (int round = 0; round < 2; ++round) {
    EXPECT_TRUE(tree_.SetSelPath("c:\\SCANS\\alpha\\"));
    EXPECT_EQ(tree_.GetFullPath(tree_.GetSelectedItem()), "C:\\Scans\\Alpha");
    makeFolder("C:\\Scans\\Alpha\\Another");
  }
  EXPECT_EQ(shown(tree_.GetChildItem(tree_.GetSelectedItem())), "Another Inner");
  for (const char* path : {"C:\\Scans\\none", "C:\\Scans\\page.txt", "Q:\\", ""})
    EXPECT_FALSE(tree_.SetSelPath(path)) << path;
  ASSERT_TRUE(tree_.DisplayTree("C:\\Scans", FALSE));
  EXPECT_FALSE(tree_.SetSelPath("C:\\Scans\\Alpha"));
}

TEST_F(DirTree, CopiesDroppedFilesAndAsksBeforeItReplacesOne) {
  auto copy = [] { return Computer::own().read("C:\\Scans\\beta\\page.txt"); };
  ASSERT_TRUE(tree_.DisplayTree("C:\\Scans", FALSE));
  tree_.Expand(tree_.GetRootItem(), TVE_EXPAND);
  auto drop = [&] {
    return platform::dropFiles(tree_.m_hWnd, inTree(2, 1),
                               {"C:\\none.txt", "C:\\Scans", "C:\\Scans\\page.txt"});
  };
  ASSERT_TRUE(drop());
  desk_.until([&] { return std::filesystem::exists(Computer::own().file("C:\\Scans\\beta\\page.txt")); });
  finishDrop();
  EXPECT_EQ(copy(), "first");

  std::ofstream(Computer::own().file("C:\\Scans\\page.txt")) << "second";
  for (auto [answer, expected] : {std::pair("No", "first"), {"Yes", "second"}}) {
    ASSERT_TRUE(drop());
    desk_.until([&] { return !window_.isActive(); });
    auto question = desk_.window();
    EXPECT_EQ(question.message(),
              "File: page.txt already exists. \r\nDo you want to overwrite it with the new file?");
    question.click(answer);
    desk_.until([&] { return question.isGone(); });
    finishDrop();
    EXPECT_EQ(copy(), expected);
  }
}
