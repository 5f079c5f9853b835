// The controls that no window of the product uses by now.

#include <gtest/gtest.h>

#include "platform/computer/Desk.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/Pixels.h"
#include "tests/kit/keepPicture.h"
#include "ui/util/offered/CBitmapProgressCtrl.h"
#include "ui/util/offered/CCaptionBar.h"
#include "ui/util/offered/CColourPicker.h"
#include "ui/util/offered/CGUIExpandWnd.h"
#include "ui/util/offered/CTextProgressCtrl.h"

using namespace kiv;
using platform::Area;
using platform::Desk;

namespace {

constexpr DWORD kChild = WS_CHILD | WS_VISIBLE;

/// Makes its controls when it opens, and notes what a colour picker tells.
class Owner : public CDialog {
public:
  explicit Owner(std::function<void(CWnd&)> make) : CDialog(1), make_(std::move(make)) {}
  std::vector<std::pair<UINT, WPARAM>> told;

protected:
  // The controls need a parent window, so make_ runs once the dialog has been set up.
  BOOL OnInitDialog() override {
    CDialog::OnInitDialog();
    make_(*this);
    return TRUE;
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    // The five messages have consecutive numbers, so a range takes them all; each is noted and
    // still handled as usual.
    if (message >= kColourChanged && message <= kColourCancelled) told.emplace_back(message, wParam);
    return CDialog::WindowProc(message, wParam, lParam);
  }

private:
  const std::function<void(CWnd&)> make_;
};

constexpr int kPicker = 50;

/// For an owner: the picker is its control, and shows that colour.
auto place(CColourPicker& picker, const char* caption, COLORREF colour) {
  // The picker is held by reference and the caption as a pointer, so both must outlive the dialog
  // that calls this.
  return [&picker, caption, colour](CWnd& parent) {
    picker.Create(caption, kChild | WS_TABSTOP, CRect(10, 10, 90, 30), &parent, kPicker);
    picker.SetColour(colour);
  };
}

}  // namespace

TEST(ColourPicker, IsLedByMouseAndKeyboard) {
  Desk desk;
  CColourPicker picker;
  // Without texts both boxes are missing, so the area measured below is that of the palette alone.
  picker.SetDefaultText(nullptr);
  picker.SetCustomText(nullptr);
  Owner owner(place(picker, "", picker.GetColour()));
  auto result = desk.run([&] { return owner.DoModal(); });
  auto window = desk.window("Offered");
  window.click(kPicker);
  auto popup = desk.window();
  EXPECT_EQ(popup.area(), (Area{0, 0, 148, 94}));
  popup.hoverAt(100, 30);
  keepPicture(popup, "colour-popup");
  popup.key("Down").key("Right").key("Enter");
  EXPECT_TRUE(popup.isGone());
  using Told = std::vector<std::pair<UINT, WPARAM>>;
  const WPARAM first = GetSysColor(COLOR_BTNFACE);
  // The numbers are WM_USER, which is 1024, plus 1001 and on, so renumbering ColourMessage fails
  // here. Opening gives 2026 with the colour so far. The mouse, Down and Right give a 2025 each.
  // Enter gives 2027 and then 2028, both with the colour reached last.
  EXPECT_EQ(owner.told, (Told{{2026, first},
                              {2025, 0xFF0000},
                              {2025, 0xC09E7D},
                              {2025, 0x800080},
                              {2027, 0x800080},
                              {2028, 0x800080}}));

  // Starts the notes afresh for a second round, in which Left moves away from the chosen colour
  // and Escape must bring it back, in the message as well as in the picker.
  owner.told.clear();
  window.click(kPicker);
  desk.window().key("Left").key("Escape");
  EXPECT_EQ(owner.told.back(), (std::pair<UINT, WPARAM>{kColourCancelled, 0x800080}));
  EXPECT_EQ(picker.GetColour(), 0x800080u);
  // Closing the dialog lets DoModal return, and get() takes its answer while owner and picker
  // still live.
  window.click(IDCANCEL);
  result.get();
}

// Runs as a program of its own, started by this name below. Its message box keeps it alive until
// OK is clicked.
TEST_PROGRAM(neighbour) {
  return MessageBoxA(nullptr, "Here I am.", "Neighbour", MB_OK) == IDOK ? 0 : 1;
}

