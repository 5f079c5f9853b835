/*
 * Drives fields by the messages that programs, keys and mouse would send, and checks text,
 * selection, reports and pixels. Each test makes its own TestParent, whose heard() is expected to
 * give only what was reported since it was last asked. Positions and line breaks rest on the width
 * of the letters in the font used here.
 */
#include "platform/gui/controls/TestParent.h"

using namespace platform;

namespace {

constexpr DWORD kField = ES_AUTOHSCROLL | WS_BORDER;

void select(HWND edit, int from, int to) {
  SendMessageA(edit, EM_SETSEL, static_cast<WPARAM>(from), to);
}

}  // namespace

TEST(Edit, TakesWhatIsTypedAsItsStyleWantsIt) {
  struct {
    DWORD style;
    const char* typed;
    const char* text;
  } const fields[] = {
      {0, "Office 2", "Office 2"}, {0, "Offics\be", "Office"},
      {ES_NUMBER, "1a2.3", "123"}, {ES_UPPERCASE, "k\xFC\x63he", "K\xDC\x43HE"},
      {ES_READONLY, "no", ""},     {0, "one\rline", "oneline"},
  };
  for (auto& field : fields) {
    // A new parent and field for each row, so that no text is carried over.
    TestParent parent;
    HWND edit = parent.add("EDIT", "", kField | field.style);
    type(edit, field.typed);
    EXPECT_EQ(textOf(edit), field.text) << field.typed;
  }
}

TEST(Edit, ReportsEveryChangeAndLimitsOnlyTyping) {
  TestParent parent;
  HWND edit = parent.add("EDIT", "", kField);
  SendMessageA(edit, EM_LIMITTEXT, 3, 0);
  type(edit, "abcd");
  // Each letter taken gives EN_UPDATE (1024) and EN_CHANGE (768). The fourth finds no room and
  // gives only EN_MAXTEXT (1281).
  EXPECT_EQ(parent.heard(), "1:1024 1:768 1:1024 1:768 1:1024 1:768 1:1281");
  EXPECT_EQ(textOf(edit), "abc");
  // The limit of 3 still stands, but does not bind the program.
  SetWindowTextA(edit, "by the program");
  EXPECT_EQ(parent.heard(), "1:1024 1:768");
  EXPECT_EQ(textOf(edit), "by the program");
}

TEST(Edit, TakesOneStepBackAndForth) {
  TestParent parent;
  HWND edit = parent.add("EDIT", "old", kField);
  // With everything selected, the first letter replaces "old" and the other two join the same
  // step.
  select(edit, 0, -1);
  type(edit, "new");
  SendMessageA(edit, EM_UNDO, 0, 0);
  EXPECT_EQ(textOf(edit), "old");
  SendMessageA(edit, EM_UNDO, 0, 0);
  EXPECT_EQ(textOf(edit), "new");
  SendMessageA(edit, EM_EMPTYUNDOBUFFER, 0, 0);
  EXPECT_FALSE(SendMessageA(edit, EM_UNDO, 0, 0));
}

TEST(Edit, CopiesToOtherFieldsButNoPassword) {
  constexpr const char *kCopy = "\x03", *kPaste = "\x16", *kCut = "\x18";
  TestParent parent;
  HWND from = parent.add("EDIT", "10.0.0.5", kField), to = parent.add("EDIT", "", kField);
  HWND secret = parent.add("EDIT", "secret", kField | ES_PASSWORD);
  select(from, 5, -1);
  type(from, kCut);
  select(secret, 0, -1);
  // Must leave the clipboard as it was: the paste that follows still finds "0.5", cut from index 5
  // on.
  type(secret, kCopy);
  type(to, kPaste);
  EXPECT_EQ(textOf(from), "10.0.");
  EXPECT_EQ(textOf(to), "0.5");
}

TEST(Edit, SelectsByKeyboardAndMouse) {
  TestParent parent;
  HWND edit = parent.add("EDIT", "one two three", kField, {0, 0, 200, 20});
  auto selection = [&] { return SendMessageA(edit, EM_GETSEL, 0, 0); };
  key(edit, VK_END);
  EXPECT_EQ(selection(), MAKELONG(13, 13));
  key(edit, VK_HOME);
  key(edit, VK_RIGHT);
  EXPECT_EQ(selection(), MAKELONG(1, 1));
  press(edit, {2, 5});
  // Far beyond the last letter, which gives the end of the text, 13, while the anchor stays at 0.
  SendMessageA(edit, WM_MOUSEMOVE, MK_LBUTTON, MAKELONG(190, 5));
  release(edit, {190, 5});
  EXPECT_EQ(selection(), MAKELONG(0, 13));
  press(edit, {30, 5}, WM_LBUTTONDBLCLK);
  EXPECT_EQ(selection(), MAKELONG(4, 8)) << "a word with its blank";
}

TEST(Edit, BreaksAndScrollsSeveralLines) {
  TestParent parent;
  HWND edit = parent.add("EDIT", "", ES_MULTILINE, {0, 0, 60, 28});
  // Takes away what has been reported so far, so the next look shows the new text alone.
  parent.heard();
  SetWindowTextA(edit, "one\r\ntwo three four");
  EXPECT_EQ(parent.heard(), "") << "only fields of one line tell";
  EXPECT_EQ(SendMessageA(edit, EM_GETLINECOUNT, 0, 0), 3);
  // The first byte makes the size 20 in a little-endian WORD. The zeros behind it end the string,
  // as EM_GETLINE writes none.
  char line[20]{20};
  SendMessageA(edit, EM_GETLINE, 1, reinterpret_cast<LPARAM>(line));
  EXPECT_STREQ(line, "two three ");
  // The new style shows its effect when the text is set again: the bar narrows the page, and "two
  // three" no longer fits in one line.
  SetWindowLongA(edit, GWL_STYLE, GetWindowLongA(edit, GWL_STYLE) | LONG{WS_VSCROLL});
  SetWindowTextA(edit, "one\r\ntwo three four");
  EXPECT_EQ(SendMessageA(edit, EM_GETLINECOUNT, 0, 0), 4) << "beside a scroll bar";
}

TEST(Edit, LiesDeepAndIsGreyWhenNobodyCanWrite) {
  TestParent parent(60, 20);
  HWND edit = parent.add("EDIT", "", kField, {0, 0, 60, 20});
  {
    Sheet open = parent.picture();
    // Two rings of the sunken frame, dark grey and darker, and then the white paper.
    EXPECT_EQ(open.at(0, 0), 0x808080u);
    EXPECT_EQ(open.at(1, 1), 0x404040u);
    EXPECT_EQ(open.at(2, 2), 0xFFFFFFu);
    EXPECT_EQ(open.at(59, 19), 0xFFFFFFu);
  }
  SendMessageA(edit, EM_SETREADONLY, TRUE, 0);
  // Read-only, the field asks for its paper by WM_CTLCOLORSTATIC instead of WM_CTLCOLOREDIT, which
  // turns it grey.
  EXPECT_EQ(parent.picture().at(2, 2), 0xD4D0C8u);
}
