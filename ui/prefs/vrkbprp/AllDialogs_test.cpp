// Every window of the preferences, opened as people do it: it is tidy, comes to rest, and leaves nothing when it
// closes.

#include "platform/computer/Growth.h"
#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"

namespace kiv {
namespace {

using platform::Computer;
using platform::DeskWindow;

// One window to visit: open() sends the clicks and keys that lead there from the main window,
// title finds it afterwards, and name goes into the names of the test and of its picture.
struct Way {
  const char* name;
  const char* title;  // null: a menu has none
  void (*open)(DeskWindow& window);
};
// googletest finds this overload and prints the name in its reports instead of the bytes of the
// struct.
void PrintTo(const Way& way, std::ostream* out) {
  *out << way.name;
}

/// An hour takes some seconds.
class PaintedPreferences : public PlayedPreferences {
protected:
  // At 200, an hour passes in 3600 / 200 = 18 seconds and a minute in 0.3. The computer is shared,
  // so the destructor has to set the speed back for the tests that follow.
  PaintedPreferences() { Computer::own().setClockSpeed(200); }
  ~PaintedPreferences() override { Computer::own().setClockSpeed(1); }

  /// The preferences, on a thread that counts what it paints.
  DeskWindow openCounted() {
    // The hook gets only the messages of the thread whose id it is given, so it must be set on the
    // very thread that then calls PPStart. That call returns only when its modal window has
    // closed; the window is looked up from outside meanwhile.
    desk->run([this] {
      paints_ = 0;
      SetWindowsHookExA(WH_MSGFILTER, countPaint, nullptr, GetCurrentThreadId());
      call<void(LCDEVMODE*, STATUSINFO*, PORTINFO*, INKINFO*)>("PPStart", &record, &status, &port, &ink);
    });
    return desk->window(kPrinter);
  }
  static int countPaintsInAMinute() {
    constexpr DWORD kMinute = 60'000;
    Sleep(kMinute);  // a busy machine may still be at the first picture
    const int before = paints_;
    Sleep(kMinute);
    return paints_ - before;
  }

private:
  static LRESULT CALLBACK countPaint(int, WPARAM, LPARAM message) {
    paints_ += reinterpret_cast<const MSG*>(message)->message == WM_PAINT;
    // Zero lets the message go on to its window; another value would swallow it.
    return 0;
  }
  // Static because a hook procedure gets no object, and atomic because the window's thread adds
  // while the test's thread reads.
  static inline std::atomic<int> paints_;
};

struct AllDialogs : PaintedPreferences, testing::WithParamInterface<Way> {
  DeskWindow openDialog(DeskWindow& window) {
    GetParam().open(window);
    return GetParam().title ? desk->window(GetParam().title) : desk->window();
  }
  /// When all is painted that the last dialog has covered.
  static platform::Usage measure(const DeskWindow& window) {
    // An active main window means that the dialog over it is gone; otherwise the dialog's own
    // windows and GDI objects would be counted too.
    EXPECT_TRUE(window.isActive());
    return platform::measureUsage();
  }
};

TEST_F(PaintedPreferences, RestOnAllPages) {
  record.dmMediaType = LCDEVMODE::kPlainPaper;
  DeskWindow window = openCounted();
  auto expectRest = [](const std::string& page) { EXPECT_EQ(countPaintsInAMinute(), 0) << page; };
  expectRest("quality");
  showTab(window, kPaperTab);
  // The comma makes the click and the check one loop body, so each choice is watched for its own
  // minute before the next click.
  for (int kind : {IDC_ENVELOPE, IDC_BANNER, IDC_PLAIN}) window.click(kind), expectRest(std::to_string(kind));
  showTab(window, kLayoutTab);
  for (int layout : {IDC_NORMAL_LAYOUT, IDC_BANNER, IDC_MIRROR, IDC_PAGES_PER_SHEET, IDC_POSTER, IDC_BOOKLET,
                     IDC_BORDERLESS})
    window.click(layout), expectRest(std::to_string(layout));
  window.click(IDCANCEL);
}

TEST_P(AllDialogs, RestAndLeaveNothingBehind) {
#ifdef HOUSE_SANITIZED  // a window takes ten times as long there
  constexpr int kOften = 10;
#else
  constexpr int kOften = 100;
#endif
  DeskWindow window = openCounted();
  DeskWindow dialog = openDialog(window);
  keepPicture(dialog, std::string("preferences-") + GetParam().name);
  EXPECT_EQ(dialog.flaws(), "");
  EXPECT_EQ(countPaintsInAMinute(), 0);
  dialog.key("Escape");

  // The first opening above is left out of the count, since it may create things that are made
  // once and then kept. From here on the numbers must stay equal: one object lost per opening
  // would make a difference of kOften, 100 or 10.
  const platform::Usage before = measure(window);
  for (int i = 0; i < kOften; ++i) openDialog(window).key("Escape");
  const platform::Usage after = measure(window);
  EXPECT_EQ(after.windows, before.windows);
  EXPECT_EQ(after.gdiObjects, before.gdiObjects);
  window.click(IDCANCEL);
}

// The loop opens a window many times without resetting the main one, so each way must also work
// from the state that its previous round has left.
constexpr Way kWays[] = {
    {"custom-size", "Custom size",
     [](DeskWindow& window) {
       // Only the first round has to change the tab and click; later IDC_SIZES is still visible
       // and the keys alone open the dialog.
       if (!window.isVisible(IDC_SIZES)) showTab(window, kPaperTab).click(IDC_SIZES);
       window.key("PageDown").key("Down");
     }},
    {"saved-settings", nullptr, [](DeskWindow& window) { window.key("Alt+S"); }},
    {"save-settings", "Save settings", [](DeskWindow& window) { window.key("Alt+S").key("s"); }},
    {"delete-settings", "Delete saved settings", [](DeskWindow& window) { window.key("Alt+S").key("d"); }},
    {"options", nullptr, [](DeskWindow& window) { window.key("Alt+O"); }},
    {"colour", "Colour and sharpness", [](DeskWindow& window) { window.key("Alt+O").key("a"); }},
    {"booklet-options", "Booklet options", [](DeskWindow& window) { window.key("Alt+O").key("b"); }},
    {"tasks", nullptr, [](DeskWindow& window) { window.key("Alt+T"); }},
    {"quality-task", "Print quality", [](DeskWindow& window) { window.key("Alt+T").key("q"); }},
    {"photo-task", "Print a photo", [](DeskWindow& window) { window.key("Alt+T").key("p"); }},
    {"banner-task", "Print a banner", [](DeskWindow& window) { window.key("Alt+T").key("a"); }},
    {"envelope-task", "Print an envelope", [](DeskWindow& window) { window.key("Alt+T").key("e"); }},
    {"two-sided-task", "Two-sided printing", [](DeskWindow& window) { window.key("Alt+T").key("o"); }},
    {"pages-task", "Poster or several pages", [](DeskWindow& window) { window.key("Alt+T").key("s"); }},
    {"poster-sheets", "Sheets of the poster",
     [](DeskWindow& window) {
       // As with the custom size: once the poster button is visible, the layout tab and the poster
       // are already chosen.
       if (!window.isVisible(IDC_POSTER)) showTab(window, kLayoutTab).click(IDC_POSTER);
       window.key("Alt+C");
     }},
};
// Names of parameterized tests may hold letters, digits and underscores only, so custom-size
// becomes customsize. Two ways must therefore differ in more than their hyphens.
INSTANTIATE_TEST_SUITE_P(, AllDialogs, testing::ValuesIn(kWays), [](const auto& test) {
  std::string name = test.param.name;
  std::erase(name, '-');
  return name;
});

}  // namespace
}  // namespace kiv
