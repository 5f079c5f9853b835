/*
 * Tests PagePlayer by playing records on a canvas of 40 by 30 dots and looking at the colours
 * there. The first tests draw through journal::Drawing and read the journal back before it is
 * played, so that writing and playing are held against each other. The Bitmaps tests put single
 * records together field by field instead, and so reach sizes and damage that drawing would not
 * give them.
 */
#include "outside/qemf/PagePlayer.h"

#include <gmock/gmock.h>

#include "driver/journal/Document.h"
#include "platform/computer/Bytes.h"
#include "tests/kit/OfficePrinter.h"
#include "tests/kit/PhotoSurface.h"
#include "tests/kit/Pixels.h"

namespace kiv {
namespace {

constexpr COLORREF kWhite = RGB(255, 255, 255), kBlack = 0, kRed = RGB(255, 0, 0), kBlue = RGB(0, 0, 255);

/// A page is recorded, and played on a small white canvas.
class PagePlayerTest : public testing::Test {
protected:
  static constexpr int kWidth = 40, kHeight = 30;

  PagePlayerTest() {
    document_.beginPage(setup_);
    SelectObject(canvas_, bitmap_);
    PatBlt(canvas_, 0, 0, kWidth, kHeight, WHITENESS);
  }
  // The context goes first, as a bitmap cannot be deleted while it is selected into one.
  ~PagePlayerTest() override {
    DeleteDC(canvas_);
    DeleteObject(bitmap_);
  }

  journal::Drawing& page() { return document_.drawing(); }
  Pixels play(const RECT& band = {0, 0, kWidth, kHeight}, const Placement& placement = {}) {
    // The page and the document are ended before the journal is read, so a test does all its
    // drawing first and calls this once.
    document_.endPage(setup_);
    document_.end(setup_);
    const journal::Reader reader(journal_);
    const journal::Reader::Drawing drawing = reader.drawing(reader.pages()[0]);
    LastPicture picture;
    PagePlayer(canvas_, band, picture, placement).play(drawing.records);
    return Pixels(canvas_, kWidth, kHeight);
  }

  // Stands before document_, whose callback appends to it: members are made in this order and
  // destroyed in the opposite one.
  std::string journal_;
  PageSetup setup_ = PageSetup::from(makeOfficePrinter(installOfficeFacts()).general).value();
  journal::Document document_{[this](const char* bytes, DWORD size) {
                                journal_.append(bytes, size);
                                return ERROR_SUCCESS;
                              },
                              false};
  const HDC canvas_ = CreateCompatibleDC(nullptr);
  const HBITMAP bitmap_ = [] {
    // A negative height puts the top row first in memory.
    const BITMAPINFO info{{sizeof(BITMAPINFOHEADER), kWidth, -kHeight, 1, 32, BI_RGB, 0, 0, 0, 0, 0}, {}};
    void* bits;
    return CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
  }();
};

TEST_F(PagePlayerTest, DrawsWhatWasDrawn) {
  page().selectBrush({journal::Brush::kSolid, kRed});
  page().fill({2, 3, 12, 8}, 0xF0);
  page().clipTo({0, 0, 20, 30});
  page().selectPen(1, kBlue);
  page().beginPath();
  page().moveTo({10, 20});
  const POINT end{30, 20};
  page().lineTo({&end, 1});
  page().endPath();
  page().drawPath(journal::kStrokePath);
  page().removeClip();
  // Five white pixels and three black ones in each row.
  const PhotoSurface photo(std::string(15, '\xFF') + std::string(9, '\0'), 2);
  page().draw({photo, nullptr, photo.area()}, {30, 10, 38, 12}, 0xCC, true);

  const Pixels drawn = play();
  // Right and bottom edges are not part of a rectangle: 2 to 12 and 3 to 8 make 10 by 5 dots.
  EXPECT_EQ(drawn.count(kRed), 10 * 5);
  EXPECT_EQ(drawn.at(2, 3), kRed);
  // The line goes from 10 to 30, and the clip leaves the dots 10 to 19.
  EXPECT_EQ(drawn.count(kBlue), 10) << "clipped at 20";
  EXPECT_EQ(drawn.at(19, 20), kBlue);
  // Three black dots in each of two rows. They begin at 30 + 5 = 35, behind the white ones.
  EXPECT_EQ(drawn.count(kBlack), 6);
  EXPECT_EQ(drawn.at(35, 11), kBlack);
}

// On a poster.
TEST_F(PagePlayerTest, MakesLinesOfOneDotAsLargeAsTheRest) {
  auto draw = [&](LONG y) {
    page().beginPath();
    page().moveTo({2, y});
    const POINT end{8, y};
    page().lineTo({&end, 1});
    page().endPath();
    page().drawPath(journal::kStrokePath);
  };
  page().selectPen(1, kBlue);
  draw(2);
  page().selectPen({PS_ALTERNATE, 1, {}}, {journal::Brush::kSolid, kRed});
  draw(6);
  Placement poster;
  poster.x.multiply = poster.y.multiply = 3;
  const Pixels drawn = play({0, 0, kWidth, kHeight}, poster);
  // Row 2 comes to lie at 2 * 3 = 6, and a pen of three dots around it covers 5 to 7.
  for (int y : {5, 6, 7}) EXPECT_EQ(drawn.at(15, y), kBlue) << y;
  EXPECT_EQ(drawn.at(15, 9), kWhite);
  // The line is 6 dots long and every other one is drawn, which leaves three. Each becomes 3 by 3
  // dots.
  EXPECT_EQ(drawn.count(kRed), 3 * 9) << "three dashes of three dots by three";
}

TEST_F(PagePlayerTest, LeavesOutPicturesOfOtherBands) {
  const PhotoSurface black(std::string(24, '\0'), 2);
  page().draw({black, nullptr, black.area()}, {0, 0, 8, 2}, 0xCC, true);
  page().draw({black, nullptr, black.area()}, {0, 20, 8, 22}, 0xCC, true);
  // The band begins at row 15. The first picture ends at row 2 and is left out, the second begins
  // at 20.
  const Pixels drawn = play({0, 15, kWidth, kHeight});
  EXPECT_EQ(drawn.at(0, 0), kWhite);
  EXPECT_EQ(drawn.at(0, 20), kBlack);
}

TEST_F(PagePlayerTest, TakesTheWantedPartOfAPicture) {
  // Five white pixels and three black ones in each row.
  const PhotoSurface photo(std::string(15, '\xFF') + std::string(9, '\0'), 2);
  // Begins at column 5 and takes 3, which are just the black ones: 3 by 2 dots on the canvas.
  page().stretch({photo, nullptr, photo.area()}, 5, 3, {10, 10, 13, 12}, 0xCC, true);
  EXPECT_EQ(play().count(kBlack), 6);
}

// ---- records that the journal would not write here --------------------------------------------------------

class Bitmaps : public PagePlayerTest {
protected:
  // Counted from the record's head: 8 for the head, 76 up to the offsets, 20 for the five numbers,
  // 40 for the bitmap's header and 4 for one colour. The header thus begins at 104, as the record
  // says below.
  static constexpr DWORD kBits = 148;  // where they begin in a record

