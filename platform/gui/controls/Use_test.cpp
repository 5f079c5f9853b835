// Controls as people use them, with mouse and keyboard.

#include <atomic>

#include "platform/computer/Desk.h"
#include "platform/gui/controls/TestParent.h"

using namespace platform;

namespace {

// Each test opens a window, handles it through use() as a person would, and ends with Alt+F4 and
// closed.get(). That last wait matters where the window's code holds references to the test's
// locals. Controls go by number, in the order in which they were added, from 1.
struct Use : testing::Test {
  Desk desk;

  /// Opens a window with what `fill` puts into it.
  std::future<void> open(std::function<void(TestParent&)> fill) {
    return desk.run([fill = std::move(fill)] {
      TestParent parent(300, 120, "Use");
      fill(parent);
      parent.serve();
    });
  }
  DeskWindow use() { return desk.window("Use"); }
};

void addRows(HWND combo, int count) {
  for (int i = 1; i <= count; ++i)
    SendMessageA(combo, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(("Port " + std::to_string(i)).c_str()));
}

}  // namespace

TEST_F(Use, AListOpensBeyondItsWindowAndClosesWithAPressElsewhere) {
  auto closed = open([](TestParent& parent) {
    // The box reaches down to 240 in a window 120 high, so its list has to open outside.
    addRows(parent.add("COMBOBOX", "", CBS_DROPDOWNLIST, {10, 90, 130, 240}), 20);
    parent.add("EDIT", "", ES_AUTOHSCROLL | WS_BORDER, {150, 10, 250, 30});
  });
  use().choose(1, "Port 2");
  EXPECT_EQ(use().chosen(1), "Port 2");
  use().choose(1, "Port 19");  // behind the scroll bar
  EXPECT_EQ(use().chosen(1), "Port 19");
  // Up moves the mark in the open list without choosing. The press on the field closes the list,
  // drops that move and still gives the field the focus.
  use().click(1).key("Up").click(2).type("x");
  EXPECT_TRUE(use().hasFocus(2)) << "the press counted where it landed";
  EXPECT_EQ(use().text(2), "x");
  EXPECT_EQ(use().chosen(1), "Port 19");
  use().click(1);
  auto list = desk.window();
  use().click(1);
  EXPECT_TRUE(list.isGone()) << "a second click closes it";
  use().key("Alt+F4");
  closed.get();
}

TEST_F(Use, ATipComesWhenThePointerRestsAndGoesWithAClick) {
  std::atomic<HWND> tip = nullptr;
  auto closed = open([&](TestParent& parent) {
    HWND button = parent.add("BUTTON", "Ink", BS_PUSHBUTTON);
    tip = CreateWindowExA(WS_EX_TOPMOST, TOOLTIPS_CLASSA, nullptr, WS_POPUP, 0, 0, 0, 0, parent, nullptr,
                          nullptr, nullptr);
    // An array, as TOOLINFOA takes a writable pointer. It is gone when the lambda returns, so the
    // tip has to show its own copy.
    char text[] = "Shows the ink levels";
    TOOLINFOA tool{sizeof tool, TTF_IDISHWND | TTF_SUBCLASS,
                   parent,      reinterpret_cast<UINT_PTR>(button),
                   {},          nullptr,
                   text,        0};
    SendMessageA(tip, TTM_ADDTOOLA, 0, reinterpret_cast<LPARAM>(&tool));
  });
  use().hover(1);
  desk.until([&] { return IsWindowVisible(tip); });
  EXPECT_TRUE(use().isActive());
  // A popup that comes and goes takes the activation for a moment; the tip has to outlive this.
  DestroyWindow(CreateWindowExA(0, "STATIC", "", WS_POPUP | WS_VISIBLE, 500, 500, 10, 10, nullptr, nullptr,
                                nullptr, nullptr));
  desk.until([&] { return use().isActive(); });
  EXPECT_TRUE(IsWindowVisible(tip)) << "it has not given back what it had";
  use().click(1);
  EXPECT_FALSE(IsWindowVisible(tip));
  use().key("Alt+F4");
  closed.get();
}

