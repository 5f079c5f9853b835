/*
 * Drives real windows through Desk and checks what DeskWindow reads back. The windows belong to
 * the class "Notes", whose procedure adds a word to the title for what reaches it, so the title is
 * the record that several tests compare. showNotes opens such a window and runs its message loop
 * until the window is destroyed; its result, 3, shows that the loop ended in the regular way.
 */
#include "platform/computer/Desk.h"

#include <gmock/gmock.h>
#include <winuser.h>

#include <algorithm>

#include "platform/computer/TestProgram.h"

namespace {

using platform::Computer;
using platform::Desk;
using platform::DeskWindow;
using platform::Program;
using testing::AllOf;
using testing::HasSubstr;

// Must exist before WM_COPY is posted and stay open until the window's thread has ended.
HANDLE gate;  // WM_COPY waits for it

/// Writes into its title what it is told.
LRESULT CALLBACK note(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  auto add = [&](const std::string& what) {
    char title[200];
    GetWindowTextA(window, title, sizeof title);
    // The comma yields 0 whatever SetWindowTextA returns, so the procedure can return add's result
    // as "handled".
    return SetWindowTextA(window, (title + what).c_str()), 0;
  };
  switch (message) {
    case WM_LBUTTONDOWN:
      return add(" click");
    case WM_LBUTTONDBLCLK:
      return add(" double");
    case WM_CHAR:
      return add(std::string(1, static_cast<char>(wParam)));
    case WM_KEYDOWN:
      // Other keys are swallowed here without a note; their characters arrive separately as
      // WM_CHAR.
      return wParam == VK_F1 ? add(" help") : 0;
    case WM_ACTIVATE:
      return LOWORD(wParam) == WA_INACTIVE ? add(" left") : 0;
    case WM_COPY:
      WaitForSingleObject(gate, INFINITE);
      return 0;
    case WM_DESTROY:
      // The number comes out of GetMessageA's last message as wParam, and so becomes the result of
      // showNotes.
      PostQuitMessage(3);
      return 0;
  }
  return DefWindowProcA(window, message, wParam, lParam);
}

/// Opens such a window, and works for it until it is closed.
WPARAM showNotes(const char* title, int x = 100, void (*fill)(HWND) = nullptr) {
  WNDCLASSA kind{};
  // Without this style Windows sends no WM_LBUTTONDBLCLK, and a test could not notice two clicks
  // that were taken for a double one.
  kind.style = CS_DBLCLKS;
  kind.lpfnWndProc = note;
  kind.hbrBackground = reinterpret_cast<HBRUSH>(COLOR_INFOBK + 1);
  kind.lpszClassName = "Notes";
  RegisterClassA(&kind);
  HWND window = CreateWindowExA(0, "Notes", title, WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_VISIBLE, x, 100,
                                200, 100, nullptr, nullptr, nullptr, nullptr);
  // Runs on the thread that owns the window, before its loop starts, so the controls belong to
  // that same thread.
  if (fill) fill(window);
  MSG message;
  while (GetMessageA(&message, nullptr, 0, 0)) {
    TranslateMessage(&message);
    DispatchMessageA(&message);
  }
  return message.wParam;
}

TEST(Desk, ClicksTypesAndSeesWhatComesOfIt) {
  Desk desk;
  auto code = desk.run([] { return showNotes("Notes:"); });
  auto window = desk.window("Notes:");
  EXPECT_EQ(window.colour(100, 60), "FFFFE1");
  // Two clicks at one place must not merge, so the title gets " click" twice and no " double". The
  // capital B needs Shift, and \xFC is a character outside the table of signs.
  window.clickAt(50, 50).clickAt(50, 50).type("aB-\xFC").key("F1");
  EXPECT_EQ(window.title(), "Notes: click clickaB-\xFC help");
  window.close();
  EXPECT_EQ(code.get(), 3u);
  EXPECT_TRUE(window.isGone());
}

TEST(Desk, TellsWhatThereIsInsteadOfWhatIsMissing) {
  Desk desk;
  auto code = desk.run([] { return showNotes("Here"); });
  auto window = desk.window("Here");
  try {
    window.click("Print");
    FAIL() << "there is no such button";
  } catch (const Desk::Missing& missing) {
    EXPECT_THAT(missing.what(), HasSubstr("\"Here\" has no \"Print\""));
    // The position is counted from the window's own corner, hence (0, 0) although it was opened at
    // (100, 100).
    EXPECT_THAT(missing.what(), HasSubstr("\"Here\" 200 x 100 at (0, 0), active"));
  }
}

TEST(Desk, FindsWhatIsUntidy) {
  Desk desk;
  auto code = desk.run([] {
    return showNotes("Untidy", 100, [](HWND window) {
      auto add = [&](int id, const char* kind, const char* text, DWORD style, int x, int y, int width) {
        CreateWindowExA(0, kind, text, WS_CHILD | WS_VISIBLE | style, x, y, width, 20, window,
                        reinterpret_cast<HMENU>(static_cast<INT_PTR>(id)), nullptr, nullptr);
      };
      add(1, "Static", "Paper:", SS_LEFT, 0, 0, 40);
      add(2, "Static", "Paper and other things", SS_LEFT, 0, 20, 40);
      add(3, "Button", "Print", BS_PUSHBUTTON, 60, 0, 40);
      add(4, "Button", "", BS_PUSHBUTTON, 90, 10, 40);
      // The group box is a ground: control 6 lies wholly on it and is no flaw.
      add(5, "Button", "", BS_GROUPBOX, 0, 50, 100);
      add(6, "Static", "", SS_LEFT, 10, 50, 20);
      add(7, "Static", "", SS_LEFT, 180, 0, 40);
      add(8, "Button", "&Go", BS_PUSHBUTTON, 110, 50, 40);
      // Its letter is "p"; the "g" behind the second mark does not count, so it does not clash
      // with "&Go".
      add(9, "Button", "Sto&p && &go", BS_PUSHBUTTON, 100, 30, 80);
      add(10, "Static", "Ri&g", SS_LEFT, 150, 50, 40);
    });
  });
  auto window = desk.window("Untidy");
  EXPECT_THAT(window.flaws(),
              AllOf(HasSubstr("2 \"Paper and other things\" is cut off\n"), HasSubstr("\"Print\""),
                    HasSubstr(" lie on each other\n"), HasSubstr("7 \"\" lies beyond the edge\n"),
                    HasSubstr("\"&Go\" and \"Ri&g\" have the same letter\n")));
  // The four are the text of 2, the overlap of 3 and 4 by 10 x 10 pixels, 7 reaching to 220 in a
  // window 200 wide, and the letter "g" of 8 and 10.
  EXPECT_EQ(std::ranges::count(window.flaws(), '\n'), 4);
  window.close();
  code.get();
}

TEST(Desk, TellsWhatAThreadWorksOnThatDoesNotRest) {
  // Stays open once it is set, and starts closed, so WM_COPY holds the thread until SetEvent.
  gate = CreateEventA(nullptr, TRUE, FALSE, nullptr);
  Desk desk;
  auto code = desk.run([] { return showNotes("Busy"); });
  desk.window("Busy");
  // Posted, not sent: SendMessageA would hold the test itself until the gate opens.
  PostMessageA(FindWindowA("Notes", "Busy"), WM_COPY, 0, 0);
  desk.until([&] { return desk.list().find("its thread works on WM_COPY for") != std::string::npos; });
  // Has to come before the next use of the window, since close waits for its thread to rest.
  SetEvent(gate);
  desk.window("Busy").close();
  code.get();
  CloseHandle(gate);
}

TEST_PROGRAM(notes) {
  // At 400 it lies clear of the first window, which reaches from 100 to 300, so a click on one
  // cannot hit the other.
  return static_cast<uint32_t>(showNotes("Second", 400));
}

// A person works in one program at a time.
TEST(Desk, LeavesOneProgramForAnother) {
  Desk desk;
  auto code = desk.run([] { return showNotes("First"); });
  auto first = desk.window("First");
  Program program = Computer::own().start("notes");
  auto second = desk.window("Second");
  // The second window takes the activation from the first, which notes " left". The click then
  // turns this round, and the second notes the same.
  desk.until([&] { return first.title() == "First left"; });
  first.clickAt(50, 50);
  desk.until([&] { return second.title() == "Second left"; });
  EXPECT_TRUE(first.isActive());
  second.close();
  EXPECT_EQ(program.wait(), 3u);
}

}  // namespace