  /// What the canvas shows of a bitmap, whose bits may be elsewhere than it says.
  Pixels play(DWORD type, const BITMAPINFOHEADER& header, DWORD offset, DWORD size, const std::string& bits) {
    journal::Record record(type);
    record << RECT{} << POINT{} << POINT{header.biWidth, header.biHeight} << DWORD{0xCC}
           << std::string(40, '\0');
    record << DWORD{104} << DWORD{44} << offset << size << DWORD{0} << header << DWORD{0} << bits;
    // A view has no head, though the offsets in the record still count its 8 bytes.
    const journal::Reader::RecordView view{type, std::string_view(record.bytes()).substr(8)};
    LastPicture picture;
    PagePlayer(canvas_, {0, 0, kWidth, kHeight}, picture).play({&view, 1});
    return Pixels(canvas_, kWidth, kHeight);
  }
};

// They are drawn, however large they are: a page of Legal paper at 1200 dots an inch, and a panorama.
TEST_F(Bitmaps, MayBeOfAnySize) {
  using platform::bytesOf;
  const struct {
    LONG width, height;
    std::string row;  // 63 black dots, then white ones
  } kPictures[] = {{10200, 16800, bytesOf("FF 00 00 00 A7 99")},
                   {40000, 1000, bytesOf("FF 00 00 00 BF FF BF FF 9C 03")}};
  for (const auto& [width, height, row] : kPictures) {
    std::string bits;
    for (LONG i = 0; i < height; ++i) bits += row;
    // Black dots left by the picture before would let this one pass without being drawn.
    PatBlt(canvas_, 0, 0, kWidth, kHeight, WHITENESS);
    const BITMAPINFOHEADER header{sizeof header, width, height, 1, 24, BI_RGB, 0, 0, 0, 0, 0};
    const Pixels drawn =
        play(journal::kBitmap | journal::kPacked, header, kBits, static_cast<DWORD>(bits.size()), bits);
    EXPECT_EQ(drawn.count(kBlack), kWidth * kHeight) << width;
  }
}

// They may come from anybody.
TEST_F(Bitmaps, AreNotDrawnWhenTheyAreDamaged) {
  // The bits are all zero, so a picture that is drawn turns the canvas black. Each row breaks one
  // rule: 200 rows of 24 bytes need 4800 and have 48, an offset of 0xFFFFFFF0 plus 48 does not fit
  // into 32 bits, and 256 colours need 1024 bytes where the header leaves 4. The last one has all
  // its 64 bits' bytes and fails by its depth alone.
  const struct {
    const char* what;
    LONG width, height;
    WORD depth;
    DWORD colours, bitsOffset, bitsSize;
  } kPictures[] = {
      {"no bits", 8, 2, 24, 0, kBits, 0},         {"too few", 8, 200, 24, 0, kBits, 48},
      {"elsewhere", 8, 2, 24, 0, 0xFFFFFFF0, 48}, {"too wide", 0x7FFFFFFF, 2, 24, 0, kBits, 48},
      {"no colours", 8, 2, 8, 256, kBits, 48},    {"no such depth", 8, 2, 32, 0, kBits, 64},
  };
  for (const auto& [what, width, height, depth, colours, offset, size] : kPictures) {
    const BITMAPINFOHEADER header{sizeof header, width, height, 1, depth, BI_RGB, 0, 0, 0, colours, 0};
    const Pixels drawn = play(journal::kBitmap, header, offset, size, std::string(64, '\0'));
    EXPECT_EQ(drawn.at(0, 0), kWhite) << what;
  }
}

}  // namespace
}  // namespace kiv
