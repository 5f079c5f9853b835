#include "platform/gui/controls/TestParent.h"

using namespace platform;

namespace {

struct Tree : testing::Test {
  TestParent parent;
  HWND tree = parent.add(WC_TREEVIEWA, "", TVS_HASBUTTONS | WS_BORDER, {0, 0, 150, 120});
  LPARAM printers = insert(0, "Printers"), office = insert(printers, "Office"),
         home = insert(printers, "Home"), scanners = insert(0, "Scanners");

  LPARAM insert(LPARAM below, const char* text) {
    TVINSERTSTRUCTA record{reinterpret_cast<HTREEITEM>(below), TVI_LAST, {}};
    record.item.mask = TVIF_TEXT;
    record.item.pszText = const_cast<LPSTR>(text);
    return SendMessageA(tree, TVM_INSERTITEMA, 0, reinterpret_cast<LPARAM>(&record));
  }
  LPARAM next(WPARAM how, LPARAM from = 0) { return SendMessageA(tree, TVM_GETNEXTITEM, how, from); }
};

}  // namespace

TEST_F(Tree, IsWalkedByKeyboardAlone) {
  SetFocus(tree);
  key(tree, VK_DOWN);
  EXPECT_EQ(next(TVGN_CARET), printers);
  key(tree, VK_DOWN);
  EXPECT_EQ(next(TVGN_CARET), scanners) << "what lies in a closed item has no row";
  key(tree, VK_UP);
  key(tree, VK_RIGHT);
  key(tree, VK_RIGHT);
  EXPECT_EQ(next(TVGN_CARET), office);
  key(tree, VK_LEFT);
  EXPECT_EQ(next(TVGN_CARET), printers);
}

TEST_F(Tree, ForgetsAnItemWithAllBelowIt) {
  EXPECT_EQ(next(TVGN_NEXT, office), home);
  SendMessageA(tree, TVM_SELECTITEM, TVGN_CARET, home);
  SendMessageA(tree, TVM_DELETEITEM, 0, printers);
  EXPECT_EQ(SendMessageA(tree, TVM_GETCOUNT, 0, 0), 1);
  EXPECT_EQ(next(TVGN_CARET), 0);
  EXPECT_EQ(next(TVGN_PARENT, home), 0) << "its handle is no longer good";
  EXPECT_FALSE(SendMessageA(tree, TVM_SELECTITEM, TVGN_CARET, home));
}
