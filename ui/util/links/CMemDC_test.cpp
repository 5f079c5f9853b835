/*
 * Paints a window and a bitmap through CMemDC and counts the pixels that come out. Picture fills
 * itself with white the first time and uses CMemDC from then on, so its test needs two rounds of
 * UpdateWindow(). The other test marks a context as printing and looks at its bitmap while the
 * CMemDC still lives.
 */
#include "ui/util/links/CMemDC.h"

#include <gtest/gtest.h>

#include "tests/kit/Pixels.h"

namespace kiv {
namespace {

constexpr COLORREF kRed = RGB(255, 0, 0), kBlack = RGB(0, 0, 0), kWhite = RGB(255, 255, 255);
const CRect kAll(0, 0, 100, 80);

/// White, and red with a black line where it is painted again.
class Picture : public CWnd {
public:
  Picture() { CreateEx(0, nullptr, "Picture", WS_POPUP | WS_VISIBLE, kAll, nullptr, 0); }

private:
  BOOL OnEraseBkgnd(CDC*) { return TRUE; }
  void OnPaint() {
    CPaintDC screen(this);
    if (!std::exchange(isWhite_, true)) return screen.FillSolidRect(kAll, kWhite);
    // This area lies outside the invalid part, so the counts in the test hold only if the clip box
    // decides.
    CMemDC context(&screen, CRect(0, 0, 5, 5));
    context->FillSolidRect(kAll, kRed);
    context->MoveTo(25, 15);
    context->LineTo(35, 15);
    EXPECT_EQ(Pixels(*this).count(kWhite), 8000);  // nothing shows before all is drawn
  }

  bool isWhite_ = false;

  DECLARE_MESSAGE_MAP()
};
BEGIN_MESSAGE_MAP(Picture, CWnd)
  ON_WM_ERASEBKGND()
  ON_WM_PAINT()
END_MESSAGE_MAP()

TEST(MemDC, CoversWhatIsToBePainted) {
  Picture picture;
  picture.UpdateWindow();
  ASSERT_EQ(Pixels(picture).count(kWhite), 8000);
  picture.InvalidateRect(CRect(20, 10, 50, 40));
  picture.UpdateWindow();
  Pixels pixels(picture);
  // The invalid part has 30 x 30 = 900 pixels. LineTo() leaves out its end point, so the line
  // covers x 25 to 34, which is 10 pixels, and 890 stay red.
  EXPECT_EQ(pixels.count(kRed), 890);
  EXPECT_EQ(pixels.count(kBlack), 10);
  EXPECT_EQ(pixels.count(kWhite), 7100);
  EXPECT_EQ(pixels.at(34, 15), kBlack);
}

TEST(MemDC, DrawsDocumentsDirectly) {
  CClientDC screen(nullptr);
  CBitmap paper;
  paper.CreateCompatibleBitmap(&screen, 10, 10);
  CDC document;
  document.CreateCompatibleDC(nullptr);
  HGDIOBJ before = ::SelectObject(document, paper);
  document.m_bPrinting = TRUE;
  {
    CMemDC context(&document);
    context->FillSolidRect(CRect(0, 0, 10, 5), kRed);
    EXPECT_EQ(Pixels(document, 10, 10).count(kRed), 50);
  }
  EXPECT_EQ(Pixels(document, 10, 10).count(kRed), 50);  // the document's context is still there
  ::SelectObject(document, before);
}

}  // namespace
}  // namespace kiv
