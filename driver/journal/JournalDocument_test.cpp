/*
 * Draws with plain GDI calls through an OfficeContext and checks the journal that comes out,
 * mostly record by record. A test calls begin(), draws, and calls end(), which closes the
 * document, reads it back with Reader and leaves out the states that each page starts with. What
 * is left is compared by type and by the bytes of the fields, where offsets do not count the
 * record's type and size. Some tests make contexts of their own, for two-sided settings.
 */
#include "driver/journal/JournalDocument.h"

#include <gmock/gmock.h>

#include <fstream>
#include <iterator>

#include "driver/journal/Reader.h"
#include "driver/settings/Escapes.h"
#include "platform/computer/Bytes.h"
#include "tests/kit/OfficeContext.h"

namespace kiv::journal {
namespace {

using platform::bytesOf;
using testing::ElementsAre;

// A positive height means that the lowest row comes first in memory, which matters wherever the
// expected bytes have more than one row.
BITMAPINFOHEADER headerOf(LONG width, LONG height, WORD bitCount) {
  BITMAPINFOHEADER header{};
  header.biSize = sizeof header;
  header.biWidth = width;
  header.biHeight = height;
  header.biPlanes = 1;
  header.biBitCount = bitCount;
  return header;
}

/// What a program draws, as it stands in the document's journal.
class DrawnJournal : public testing::Test {
protected:
  // A new context has a white brush; with the black one, paint() leaves black areas.
  DrawnJournal() { SelectObject(context_, GetStockObject(BLACK_BRUSH)); }

  // A failed ASSERT only leaves this helper, and the test itself goes on.
  void begin() {
    ASSERT_TRUE(context_.startDoc());
    ASSERT_GT(StartPage(context_), 0);
  }
  void paint(int y) { EXPECT_TRUE(PatBlt(context_, 100, y, 300, 50, PATCOPY)); }
  /// Selected until the next one is.
  void select(HGDIOBJ object) { DeleteObject(SelectObject(context_, object)); }

  /// A picture of one row; those of few colours have black, white and red.
  void draw(WORD bitCount, LONG width, const char* row, int fromX, int count) {
    // Pictures of 4 bits need the full 16 colours behind the header. The 13 that are not named are
    // black.
    struct {
      BITMAPINFOHEADER header;
      DWORD colours[16];
    } picture = {headerOf(width, 1, bitCount), {0, 0xFFFFFF, 0xFF0000}};
    // The answer is the number of rows that were taken over, and there is just one.
    EXPECT_EQ(SetDIBitsToDevice(context_, 0, 0, static_cast<DWORD>(count), 1, fromX, 0, 0, 1,
                                bytesOf(row).data(), reinterpret_cast<BITMAPINFO*>(&picture), DIB_RGB_COLORS),
              1);
  }

  struct Drawn {
    DWORD type;
    std::string fields;
    bool operator==(const Drawn&) const = default;
  };
  /// Ends page and document, and answers what was drawn since the last page's beginning.
  std::vector<Drawn> end() {
    // As many records as Drawing::begin() writes. Whoever adds a state there has to count it here,
    // or it turns up in front of every expectation.
    constexpr size_t kStates = 9;
    EXPECT_GT(EndPage(context_), 0);
    EXPECT_GT(EndDoc(context_), 0);
    const std::string journal = context_.document();
    const Reader reader(journal);
    const Reader::Drawing drawing = reader.drawing(reader.pages().back());
    std::vector<Drawn> drawn;
    // The fields are copied into strings of their own, because the journal they lie in is gone
    // when this returns.
    for (const auto& record : std::span(drawing.records).subspan(kStates))
      drawn.push_back({record.type, std::string(record.fields)});
    return drawn;
  }
  static std::vector<DWORD> typesOf(const std::vector<Drawn>& drawn) {
    std::vector<DWORD> types;
    for (const Drawn& record : drawn) types.push_back(record.type);
    return types;
  }
  // Needs no context, so it also serves tests that draw in one of their own.
  static std::vector<uint64_t> pages() {
    std::vector<uint64_t> begins;
    const std::string journal = OfficeContext::document();
    const Reader reader(journal);
    for (const Reader::Page& page : reader.pages()) begins.push_back(page.begin);
    return begins;
  }