// A choice opens a field, and gives it the focus in the same moment.
TEST_F(Use, AFieldTakesWhatIsTypedAtOnce) {
  auto closed = open([](TestParent& parent) {
    parent.add("BUTTON", "Enter an address", BS_PUSHBUTTON, {10, 5, 200, 25});
    HWND fields[] = {parent.add(WC_IPADDRESSA, "", WS_DISABLED, {10, 30, 200, 50}),
                     parent.add("COMBOBOX", "", CBS_DROPDOWN | WS_DISABLED, {10, 60, 200, 150})};
    // fields is copied into the handler, which outlives the lambda that declares it. next counts
    // the button's clicks: the first opens the address field, the second the combo box.
    parent.onReport = [=, next = 0](int id, int) mutable {
      if (id != 1) return;
      HWND field = fields[next++];
      EnableWindow(field, TRUE);
      SetFocus(field);
    };
  });
  for (const char* text : {"10", "Port"}) {
    use().click(1).type(text);
    EXPECT_TRUE(use().has(text)) << desk.list();
  }
  use().key("Alt+F4");
  closed.get();
}

TEST_F(Use, CuttingNothingLeavesTheClipboardAsItIs) {
  auto closed = open([](TestParent& parent) { parent.add("EDIT", "10.0.0.5", ES_AUTOHSCROLL | WS_BORDER); });
  // Home drops the selection, so Shift+Delete has nothing to cut and deletes the first character
  // instead. Ctrl+V then puts the whole copied text before what remains.
  use().click(1).key("Ctrl+A").key("Ctrl+C").key("Home").key("Shift+Delete");
  EXPECT_EQ(use().text(1), "0.0.0.5");
  use().key("Ctrl+V");
  EXPECT_EQ(use().text(1), "10.0.0.50.0.0.5");
  use().key("Alt+F4");
  closed.get();
}

// A dialog waits for both, and is used meanwhile.
TEST_F(Use, WorkersChangeControlsWhileTheirWindowWaits) {
  constexpr int kRounds = 1000;
  std::atomic<int> clicks = 0;
  std::atomic<bool> isOver = false;
  auto closed = desk.run([&] {
    TestParent parent(300, 120, "Use");
    HWND bar = parent.add(PROGRESS_CLASSA, "", 0);
    parent.add("BUTTON", "Go", 0, {10, 50, 90, 80});
    parent.onReport = [&](int, int) { ++clicks; };
    struct Worker {
      HWND window, control;
    } work{parent, bar};
    auto step = [](LPVOID given) -> DWORD {
      // SendMessageA to another thread's window returns when that thread has handled it, so this
      // stands still unless the waiting loop below serves messages.
      for (int i = 0; i < kRounds; ++i) SendMessageA(static_cast<Worker*>(given)->control, PBM_STEPIT, 0, 0);
      return 0;
    };
    auto grey = [](LPVOID given) -> DWORD {
      HWND window = static_cast<Worker*>(given)->window;
      // The last round, 999, is odd and leaves SC_CLOSE enabled for the final Alt+F4.
      for (int i = 0; i < kRounds; ++i)
        EnableMenuItem(GetSystemMenu(window, FALSE), SC_CLOSE, i % 2 ? MF_ENABLED : MF_GRAYED);
      return 0;
    };
    HANDLE workers[] = {CreateThread(nullptr, 0, step, &work, 0, nullptr),
                        CreateThread(nullptr, 0, grey, &work, 0, nullptr)};
    // Waits for a thread to end or for input. A result equal to left means input; otherwise the
    // ended handle is closed and the last one takes its place: when 0 of 2 ends, the other moves
    // to slot 0 and left becomes 1.
    for (DWORD left = 2; left > 0;) {
      DWORD ended = MsgWaitForMultipleObjects(left, workers, FALSE, INFINITE, QS_ALLINPUT);
      if (ended == WAIT_OBJECT_0 + left)
        parent.rest();
      else
        CloseHandle(std::exchange(workers[ended - WAIT_OBJECT_0], workers[--left]));
    }
    // With the default step of 10 in 0 to 100, 1000 steps end at 100; a single lost one would
    // leave 90.
    EXPECT_EQ(SendMessageA(bar, PBM_GETPOS, 0, 0), 100);
    isOver = true;
    parent.serve();
  });
  use().click(2).click(2);
  EXPECT_EQ(clicks, 2);
  // Closing earlier could take the window away while the workers still use it.
  desk.until([&] { return isOver.load(); });
  use().key("Alt+F4");
  closed.get();
}
