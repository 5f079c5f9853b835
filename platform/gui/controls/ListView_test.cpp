/*
 * Tests a list view through the messages a program sends and the clicks and keys of a person, and
 * at the end the masking of image lists. The Report fixture makes a list of two columns and three
 * rows, gives it the focus and discards what the parent has heard so far. Where the order of
 * events matters, a test sets onReport and reads the list from inside the notification, which
 * shows what a program would find at that very moment.
 */
#include "platform/gui/controls/TestParent.h"

using namespace platform;

namespace {

LRESULT send(HWND list, UINT message, WPARAM wParam = 0, const void* lParam = nullptr) {
  return SendMessageA(list, message, wParam, reinterpret_cast<LPARAM>(lParam));
}
int append(HWND list, const char* text, LPARAM data = 0) {
  // Row 1000 lies beyond the end, so the item lands after the last row, and the answer is the row
  // it really got.
  LVITEMA item{LVIF_TEXT | LVIF_PARAM, 1000, 0, 0, 0, const_cast<LPSTR>(text), 0, 0, data, 0};
  return static_cast<int>(send(list, LVM_INSERTITEMA, 0, &item));
}
std::string textAt(HWND list, int row, int column = 0) {
  char text[50];
  LVITEMA item{LVIF_TEXT, row, column, 0, 0, text, sizeof text, 0, 0, 0};
  send(list, LVM_GETITEMTEXTA, static_cast<WPARAM>(row), &item);
  return text;
}
int selected(HWND list) {
  return static_cast<int>(SendMessageA(list, LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED));
}

struct Report : testing::Test {
  TestParent parent;
  HWND list = parent.add(WC_LISTVIEWA, "", LVS_REPORT | LVS_SINGLESEL | LVS_SHOWSELALWAYS | WS_BORDER,
                         {10, 10, 210, 110});

  void SetUp() override {
    for (auto* title : {"Name", "Value"}) {
      LVCOLUMNA column{LVCF_TEXT | LVCF_WIDTH, 0, 80, const_cast<LPSTR>(title), 0, 0, 0, 0};
      // Place 100 is cut to the number of columns, so the titles land at 0 and 1 in the order of
      // the loop.
      send(list, LVM_INSERTCOLUMNA, 100, &column);
    }
    for (auto* text : {"10.0.0.5", "10.0.0.17", "Printer"}) append(list, text);
    SetFocus(list);
    parent.heard();
  }
  /// The middle of a row's text.
  POINT in(int row) {
    // LVM_GETITEMRECT reads the wanted part from the left field before it writes the rectangle
    // there.
    RECT label{LVIR_LABEL, 0, 0, 0};
    send(list, LVM_GETITEMRECT, static_cast<WPARAM>(row), &label);
    return {(label.left + label.right) / 2, (label.top + label.bottom) / 2};
  }
};

}  // namespace

TEST_F(Report, TellsOfKeysBeforeTheSelectionMovesAndOfClicksAfter) {
  std::string seen;
  parent.onReport = [&](int, int code) {
    if (code == static_cast<int>(LVN_KEYDOWN)) seen += "key at " + std::to_string(selected(list)) + " ";
    if (code == static_cast<int>(NM_CLICK)) seen += "click at " + std::to_string(selected(list)) + " ";
  };
  click(list, in(1));
  key(list, VK_DOWN);
  // The click is told when row 1 is already selected, the key while row 1 still is; only
  // afterwards does the selection reach row 2.
  EXPECT_EQ(seen, "click at 1 key at 1 ");
  EXPECT_EQ(selected(list), 2);
  EXPECT_EQ(send(list, LVM_GETSELECTIONMARK), 2);
  click(list, {150, 90});
  EXPECT_EQ(selected(list), -1) << "beside the rows";
}

TEST_F(Report, FindsWholeTextsInAnyCapitals) {
  auto find = [&](const char* text, UINT flags = 0) {
    LVFINDINFOA wanted{LVFI_STRING | flags, text, 0, {}, 0};
    return send(list, LVM_FINDITEMA, static_cast<WPARAM>(-1), &wanted);
  };
  EXPECT_EQ(find("PRINTER"), 2);
  EXPECT_EQ(find("10.0.0.1"), -1);
  EXPECT_EQ(find("10.0.0.1", LVFI_PARTIAL), 1);
}

