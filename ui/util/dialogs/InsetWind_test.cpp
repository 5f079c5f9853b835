/*
 * Shows a band in a dialog that follows the mouse, and checks the band's colours and the balloon's
 * place, shape and removal. Bands turns mouse moves into Highlight and UnHighlight, but only when
 * the pointer enters or leaves the band. The balloon's dialog and pictures come from a library
 * that Bands installs while it is being initialised.
 */
#include "ui/util/dialogs/InsetWind.h"

#include <gtest/gtest.h>

#include <optional>

#include "platform/computer/Desk.h"
#include "platform/computer/Growth.h"
#include "tests/kit/keepPicture.h"
#include "ui/util/dialogs/CallersResources.h"

using kiv::CallersResources;
using kiv::InsetWind;
using kiv::keepPicture;
using kiv::PlayedOptions;
using platform::Area;
using platform::Desk;

namespace {

/// Highlights its band while the mouse is there, as the preferences do.
class Bands : public CDialog {
public:
  // The place is in screen coordinates until OnInitDialog converts it: 250 puts the band at 300 to
  // 400, and 600 puts it at 650 to 750.
  explicit Bands(const char* caption, int fromLeft = 250) : CDialog(5), caption_(caption) {
    place_.OffsetRect(fromLeft, 0);
  }
  InsetWind band;

protected:
  BOOL OnInitDialog() override {
    CDialog::OnInitDialog();
    // Comes after the dialog's own template has been loaded, because from here on resources are
    // looked for in the library.
    resources_.emplace("prpr.dll");
    MoveWindow(place_.left - 50, 150, 400, 300);
    // Has to follow MoveWindow, since the conversion depends on where the dialog stands.
    ScreenToClient(place_);
    band.Create("", WS_CHILD | WS_VISIBLE, place_, this);
    band.Initialize(caption_, "Print quality",
                    "More dots cost more ink and time. Draft is enough for most letters.");
    return TRUE;
  }
  // A STATIC without SS_NOTIFY lets the mouse through, so moves over the band arrive here.
  void OnMouseMove(UINT, CPoint point) {
    const bool isThere = CRect(place_).PtInRect(point);
    if (isThere != isHighlighted_) isThere ? band.Highlight() : band.UnHighlight();
    isHighlighted_ = isThere;
  }
  DECLARE_MESSAGE_MAP()

private:
  CRect place_{50, 200, 150, 220};
  const CString caption_;
  bool isHighlighted_ = false;
  std::optional<CallersResources> resources_;  // of the balloon
};
BEGIN_MESSAGE_MAP(Bands, CDialog)
  ON_WM_MOUSEMOVE()
END_MESSAGE_MAP()

std::string hex(COLORREF colour) {
  char text[7];
  snprintf(text, sizeof text, "%02X%02X%02X", GetRValue(colour), GetGValue(colour), GetBValue(colour));
  return text;
}

}  // namespace

TEST(InsetWind, ExplainsItselfWhileTheMouseIsThere) {
  const auto options = PlayedOptions().load();
  Desk desk;
  Bands bands("");
  auto result = desk.run([&] { return bands.DoModal(); });
  auto window = desk.window("Bands");
  // The band's screen position, counted from the window's corner.
  const int x = 300 - window.left(), y = 200 - window.top();
  auto hover = [&](bool isThere) { window.hoverAt(x + (isThere ? 40 : -20), y + 10); };
  EXPECT_EQ(window.colour(x + 50, y + 3), hex(GetSysColor(COLOR_BTNSHADOW)));

  hover(true);
  auto balloon = desk.window();
  EXPECT_EQ(window.colour(x + 50, y + 3), hex(GetSysColor(COLOR_HIGHLIGHT)));
  // The band's right top corner is (400, 200), and the tip lies 10 and 6 over it.
  EXPECT_EQ(CPoint(balloon.left(), balloon.top()), CPoint(390, 194));
  EXPECT_EQ(balloon.area(), (Area{0, 0, 330, 117}));
  EXPECT_TRUE(window.hasFocus(IDOK));
  // The corner of the balloon's rectangle is outside its region, so the dialog is hit there.
  EXPECT_EQ(WindowFromPoint({390, 194}), bands.m_hWnd) << "the balloon is not there";
  keepPicture(balloon, "balloon");
  hover(false);
  EXPECT_TRUE(balloon.isGone());

  // Measured after one full round, so that what is made only once does not count as growth.
  const long before = platform::measureUsage().gdiObjects;
  for (int i = 0; i < 3; ++i) hover(true), hover(false);
  EXPECT_EQ(platform::measureUsage().gdiObjects, before);
  // Leaves the balloon open while the dialog closes.
  hover(true);
  window.click(IDOK);
  result.get();
}

TEST(InsetWind, ExplainsItselfOnTheOtherSideWhenThereIsNoRoom) {
  const auto options = PlayedOptions().load();
  Desk desk;
  Bands bands("", 600);
  auto result = desk.run([&] { return bands.DoModal(); });
  auto window = desk.window("Bands");
  window.hoverAt(650 - window.left() + 40, 200 - window.top() + 10);
  auto balloon = desk.window();
  // On the right it would reach from 740 to 1070, for which there is no room. So its tip goes over
  // the band's left edge at 650.
  EXPECT_EQ(CPoint(balloon.left(), balloon.top()), CPoint(650 + 10 - 330, 194));
  EXPECT_NE(WindowFromPoint({331, 260}), bands.m_hWnd) << "it begins at once";
  EXPECT_EQ(balloon.flaws(), "");
  keepPicture(balloon, "mirrored-balloon");
  window.click(IDOK);
  result.get();
}

TEST(InsetWind, IsALightCaptionOnADarkBand) {
  const auto options = PlayedOptions().load();
  Desk desk;
  Bands bands("Quality");
  auto result = desk.run([&] { return bands.DoModal(); });
  auto window = desk.window("Bands");
  EXPECT_EQ(window.flaws(), "");
  keepPicture(window, "band");
  window.click(IDOK);
  result.get();
}