TEST(ColourPicker, ChoosesNothingWhenAnotherProgramComesToTheFront) {
  Desk desk;
  CColourPicker picker;
  Owner owner(place(picker, "", RGB(1, 2, 3)));
  auto result = desk.run([&] { return owner.DoModal(); });
  auto window = desk.window("Offered");
  window.click(kPicker);
  auto popup = desk.window();
  // Leads to a colour in the popup first, so that the check of the picker's colour shows that this
  // one was dropped.
  popup.key("Down");
  auto neighbour = platform::Computer::own().start("neighbour");
  auto other = desk.window("Neighbour");
  // The popup closes in answer to the other program's activation, which takes its time, so the
  // test waits instead of checking at once.
  desk.until([&] { return popup.isGone(); });
  // Closing the popup must not bring its own program back to the front.
  EXPECT_TRUE(other.isActive());
  EXPECT_EQ(picker.GetColour(), RGB(1, 2, 3));
  // Only the click ends the other program, so it has to come before wait().
  other.click(IDOK);
  neighbour.wait();
  window.click(IDCANCEL);
  result.get();
}

TEST(ColourPicker, ReachesAllColoursThroughTheSystemsDialog) {
  Desk desk;
  CColourPicker picker;
  // The keys in askForAll count from the cell of this colour, so another one may need other keys.
  // The texts of the boxes are left as they are, since the way leads through both boxes.
  Owner owner(place(picker, "Text", RGB(0, 0, 0)));
  auto result = desk.run([&] { return owner.DoModal(); });
  auto window = desk.window("Offered");
  auto askForAll = [&] {
    window.click(kPicker);
    auto popup = desk.window();
    keepPicture(popup, "colour-popup-with-boxes");
    popup.key("Up").key("Up").key("Enter");  // from the first colour over the default box
    return desk.window("Colour");
  };
  auto all = askForAll();
  // The three fields take the parts of the colour, which come back as RGB(1, 2, 3).
  all.type(201, "1").type(202, "2").type(203, "3");
  keepPicture(all, "colour-dialog");
  all.click(IDOK);
  // The colour is settled only when the dialog and the popup have ended, which shows in the owner
  // being active again.
  desk.until([&] { return window.isActive(); });
  EXPECT_EQ(picker.GetColour(), RGB(1, 2, 3));

  // Now the popup opens with a colour that came from the dialog, and Escape must keep that too.
  window.click(kPicker);
  desk.window().key("Down").key("Down").key("Escape");
  EXPECT_EQ(picker.GetColour(), RGB(1, 2, 3));
  window.click(IDCANCEL);
  result.get();
}

TEST(BitmapProgress, ShowsWholeRowsFromBelow) {
  Desk desk;
  CBitmapProgressCtrl progress;
  Owner owner([&](CWnd& parent) {
    // It is not made visible, as the test measures only the region that it would fill.
    progress.Create("", WS_CHILD, CRect(10, 20, 50, 70), &parent);
    progress.InitializeBmp(20, kTransparent);
  });
  auto result = desk.run([&] { return owner.DoModal(); });
  auto window = desk.window("Offered");
  // Sets a direction, then the position, and answers the box around the region. The box is in the
  // parent's coordinates, where the control takes 10 to 50 across and 20 to 70 down.
  auto shown = [&](int direction) {
    progress.SetFillDirection(direction);
    EXPECT_EQ(progress.SetPos(33), 33);
    CRect box;
    GetRgnBox(progress.GetClipRgn(), &box);
    return box;
  };
  // 33 hundredths of 50 rows are 16.5, of which 16 whole rows count: 70 - 16 = 54. The opposite
  // case takes the other 34 rows, from 36 on. Across, 33 hundredths of 40 are 13.2, so kLeft
  // begins at 50 - 13 = 37, while kRight is expected to end at 24.
  EXPECT_EQ(shown(CBitmapProgressCtrl::kUp), CRect(10, 54, 50, 70));
  EXPECT_EQ(shown(CBitmapProgressCtrl::kBelow), CRect(10, 36, 50, 70));
  EXPECT_EQ(shown(CBitmapProgressCtrl::kLeft), CRect(37, 20, 50, 70));
  EXPECT_EQ(shown(CBitmapProgressCtrl::kRight), CRect(10, 20, 24, 70));
  window.click(IDCANCEL);
  result.get();
}