  // Has to stand before context_, which is made from it.
  DriverDevMode settings_ = makeOfficePrinter(installOfficeFacts());
  OfficeContext context_{settings_};
};

// Stored documents outlive the driver that wrote them.
TEST_F(DrawnJournal, HasTheBytesThatAllPrintProcessorsKnow) {
  begin();
  paint(200);
  paint(300);
  EndPage(context_);
  StartPage(context_);
  const HRGN left = CreateRectRgn(0, 0, 60, 1000);
  SelectClipRgn(context_, left);
  select(CreatePen(PS_SOLID, 0, RGB(255, 0, 0)));
  for (int y : {20, 40}) {
    MoveToEx(context_, 10, y, nullptr);
    LineTo(context_, 110, y);
  }
  SelectClipRgn(context_, nullptr);
  // Five white pixels and three red ones, blue first in each. They make 24 bytes, so the row needs
  // no filling up to a multiple of four.
  const std::string row = std::string(15, '\xFF') + bytesOf("00 00 FF 00 00 FF 00 00 FF"), rows = row + row;
  const BITMAPINFO photo = {headerOf(8, 2, 24), {}};
  SetDIBitsToDevice(context_, 500, 600, 8, 2, 0, 0, 0, 2, rows.data(), &photo, DIB_RGB_COLORS);
  end();
  DeleteObject(left);

  // Every byte counts here: another order of records, a new state or a shifted offset is enough to
  // fail.
  std::ifstream known(platform::Computer::built("files/two-pages"), std::ios::binary);
  EXPECT_EQ(context_.document(), std::string(std::istreambuf_iterator<char>(known), {}));
}

TEST_F(DrawnJournal, GoesOnWhenTheProgramChangesItsSettings) {
  begin();
  paint(200);
  EndPage(context_);
  DriverDevMode landscape = settings_;
  landscape.general.dmOrientation = DMORIENT_LANDSCAPE;
  landscape.geometry =
      ComputePageGeometry(Paper::get(landscape.general.dmPaperSize), landscape, DMORIENT_LANDSCAPE, 600);
  ASSERT_TRUE(context_.reset(landscape));
  StartPage(context_);
  SelectObject(context_, GetStockObject(BLACK_BRUSH));
  paint(200);
  const auto drawn = end();
  EXPECT_THAT(typesOf(drawn), ElementsAre(kSetBackgroundMode, kCreateBrush, kSelectObject, kPattern));
  // The first page's black brush was number 1. The new page has forgotten it and makes it again,
  // under the next number.
  EXPECT_EQ(drawn[2].fields, bytesOf("02 00 00 00")) << "objects count through the document";
  EXPECT_EQ(context_.document().size(), 4464u);
  // The first page takes the 2100 bytes from 1924 to 4024; the second one and the table share the
  // 440 that are left up to 4464.
  EXPECT_THAT(pages(), ElementsAre(1924, 4024));
}

// A program's own settings know nothing of the second side that the first page was begun with.
TEST_F(DrawnJournal, StaysTwoSidedWhenItsSettingsChange) {
  DriverDevMode twoSided = settings_;
  twoSided.general.dmDuplex = DMDUP_VERTICAL;
  OfficeContext context(twoSided);
  context.startDoc();
  for (int page = 0; page < 3; ++page) {
    StartPage(context);
    EndPage(context);
    if (page == 0) {
      EXPECT_TRUE(context.reset(settings_));
    }
  }
  // 2 is DMDUP_VERTICAL: the document has kept it, although the new settings come without it.
  EXPECT_EQ(context.escape(WANTBITMAPESC, 0), 2);
  EXPECT_GT(EndDoc(context), 0);
  // Three pages were drawn, and the document's end has added two.
  EXPECT_EQ(pages().size(), 5u);
}

TEST_F(DrawnJournal, TellsHowToTurnThePaper) {
  DriverDevMode twoSided = settings_;
  twoSided.general.dmDuplex = DMDUP_VERTICAL;
  // 32 pixels of 1 bit are 4 bytes a row, so the whole picture has 40 + 8 + 2400 = 2448 bytes. The
  // second case lacks the last one, and the third does not even hold the header.
  const struct {
    BITMAPINFOHEADER header;
    DWORD colours[2];
    DWORD rows[600];
  } whole = {headerOf(32, 600, 1), {0, 0xFFFFFF}, {}};
  const std::pair<std::string_view, bool> kPictures[] = {
      {{reinterpret_cast<const char*>(&whole), sizeof whole}, true},
      {{reinterpret_cast<const char*>(&whole), sizeof whole - 1}, false},
      {{reinterpret_cast<const char*>(&whole), 20}, false},
  };
  for (const auto& [picture, isDrawn] : kPictures) {
    OfficeContext context(twoSided);
    context.startDoc();
    for (int page = 0; page < 2; ++page) {
      StartPage(context);
      EndPage(context);
    }
    // The escape only stores what it gets, so it succeeds for the broken pictures as well. They
    // are left out when the document ends.
    EXPECT_EQ(ExtEscape(context, SENDBITMAPESC, static_cast<int>(picture.size()), picture.data(), 0, nullptr),
              1);
    EXPECT_GT(EndDoc(context), 0);
    const std::string journal = context.document();
    const Reader reader(journal);
    ASSERT_EQ(reader.pages().size(), 4u);
    // The first of the two added pages ends with the picture. Its number is the same with a broken
    // one, only the picture is missing.
    const auto last = reader.drawing(reader.pages()[2]).records.back().type;
    EXPECT_EQ(last == kStretchedBitmap, isDrawn) << picture.size();
  }
}

// More copies in the middle of a page are the next one's.
TEST_F(DrawnJournal, ChangesTheCopiesBetweenPages) {
  begin();
  paint(100);
  // setCopyCount() reads a SHORT, so the type of the 3 matters.
  EXPECT_EQ(context_.escape(SETCOPYCOUNT, SHORT{3}), 1);
  paint(200);
  EndPage(context_);
  StartPage(context_);
  end();
  const std::string journal = context_.document();
  const Reader reader(journal);
  // The count was changed while this page was open, and yet its settings still say 1.
  EXPECT_EQ(reader.settings(reader.pages()[0]).general.dmCopies, 1);
  EXPECT_EQ(reader.settings(reader.pages()[1]).general.dmCopies, 3);
  EXPECT_EQ(reader.drawing(reader.pages()[0]).records.back().type, kPattern);
}

TEST_F(DrawnJournal, TakesHatchesAndPatternsAlong) {
  begin();
  SetBkColor(context_, RGB(255, 255, 0));
  const LOGBRUSH cross = {BS_HATCHED, RGB(255, 0, 0), HS_CROSS};
  select(CreateBrushIndirect(&cross));
  paint(0);
  // The row 0xAA is the lower one, as the height is positive.
  const struct {
    BITMAPINFOHEADER header;
    DWORD colours[2];
    DWORD rows[2];
  } dots = {headerOf(8, 2, 1), {0, 0xFF0000}, {0xAA, 0x55}};
  select(CreateDIBPatternBrushPt(&dots, DIB_RGB_COLORS));
  paint(100);
  const auto drawn = end();
  // A page starts with transparent backgrounds, but a program's default is opaque, hence the first
  // record. The hatched brush brings its yellow background along just before it is made.
  ASSERT_THAT(typesOf(drawn), ElementsAre(kSetBackgroundMode, kSetBackColour, kCreateBrush, kSelectObject,
                                          kPattern, kCreatePatternBrush, kSelectObject, kPattern));
  EXPECT_EQ(drawn[1].fields, bytesOf("FF FF 00 00"));
  // Object 1, BS_HATCHED, red, and 4 for HS_CROSS.
  EXPECT_EQ(drawn[2].fields, bytesOf("01 00 00 00 02 00 00 00 FF 00 00 00 04 00 00 00"));
  // The offsets are 0x20 for the header and 0x50 for the bits, 48 bytes later. The height has
  // become -2, so the upper row 55 now comes first, and each row is filled up to four bytes with
  // FF.
  EXPECT_EQ(
      drawn[5].fields,
      bytesOf(
          "02 00 00 00 00 00 00 00 20 00 00 00 30 00 00 00 50 00 00 00 08 00 00 00 "
          "28 00 00 00 08 00 00 00 FE FF FF FF 01 00 01 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 "
          "02 00 00 00 00 00 00 00 00 00 00 00 00 00 FF 00 55 FF FF FF AA FF FF FF"));
}

TEST_F(DrawnJournal, DescribesPensThatAreNotJustThin) {
  begin();
  const LOGBRUSH colour = {BS_SOLID, RGB(1, 2, 3), 0};
  const DWORD lengths[] = {6, 2};
  select(ExtCreatePen(PS_GEOMETRIC | PS_USERSTYLE | PS_JOIN_MITER | PS_ENDCAP_FLAT, 3, &colour, 2, lengths));
  LineTo(context_, 9, 9);
  const auto drawn = end();
  // The program's miter limit is the usual 10, which the page starts with, so there is no record
  // for it.
  ASSERT_THAT(typesOf(drawn), ElementsAre(kSetBackgroundMode, kCreateExtendedPen, kSelectObject, kBeginPath,
                                          kMoveTo, kPolyLineTo, kEndPath, kStrokePath));
  // The style is 0x10000 + 0x2000 + 0x200 + 7 = 0x12207. Further on come the width 3, the colour,
  // the count 2 and the lengths 6 and 2; the zeros after the object's number say that there is no
  // bitmap.
  EXPECT_EQ(
      drawn[1].fields,
      bytesOf(
          "01 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 07 22 01 00 03 00 00 00 00 00 00 00 "
          "01 02 03 00 00 00 00 00 02 00 00 00 06 00 00 00 02 00 00 00"));
}

// A region is drawn with a fill mode of its own, and a brush origin stays when nobody takes it back.
TEST_F(DrawnJournal, BringsBackWhatARegionOrABrushHasChanged) {
  begin();
  // The two overlap only in part, so together they are no rectangle and have to be drawn as a
  // region.
  const HRGN region = CreateRectRgn(0, 0, 50, 50), more = CreateRectRgn(20, 20, 90, 90);
  CombineRgn(region, region, more, RGN_OR);
  SelectClipRgn(context_, region);
  // Without a pen, Polygon only fills, which makes it kFillPath.
  SelectObject(context_, GetStockObject(NULL_PEN));
  SetPolyFillMode(context_, WINDING);
  const LOGBRUSH cross = {BS_HATCHED, 0, HS_CROSS};
  select(CreateBrushIndirect(&cross));
  const POINT triangle[] = {{0, 0}, {9, 0}, {0, 9}};
  for (int x : {3, 0}) {
    SetBrushOrgEx(context_, x, 0, nullptr);
    Polygon(context_, triangle, 3);
  }
  std::vector<Drawn> states;
  // A filled path counts with its place in the order only, so its fields are dropped.
  for (const Drawn& record : end())
    if (record.type == kSetFillMode || record.type == kSetBrushOrigin || record.type == kFillPath)
      states.push_back(record.type == kFillPath ? Drawn{kFillPath, ""} : record);
  const std::string one = bytesOf("01 00 00 00"), two = bytesOf("02 00 00 00"), zero(4, '\0');
  // The region is drawn in mode 1, after which the polygon's mode 2 has to come back before the
  // fill. The second triangle finds the region still in place and only takes the brush origin back
  // to the corner.
  EXPECT_THAT(states,
              ElementsAre(Drawn{kSetFillMode, two}, Drawn{kSetBrushOrigin, bytesOf("03 00 00 00") + zero},
                          Drawn{kSetFillMode, one}, Drawn{kSetFillMode, two}, Drawn{kFillPath, ""},
                          Drawn{kSetBrushOrigin, zero + zero}, Drawn{kFillPath, ""}));
  DeleteObject(region);
  DeleteObject(more);
}

TEST_F(DrawnJournal, CutsPicturesAtTheirPixels) {
  // In the first case 1F 80 moves up by three bits to FC 00, and the three bits that come free are
  // filled with ones: FC 07. The second keeps the pixels 2 and 0 of 1, 2, 0, 1. The last two end
  // in the same bytes, as 7C00 is the same red in 5 bits a colour.
  const struct {
    const char* what;
    WORD bitCount;
    LONG width;
    const char* row;
    int from, count;
    const char* bits;
  } kCases[] = {
      {"from within a byte", 1, 16, "1F 80 00 00", 3, 9, "FC 07 FF FF"},
      {"from the second half of a byte", 4, 4, "12 01 00 00", 1, 2, "20 FF FF FF"},
      {"filled up with white", 24, 3, "00 00 FF 00 00 FF 00 00 FF 00 00 00", 0, 3, "C3 00 00 FF 01 FF FF FF"},
      {"of 5 bits a colour", 16, 3, "00 7C 00 7C 00 7C 00 00", 0, 3, "C3 00 00 FF 01 FF FF FF"},
  };
  for (const auto& test : kCases) {
    begin();
    draw(test.bitCount, test.width, test.row, test.from, test.count);
    const auto drawn = end();
    // Short rows may be packed or not, so that bit is masked out before the types are compared.
    EXPECT_EQ(drawn.back().type & ~kPacked, kBitmap) << test.what;
    EXPECT_TRUE(drawn.back().fields.ends_with(bytesOf(test.bits))) << test.what;
  }
}

TEST_F(DrawnJournal, KnowsHowAPictureChangesWhatIsThere) {
  begin();
  // In memory this is 00 00 FF 00: one red pixel, blue first, and a byte that fills the row.
  const DWORD red = 0xFF0000;
  const BITMAPINFO dot = {headerOf(1, 1, 24), {}};
  StretchDIBits(context_, 0, 0, 10, 10, 0, 0, 1, 1, &red, &dot, DIB_RGB_COLORS, SRCAND);
  PatBlt(context_, 0, 0, 10, 10, DSTINVERT);
  const auto drawn = end();
  const std::string& picture = std::ranges::find(drawn, DWORD{kStretchedBitmap}, &Drawn::type)->fields;
  // SRCAND has 0x88 as its operation byte, which stands 72 bytes into the record and so 64 into
  // the fields.
  EXPECT_EQ(picture[64], '\x88');
  EXPECT_EQ(drawn.back().fields.substr(32), bytesOf("55 00 00 00"));
  const std::string journal = context_.document();
  // Neither 0x88 nor 0x55 is a usual filling, so each of the two marks the page.
  EXPECT_TRUE(Reader(journal).pages()[0].values[0] & kUnusualOperation);
}

TEST_F(DrawnJournal, KeepsOfAStretchedPictureWhatIsSeen) {
  begin();
  // A pixel of the picture covers 25 dots each way. From 50 on, two of the four columns are seen,
  // and between 50 and 60 a single row.
  const HRGN corner = CreateRectRgn(50, 50, 1000, 60);
  SelectClipRgn(context_, corner);
  const std::string rows(48, '\x11');
  const BITMAPINFO photo = {headerOf(4, 4, 24), {}};
  EXPECT_EQ(StretchDIBits(context_, 0, 0, 100, 100, 0, 0, 4, 4, rows.data(), &photo, DIB_RGB_COLORS, SRCCOPY),
            4);
  const auto drawn = end();
  ASSERT_EQ(drawn.back().type & ~kPacked, kStretchedBitmap);
  // Placed at 50, 50, and taken from 0, 0, since the bits in front are already cut off: two
  // columns and one row.
  EXPECT_EQ(drawn.back().fields.substr(16, 24),
            bytesOf("32 00 00 00 32 00 00 00 00 00 00 00 00 00 00 00 02 00 00 00 01 00 00 00"));
  // Stretched to 50 by 10 dots, which is where picture and clip overlap.
  EXPECT_EQ(drawn.back().fields.substr(68, 8), bytesOf("32 00 00 00 0A 00 00 00"));
  DeleteObject(corner);
}

TEST_F(DrawnJournal, WritesTextsInFontsThatThePlayerHas) {
  LOGFONTW font{};
  font.lfHeight = -20;
  std::char_traits<WCHAR>::copy(font.lfFaceName, u"Arial", 5);
  // The second name is in capitals on purpose: the driver compares in lower case, so it still
  // matches Arial.
  const WCHAR known[2][LF_FACESIZE] = {u"Times", u"ARIAL"};
  begin();
  select(CreateFontIndirectW(&font));
  SetTextAlign(context_, TA_BASELINE);
  SetBkMode(context_, TRANSPARENT);
  const INT advances[] = {10, 11, 12};
  // Nobody has named the player's fonts yet, so this letter is drawn as a filled outline.
  ExtTextOutW(context_, 5, 30, 0, nullptr, u"l", 1, advances);
  EXPECT_EQ(context_.escape(SENDFONTNAMEESC, known), 1);
  // The font is made for the first line only, and the second one just selects it again.
  for (int y : {60, 90}) ExtTextOutW(context_, 5, y, 0, nullptr, u"abc", 3, advances);
  const auto drawn = end();
  ASSERT_THAT(typesOf(drawn), ElementsAre(kCreateBrush, kSelectObject, kSetFillMode, kBeginPath, kMoveTo,
                                          kPolyLineTo, kCloseFigure, kEndPath, kFillPath, kCreateFont,
                                          kSelectObject, kText, kSelectObject, kText));
  // The object's number and the 320 bytes of describeFont().
  EXPECT_EQ(drawn[9].fields.size(), 324u);
  EXPECT_EQ(drawn[9].fields.substr(4, 4), bytesOf("EC FF FF FF")) << "twenty dots high";
  EXPECT_EQ(drawn[11].fields.substr(28, 12), bytesOf("05 00 00 00 3C 00 00 00 03 00 00 00"));
  // The characters take 6 bytes, and the advances follow directly. The last is 0 instead of the
  // program's 12, as there is no next character to reach.
  EXPECT_EQ(drawn[11].fields.substr(68), bytesOf("61 00 62 00 63 00 0A 00 00 00 0B 00 00 00 00 00 00 00"));
}

TEST_F(DrawnJournal, KeepsTheAngleOfATurnedText) {
  LOGFONTW font{};
  font.lfHeight = -20;
  font.lfEscapement = 300;
  std::char_traits<WCHAR>::copy(font.lfFaceName, u"Arial", 5);
  const WCHAR known[1][LF_FACESIZE] = {u"Arial"};
  begin();
  EXPECT_EQ(context_.escape(SENDFONTNAMEESC, known), 1);
  select(CreateFontIndirectW(&font));
  SetTextAlign(context_, TA_BASELINE);
  SetBkMode(context_, TRANSPARENT);
  const INT advances[] = {100, 200, 300};
  ExtTextOutW(context_, 500, 600, 0, nullptr, u"abc", 3, advances);
  const auto drawn = end();
  ASSERT_THAT(typesOf(drawn), ElementsAre(kCreateFont, kSelectObject, kText));
  // The height is -20, and escapement and orientation are both 0x12C, 300 tenths of a degree.
  EXPECT_EQ(drawn[0].fields.substr(4, 16), bytesOf("EC FF FF FF 00 00 00 00 2C 01 00 00 2C 01 00 00"));
  EXPECT_EQ(drawn[2].fields.substr(28, 8), bytesOf("F4 01 00 00 58 02 00 00"));
  // The advances run along the turned line: 100 stays 100, though the next letter is only about 87
  // dots further right.
  EXPECT_EQ(drawn[2].fields.substr(74), bytesOf("64 00 00 00 C8 00 00 00 00 00 00 00"));
}

// What the disk had no room for must not pass for a whole document.
TEST_F(DrawnJournal, FailsWithTheDisk) {
  std::filesystem::create_symlink("/dev/full", platform::Computer::own().file("C:\\full"));
  ASSERT_TRUE(context_.startDoc(u"C:\\full"));
  StartPage(context_);
  // paint() expects success each time, so a full disk may not show before the page ends.
  for (int i = 0; i < 2000; ++i) paint(i);
  EXPECT_LE(EndPage(context_), 0);
  EXPECT_EQ(GetLastError(), ERROR_DISK_FULL);
  // The document remembers its failure, and ending it answers the same error again.
  EXPECT_LE(EndDoc(context_), 0);
  EXPECT_EQ(GetLastError(), ERROR_DISK_FULL);
  // The failed document is gone, so a new one can start in the same context.
  begin();
  end();
}

}  // namespace
}  // namespace kiv::journal