TEST_F(Report, HasTheNewRowWhenItTellsOfIt) {
  std::string seen;
  parent.onReport = [&](int, int code) {
    if (code == static_cast<int>(LVN_INSERTITEM)) seen = textAt(list, 3);
  };
  EXPECT_EQ(append(list, "new"), 3);
  EXPECT_EQ(seen, "new");
}

TEST_F(Report, GivesTheLastColumnTheRest) {
  SendMessageA(list, LVM_SETCOLUMNWIDTH, 1, LVSCW_AUTOSIZE_USEHEADER);
  RECT client{};
  GetClientRect(list, &client);
  // Column 0 keeps its 80 from SetUp, so column 1 must take the client width less 80.
  EXPECT_EQ(send(list, LVM_GETCOLUMNWIDTH, 0) + send(list, LVM_GETCOLUMNWIDTH, 1), client.right);
}

TEST_F(Report, ChecksByMouseAndSpace) {
  SendMessageA(list, LVM_SETEXTENDEDLISTVIEWSTYLE, 0, LVS_EX_CHECKBOXES);
  auto state = [&](int row) {
    return SendMessageA(list, LVM_GETITEMSTATE, static_cast<WPARAM>(row), LVIS_STATEIMAGEMASK);
  };
  // The rows were there before the style, so this shows that switching it on gives them empty
  // boxes.
  EXPECT_EQ(state(0), 0x1000);
  click(list, {6, in(0).y});
  EXPECT_EQ(state(0), 0x2000);
  // A click on the text moves the focus without checking the box; had it checked it, the space bar
  // would clear it again.
  click(list, in(1));
  key(list, VK_SPACE);
  EXPECT_EQ(state(1), 0x2000);
}

TEST_F(Report, ShowsRowsThatStandBelow) {
  // Three rows from SetUp and 20 more make 23, so the last is row 22.
  for (int i = 0; i < 20; ++i) append(list, "more");
  POINT last = in(22);
  EXPECT_GT(last.y, 100);
  SendMessageA(list, LVM_ENSUREVISIBLE, 22, FALSE);
  // Asked anew, because scrolling has moved the row and last holds its old place.
  EXPECT_LT(in(22).y, 100);
  LVHITTESTINFO question{in(22), 0, 0, 0};
  EXPECT_EQ(send(list, LVM_HITTEST, 0, &question), 22);
}

TEST(ImageList, ShowsWhatIsBehindTheMaskColour) {
  constexpr COLORREF kKey = RGB(0, 255, 0);
  Sheet sheet(4, 2);
  // One line of four pixels becomes two pictures of two. The second pixel and the third have the
  // key colour, so each picture has one solid and one open pixel.
  DWORD pixels[] = {0xFF0000, 0x00FF00, 0x00FF00, 0x123456};
  HBITMAP bitmap = CreateBitmap(4, 1, 1, 32, pixels);
  HIMAGELIST list = ImageList_Create(2, 1, ILC_COLOR32 | ILC_MASK, 0, 1);
  EXPECT_EQ(ImageList_AddMasked(list, bitmap, kKey), 0);
  EXPECT_EQ(ImageList_GetImageCount(list), 2);
  EXPECT_TRUE(ImageList_Draw(list, 0, sheet, 0, 0, ILD_TRANSPARENT));
  EXPECT_TRUE(ImageList_Draw(list, 1, sheet, 2, 0, ILD_TRANSPARENT));
  EXPECT_EQ(sheet.at(0, 0), 0xFF0000u);
  EXPECT_EQ(sheet.at(1, 0), 0xD4D0C8u);
  EXPECT_EQ(sheet.at(2, 0), 0xD4D0C8u);
  EXPECT_EQ(sheet.at(3, 0), 0x123456u);
  EXPECT_TRUE(ImageList_Destroy(list));
  // A handle already destroyed must be refused with FALSE.
  EXPECT_FALSE(ImageList_Destroy(list));
  DeleteObject(bitmap);
}