TEST(TextProgress, ChangesItsColoursWhereTheBarEnds) {
  Desk desk;
  CTextProgressCtrl progress, empty;
  Owner owner([&](CWnd& parent) {
    progress.Create(kChild, CRect(10, 20, 210, 40), &parent, 50);
    // Comes after Create, because SetPos without a window changes nothing and answers -1.
    progress.SetPos(50);
    empty.Create(kChild, CRect(10, 50, 210, 70), &parent, 51);
    // An empty range must neither divide by zero nor keep asking for paint. SetPos still answers
    // the position before, which is 0.
    empty.SetRange(5, 5);
    EXPECT_EQ(empty.SetPos(5), 0);
  });
  auto result = desk.run([&] { return owner.DoModal(); });
  auto window = desk.window("Offered");  // which rests: no paint comes again and again
  keepPicture(window, "text-progress");
  const Pixels pixels(progress);
  // At 50 of 100 the bar ends in the middle of 200 pixels, so these two points lie on either side
  // of it, away from the centred text.
  EXPECT_EQ(pixels.at(50, 3), GetSysColor(COLOR_HIGHLIGHT));
  EXPECT_EQ(pixels.at(150, 3), GetSysColor(COLOR_WINDOW));

  empty.SetWindowText("Loading");
  // Has room for three characters and the final zero, so the text must come back cut.
  char text[4];
  EXPECT_EQ(empty.SendMessage(WM_GETTEXT, sizeof text, reinterpret_cast<LPARAM>(text)), 3);
  EXPECT_STREQ(text, "Loa");
  window.click(IDCANCEL);
  result.get();
}

TEST(ExpandablePanes, MakeRoomForOneOfThem) {
  Desk desk;
  CGUIExpandWnd panes[3];
  CGUIExpandWndControl group;
  Owner owner([&](CWnd& parent) {
    for (int i = 0; i < 3; ++i) {
      // The panes begin at 10, 60 and 110, and each is 15, 30, 120 or 10 high, depending on its
      // size.
      const int top = 10 + 50 * i;
      panes[i].Create(2, &parent);
      panes[i].Init(CRect(10, top, 110, top + 15), CRect(10, top, 110, top + 30),
                    CRect(10, top, 110, top + 120));
      panes[i].InitMinSize2(CRect(10, top, 110, top + 10));
      // InitIDArray copies the numbers, so the array may end with this round.
      const int ids[] = {10, 11};
      panes[i].InitIDArray(ids, 2);
    }
    group.Init(nullptr, &panes[0], &panes[1], &panes[2]);
    group.ExpandThirdWnd();
    // ExpandThirdWnd only moves the panes; without this call their controls would stay as the
    // template has them.
    for (CGUIExpandWnd& pane : panes) pane.UpdateVisibleControls();
  });
  auto result = desk.run([&] { return owner.DoModal(); });
  auto window = desk.window("Offered");
  EXPECT_EQ((std::vector{panes[0].GetSize(), panes[1].GetSize(), panes[2].GetSize()}),
            (std::vector{3, 4, 1}));
  CRect third;
  panes[2].GetClientRect(third);
  EXPECT_EQ(third.Height(), 120);
  // No pane has a button, so the upper left corner alone decides: control 11 begins outside a pane
  // 15 high but ends inside one 120 high.
  EXPECT_FALSE(panes[0].GetDlgItem(11)->IsWindowVisible());
  EXPECT_TRUE(panes[2].GetDlgItem(11)->IsWindowVisible());
  window.click(IDCANCEL);
  result.get();
}

TEST(CaptionBar, TakesThePlaceOfTheWindowsOwn) {
  Desk desk;
  auto result = desk.run([] {
    CCaptionBar bar;
    bar.SetCaptionText("Flat");
    bar.SetCaptionBkColor(RGB(1, 2, 3));
    HWND window = CreateWindowExA(0, "Static", "Own", WS_POPUP | WS_CAPTION, 50, 50, 200, 100, nullptr,
                                  nullptr, nullptr, nullptr);
    bar.Initialize(CWnd::FromHandle(window));
    bar.ShowWindow(SW_SHOW);
    // RDW_FRAME includes the caption, which lies outside the client area, and RDW_UPDATENOW has it
    // painted before the pixel is read.
    bar.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME | RDW_UPDATENOW);
    // A context of the whole window, as one of the client area would not reach the caption.
    CWindowDC dc(&bar);
    return Pixels(dc, 200, 20).at(100, 6);
  });
  EXPECT_EQ(result.get(), RGB(1, 2, 3));
}
