/*
 * Runs dialogs and message boxes as a program would and works them as a person would, by mouse and
 * keys. Desk::run gives back a future while the dialog is open; the test then finds the window by
 * its title, acts on it, and reads the dialog's answer from the future. That get() waits for the
 * dialog to end, so a test has to close what it opened first. Many tests share one template from
 * the resources, opened by open(), and differ in the handler. The last suite has no Desk and
 * checks what happens when nobody is there to answer.
 */
#include <gtest/gtest.h>

#include <cstring>

#include "platform/gui/dialogs/TestDialog.h"

using namespace platform;

namespace {

constexpr int kAddPort = 1103;

/// Whatever the handler refers to must outlive the desk, which closes the dialog when a test has failed.
std::future<INT_PTR> open(Desk& desk, Handler handler = endByButton) {
  // The handler is captured by value because open() returns while the dialog is still running.
  return desk.run([=] { return runTestDialog(dialogTemplate(kAddPort), handler); });
}

std::vector<DWORD> copyTemplate() {
  DWORD size = SizeofResource(nullptr, FindResourceA(nullptr, MAKEINTRESOURCEA(kAddPort), RT_DIALOG));
  // One DWORD more than the whole ones covers a remainder: 10 bytes give 10 / 4 + 1 = 3 DWORDs.
  // Using DWORDs also gives the copy the alignment that a dialog template needs.
  std::vector<DWORD> copy(size / sizeof(DWORD) + 1);
  memcpy(copy.data(), dialogTemplate(kAddPort), size);
  return copy;
}

TEST(Dialogs, StandsInPixelsAsItsTemplateSaysInUnits) {
  std::vector<DWORD> centred = copyTemplate();
  auto dialog = reinterpret_cast<DLGTEMPLATE*>(centred.data());
  // Only the copy can be changed; the resource itself is read-only.
  dialog->style |= DS_CENTER;
  Desk desk;
  auto result = desk.run([&] { return runTestDialog(dialog, endByButton); });
  auto addPort = desk.window("AddPort");

  EXPECT_EQ(addPort.area(), (Area{0, 0, 474, 469}));
  // 275 is (1024 - 474) / 2, and 149 is (768 - 469) / 2 rounded down, as centring on a screen of
  // 1024 by 768 gives.
  EXPECT_EQ(addPort.left(), 275);
  EXPECT_EQ(addPort.top(), 149);
  const Area client = addPort.inside();
  EXPECT_EQ(client, (Area{3, 22, 468, 444}));
  // These places count from the client area, while area(id) counts from the window's corner.
  // Control 1000 is thus expected at 93 + 3 = 96 and 28 + 22 = 50, where the pixels below look for
  // its border.
  const std::pair<int, Area> places[] = {{1000, {93, 28, 284, 23}},
                                         {1001, {39, 98, 212, 16}},
                                         {1002, {65, 127, 258, 23}},
                                         {1036, {86, 374, 39, 20}},
                                         {1035, {125, 374, 21, 20}}};
  for (auto& [id, place] : places)
    EXPECT_EQ(addPort.area(id), (Area{place.x + client.x, place.y + client.y, place.width, place.height}))
        << id;
  // Counted from the corner of the whole window, so 473, 468 is the last pixel of 474 by 469, and
  // row 21 is the last one above the client area.
  const std::tuple<int, int, const char*> pixels[] = {
      {0, 0, "D4D0C8"},     {1, 1, "FFFFFF"},     {472, 467, "808080"}, {473, 468, "404040"},  // frame
      {3, 3, "0A246A"},     {237, 3, "5877AD"},   {470, 3, "A6CAF0"},   {3, 21, "D4D0C8"},     // caption
      {266, 428, "FFFFFF"}, {339, 449, "808080"}, {340, 450, "404040"},                        // Cancel
      {96, 50, "808080"},   {97, 51, "404040"},   {98, 52, "FFFFFF"},   {379, 72, "FFFFFF"}};  // field 1000
  for (auto& [x, y, colour] : pixels) EXPECT_EQ(addPort.colour(x, y), colour) << x << ", " << y;
  addPort.click(IDCANCEL);
  EXPECT_EQ(result.get(), IDCANCEL);
}

TEST(Dialogs, CanBeFilledAndAcceptedByKeyboardAlone) {
  Desk desk;
  auto result = open(desk);
  auto addPort = desk.window("AddPort");
  // After the first letter key, nothing names a control: the text goes wherever the keys have led
  // the focus.
  addPort.key("Alt+P").type("Office").key("Alt+S").key("Tab").type("10.0.0.5").key("Enter");
  EXPECT_EQ(addPort.text(1000), "Office");
  EXPECT_EQ(addPort.text(1002), "10.0.0.5");
  EXPECT_FALSE(addPort.isGone()) << "OK is disabled";

  // Enter did nothing while OK was disabled. The same key now ends the dialog, so it was the
  // button's state that held it back.
  EnableWindow(GetDlgItem(FindWindowA(nullptr, "AddPort"), IDOK), TRUE);
  addPort.key("Enter");
  EXPECT_EQ(result.get(), IDOK);
}

// A person sees one window: Tab goes through all that can be reached, and back the same way. A radio group is one stop.
TEST(Dialogs, TabComesToEachControlOnce) {
  Desk desk;
  auto result = open(desk);
  auto addPort = desk.window("AddPort");
  std::vector<int> order;
  // A focus on a control that is not listed adds nothing, so the order comes out too short and the
  // comparison fails.
  auto note = [&] {
    for (int id : {1000, 1001, 1003, 1002, 1013, 1008, 1028, 1034, 1036, 1, 2, 1029})
      if (addPort.hasFocus(id)) order.push_back(id);
  };
  // The click checks 1003, which makes it the stop of its radio group; 1001 must not turn up in
  // the order.
  addPort.click(1003);
  // Six stops and a seventh round to see the first again. Each round notes before it presses Tab,
  // so the loop leaves the focus one further, on 1002.
  for (int i = 0; i < 7; ++i) {
    note();
    addPort.key("Tab");
  }
  EXPECT_EQ(order, (std::vector{1003, 1002, 1028, 2, 1029, 1000, 1003}));
  order.clear();
  // Here the key comes before the note. From 1002 the way back is 1003, 1000, 1029, the reverse of
  // the way forward.
  for (int i = 0; i < 3; ++i) {
    addPort.key("Shift+Tab");
    note();
  }
  EXPECT_EQ(order, (std::vector{1003, 1000, 1029}));
  addPort.key("Escape");
  EXPECT_EQ(result.get(), IDCANCEL);
}

TEST(Dialogs, RadioButtonReportsOneClickHoweverItIsReached) {
  // The handler counts on the dialog's thread while the test reads here, hence the atomic. It is
  // declared before the desk so that it outlives the dialog.
  std::atomic<int> clicks = 0;
  Desk desk;
  auto result = open(desk, [&](HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) -> INT_PTR {
    if (message == WM_COMMAND && (LOWORD(wParam) == 1001 || LOWORD(wParam) == 1003)) ++clicks;
    // SetFocus works only on windows of the calling thread, so the test sends WM_APP and lets the
    // dialog do it. SendMessageA returns after the handler has, and the count can be compared at
    // once.
    if (message == WM_APP) SetFocus(GetDlgItem(dialog, 1001));
    return endByButton(dialog, message, wParam, lParam);
  });
  auto addPort = desk.window("AddPort");
  addPort.click(1003);
  EXPECT_EQ(clicks, 1) << "by mouse";
  SendMessageA(FindWindowA(nullptr, "AddPort"), WM_APP, 0, 0);
  EXPECT_EQ(clicks, 2) << "by the focus";
  EXPECT_TRUE(addPort.isChecked(1001));
  // The arrow moves the focus and the check together, which must still count as one click and not
  // two.
  addPort.key("Down");
  EXPECT_EQ(clicks, 3) << "by an arrow";
  EXPECT_TRUE(addPort.isChecked(1003));
  addPort.key("Alt+S");
  EXPECT_EQ(clicks, 4) << "by its letter";
  addPort.key("Escape");
  EXPECT_EQ(result.get(), IDCANCEL);
}

TEST(Dialogs, StaysOpenWhileItsCancelIsDisabled) {
  Desk desk;
  auto result = open(desk);
  auto addPort = desk.window("AddPort");
  EnableWindow(GetDlgItem(FindWindowA(nullptr, "AddPort"), IDCANCEL), FALSE);
  // Both ways out are tried, the key and the closing of the window; neither may end the dialog
  // while Cancel is disabled.
  addPort.key("Escape").close();
  EXPECT_FALSE(addPort.isGone());
  EnableWindow(GetDlgItem(FindWindowA(nullptr, "AddPort"), IDCANCEL), TRUE);
  addPort.close();
  EXPECT_EQ(result.get(), IDCANCEL);
}

TEST(Dialogs, EndsBeforeItIsShown) {
  // Ends the dialog while it is still being set up. The answer 0x10010 does not fit into 16 bits:
  // cut to a word it would come back as 0x10.
  auto endAtOnce = [](HWND dialog, UINT message, WPARAM, LPARAM) -> INT_PTR {
    return message == WM_INITDIALOG && EndDialog(dialog, 0x10010);
  };
  EXPECT_EQ(runTestDialog(dialogTemplate(kAddPort), endAtOnce), 0x10010);
  // Without a template no dialog can be made, and -1 tells this from an answer.
  EXPECT_EQ(runTestDialog(nullptr), -1);
}

TEST(Dialogs, EndsAlsoByAWorker) {
  Desk desk;
  auto result = open(desk);
  auto addPort = desk.window("AddPort");
  // The test's thread is not the one that runs the dialog, yet the whole answer must arrive there
  // and end it.
  ASSERT_TRUE(EndDialog(FindWindowA(nullptr, "AddPort"), 0x10010));
  EXPECT_EQ(result.get(), 0x10010);
  EXPECT_FALSE(EndDialog(nullptr, 0));
}

// The next question may stand at the same place, and nobody has read it yet.
TEST(Dialogs, ASecondClickDoesNotAnswerTheNextQuestion) {
  Desk desk;
  // Both boxes run in one task, so the second opens as soon as the first is answered. Only the
  // second answer reaches the future.
  auto result = desk.run([] {
    MessageBoxA(nullptr, "Go on?", "First", MB_YESNO);
    return MessageBoxA(nullptr, "Go on?", "Second", MB_YESNO);
  });
  // The first of the two clicks answers this box, and the other must not reach the box that
  // follows. If it did, the result would be IDYES and not the IDNO chosen below.
  desk.window("First").doubleClick(IDYES);
  auto second = desk.window("Second");
  EXPECT_FALSE(second.isGone());
  second.click(IDNO);
  EXPECT_EQ(result.get(), IDNO);
}

// A menu does so: it goes, with the library that it came from, and asks something from the same handler.
TEST(Dialogs, HandlerMayDestroyItsWindowAndRunAnotherDialog) {
  // All that the two handlers refer to is declared before the desk, and so is still there if the
  // desk has to close the dialogs.
  std::atomic<bool> isGone = false;
  std::atomic<int> lateMessages = 0;
  std::vector<DWORD> library = copyTemplate();
  Handler menu = [&](HWND window, UINT message, WPARAM wParam, LPARAM) -> INT_PTR {
    // Adds 1 for each message that comes after the window was destroyed, and 0 before that.
    lateMessages += isGone;
    if (message != WM_COMMAND || LOWORD(wParam) != 1029) return FALSE;
    // Has to be read before DestroyWindow, as a destroyed window has no parent to ask for.
    HWND owner = GetParent(window);
    DestroyWindow(window);
    isGone = true;
    library = {};
    SetWindowTextA(owner, "Asking");
    runTestDialog(dialogTemplate(kAddPort), endByButton, owner);
    // DefDlgProcA is still waiting for this answer, although the window it was called for is gone.
    return TRUE;
  };
  Desk desk;
  auto result = open(desk, [&](HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) -> INT_PTR {
    if (message == WM_INITDIALOG) SetWindowTextA(dialog, "Owner");
    if (message == WM_COMMAND && LOWORD(wParam) == 1028) {
      // The menu has no message loop of its own; the loop of its owner serves it. Its handler
      // travels as an address in the parameter, so menu must live as long as the window.
      HWND window = CreateDialogIndirectParamA(nullptr, reinterpret_cast<DLGTEMPLATE*>(library.data()),
                                               dialog, callHandler, reinterpret_cast<LPARAM>(&menu));
      SetWindowTextA(window, "Menu");
      ShowWindow(window, SW_SHOW);
    }
    return endByButton(dialog, message, wParam, lParam);
  });
  desk.window("Owner").click(1028);
  desk.window("Menu").click(1029);
  desk.window("AddPort").click(IDCANCEL);
  // The dialog that the menu's handler ran is closed, and its owner must be active again and able
  // to take the click below.
  EXPECT_TRUE(desk.window("Asking").isActive());
  EXPECT_EQ(lateMessages, 0);
  desk.window("Asking").click(IDCANCEL);
  EXPECT_EQ(result.get(), IDCANCEL);
}

// One row of the table below: the kind of box, the key to press and the button it should stand
// for.
struct Question {
  UINT type;
  const char* key;
  int answer;  // 0: the key means nothing
};

TEST(Dialogs, MessageBoxBreaksLongPaths) {
  std::string path = "C:\\";
  // The text holds a backslash and the letter n, not a line break. Each round adds 82 letters, of
  // which 57 in a row have neither a space nor a backslash, so breaking at those alone is not
  // enough.
  for (int i = 0; i < 12; ++i) path += "a folder with a name and\\nothingbutletters" + std::string(40, 'x');
  Desk desk;
  auto result =
      desk.run([&] { return MessageBoxA(nullptr, ("There is no " + path).c_str(), "Error", MB_OK); });
  auto box = desk.window("Error");
  EXPECT_LT(box.area().width, 500);
  EXPECT_EQ(box.flaws(), "");
  // Breaking the lines must not add or lose a letter of the text.
  EXPECT_EQ(box.message(), "There is no " + path);
  box.click("OK");
  EXPECT_EQ(result.get(), IDOK);
}

TEST(Dialogs, MessageBoxAnswersByKeys) {
  // A box with Yes and No has no Cancel, so Escape must leave it open. With OK alone, Escape means
  // OK.
  const Question questions[] = {{MB_YESNO, "Escape", 0},
                                {MB_OK | MB_ICONERROR, "Enter", IDOK},
                                {MB_OK | MB_ICONWARNING, "Escape", IDOK},
                                {MB_OKCANCEL | MB_ICONQUESTION, "Escape", IDCANCEL},
                                {MB_OKCANCEL | MB_DEFBUTTON2, "Enter", IDCANCEL},
                                {MB_YESNO | MB_ICONINFORMATION, "n", IDNO}};
  Desk desk;
  for (auto& [type, key, answer] : questions) {
    auto result =
        desk.run([type = type] { return MessageBoxA(nullptr, "Replace a && b?", "Question", type); });
    auto box = desk.window("Question");
    // Both ampersands have to be shown, since the text of a box has no access keys.
    EXPECT_EQ(box.message(), "Replace a && b?");
    box.key(key);
    EXPECT_EQ(box.isGone(), answer != 0);
    // Closing the window must be ignored as Escape was; only then does Alt+Y answer, which is why
    // IDYES is expected for a 0.
    if (!answer) box.close().key("Alt+Y");
    EXPECT_EQ(result.get(), answer ? answer : IDYES) << type << " " << key;
  }
}

TEST(DialogsWithoutPeople, AnswerByThemselves) {
  // Nobody is at a desk here, so each call has to return by itself: the box with its default
  // button, here the second, and the dialogs with IDCANCEL.
  EXPECT_EQ(MessageBoxA(nullptr, "Go on?", "Question", MB_YESNO | MB_DEFBUTTON2), IDNO);
  EXPECT_EQ(runTestDialog(dialogTemplate(kAddPort), endByButton), IDCANCEL);
  EXPECT_EQ(runTestDialog(dialogTemplate(kAddPort)), IDCANCEL) << "although it does not react to its Cancel";
}

}  // namespace
