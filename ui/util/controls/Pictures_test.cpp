// Pictures with a transparent colour, and the font of captions.

#include <gmock/gmock.h>

#include "tests/kit/Pixels.h"
#include "tests/kit/PlayedPictures.h"
#include "ui/util/controls/CGUIFont.h"
#include "ui/util/controls/CPalette256.h"
#include "ui/util/controls/CTransparentBmp.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

constexpr COLORREF kWhite = RGB(255, 255, 255), kYellow = RGB(255, 255, 0), kRed = RGB(255, 0, 0);

/// Paper of 8 x 4 in one colour.
class Paper : public CDC {
public:
  explicit Paper(COLORREF colour) {
    CClientDC screen(nullptr);
    bitmap_.CreateCompatibleBitmap(&screen, 8, 4);
    CreateCompatibleDC(nullptr);
    before_ = ::SelectObject(*this, bitmap_);
    fill(colour);
  }
  ~Paper() override { ::SelectObject(*this, before_); }
  void fill(COLORREF colour) { FillSolidRect(CRect(0, 0, 8, 4), colour); }
  int count(COLORREF colour) { return Pixels(*this, 8, 4).count(colour); }

private:
  CBitmap bitmap_;
  HGDIOBJ before_;
};

class TransparentPictures : public testing::Test {
protected:
  PlayedPictures pictures_{{{1, {"grrg", "gggr"}}, {2, {"gg"}}}};
  CTransparentBmp picture_;
};

TEST_F(TransparentPictures, LetTheGroundThrough) {
  Paper paper(kWhite);
  const CRect twice(0, 0, 8, 4);
  struct {
    const CRect* target;
    int width, height, red;
  } const kSizes[] = {{nullptr, 0, 0, 3}, {&twice, 0, 0, 12}, {nullptr, 4, 0, 0}, {nullptr, 4, 2, 3}};
  for (const auto& [target, width, height, red] : kSizes) {
    paper.fill(kWhite);
    picture_.LoadTransparent(1, kTransparent, target);
    picture_.TransBlt(&paper, 0, 0, width, height);
    EXPECT_EQ(paper.count(kRed), red);
    EXPECT_EQ(paper.count(kWhite), 32 - red);
  }
}

TEST_F(TransparentPictures, SayWhichPixelsAreTheirs) {
  CRect box;
  EXPECT_EQ(::GetRgnBox(picture_.LoadTransparent(1, kTransparent, nullptr), box), COMPLEXREGION);
  EXPECT_EQ(box, CRect(1, 0, 4, 2));
  EXPECT_EQ(::GetRgnBox(picture_.LoadTransparent(2, kTransparent, nullptr), box), NULLREGION);
  EXPECT_EQ(picture_.LoadTransparent(3, kTransparent, nullptr), nullptr) << "there is none";
  Paper paper(kWhite);
  picture_.TransBlt(&paper, 0, 0, 0, 0);
  EXPECT_EQ(paper.count(kWhite), 32);
}

TEST_F(TransparentPictures, AreWholeHoweverManyRunsTheyHave) {
  // 50 in each of 82 rows: more than go to the system at once.
  const std::vector<BYTE> stripes(82 * 14, 0xAA);
  CBitmap bitmap;
  bitmap.Attach(::CreateBitmap(100, 82, 1, 1, stripes.data()));
  CRgn region;
  region.Attach(CTransparentBmp::BitmapToRegion(bitmap, RGB(0, 0, 0), nullptr));
  for (int y : {0, 40, 81})
    for (int x : {0, 1, 98, 99}) EXPECT_EQ(region.PtInRegion(x, y), x % 2 == 0) << x << ' ' << y;
}

TEST_F(TransparentPictures, KeepTheirBackground) {
  Paper paper(kWhite);
  picture_.LoadTransparent(1, kTransparent, TRUE, nullptr);
  picture_.TransBlt(&paper, 0, 0, 0, 0);
  paper.fill(kYellow);
  picture_.TransBlt(&paper, 0, 0, 0, 0);
  EXPECT_EQ(paper.count(kWhite), 5) << "that of the first drawing";
  paper.fill(kYellow);
  const CRect place(4, 2, 8, 4);
  picture_.SetBkgnd(&paper, &place);
  paper.fill(kWhite);
  picture_.TransBlt(&paper, 4, 2, 0, 0);
  EXPECT_EQ(paper.count(kYellow), 5) << "the one that was taken";
  EXPECT_EQ(paper.count(kRed), 3);
}

TEST_F(TransparentPictures, GiveWindowsTheirColours) {
  CPalette256 palette;
  palette.CreatePalette256(3);
  EXPECT_EQ(palette.GetPalette()->GetSafeHandle(), nullptr) << "there is no such picture";
  palette.CreatePalette256(1);
  EXPECT_NE(palette.GetPalette()->GetSafeHandle(), nullptr);
}

TEST(CaptionFont, IsThatOfTheSettingsLibrary) {
  const auto options = PlayedOptions().setString(8009, "Tahoma").setString(8010, "RUSSIAN_CHARSET").load();
  CGUIFont font;
  EXPECT_EQ(font.GetHeight(), 80);
  EXPECT_EQ(font.GetLogFont().lfCharSet, 204);
  EXPECT_EQ(font.GetTypeFaceName(), "Tahoma");
  font.SetTypeFaceName("Arial");
  font.SetBold(TRUE);
  LOGFONTA made{};
  font.GetFont()->GetLogFont(&made);
  EXPECT_EQ(CString(made.lfFaceName), "Arial");
  EXPECT_EQ(made.lfHeight, -11);
  EXPECT_EQ(made.lfWeight, FW_BOLD);
}

}  // namespace
}  // namespace kiv
