/*
 * Calls the driver services as a driver would and compares the results with small pictures made of
 * letters. Bits supplies the target: a bitmap tied to a Device, erased to white, whose memory
 * drawn() turns into text. Brushes take its record to find their device colour, so a Bits must
 * exist before them. The other tests cover refused arguments and the records passed to drivers:
 * translated colours, enumerated paths and clip regions.
 */
#include <gmock/gmock.h>

#include "platform/gui/printing/Objects.h"
#include "platform/gui/printing/Surfaces.h"

namespace platform::printing {
namespace {

/// A driver's bitmap, white.
class Bits {
public:
  // The device needs its palette before the surface is associated with it, and the surface is
  // associated before it is locked and erased. The row length of 0 leaves the choice to
  // EngCreateBitmap. For one bit, the palette makes 0 black and 1 white, which drawn() relies on.
  Bits(SIZEL size, ULONG format) : surface_(EngCreateBitmap(size, 0, format, BMF_TOPDOWN, nullptr)) {
    ULONG blackAndWhite[] = {0, 0xFFFFFF};
    DEVINFO info{};
    info.hpalDefault = format == BMF_1BPP ? EngCreatePalette(PAL_INDEXED, 2, blackAndWhite, 0, 0, 0)
                                          : EngCreatePalette(PAL_RGB, 0, nullptr, 0, 0, 0);
    device_.enabled(this, info);
    EXPECT_TRUE(EngAssociateSurface(surface_, device_.handle(), HOOK_TEXTOUT));
    EXPECT_TRUE(EngDeletePalette(info.hpalDefault));
    record = EngLockSurface(surface_);
    RECTL all{0, 0, size.cx, size.cy};
    EXPECT_TRUE(EngEraseSurface(record, &all, 0xFFFFFFFF));
  }
  // Runs before the members are destroyed, so the device still exists while its surface is
  // deleted.
  ~Bits() { EXPECT_TRUE(EngDeleteSurface(surface_)); }

  /// '.' white, '#' black, 'r' and 'b' full red and blue.
  std::string drawn() const {
    std::string rows;
    for (int y = 0; y < record->sizlBitmap.cy; ++y) {
      const auto* row = static_cast<const BYTE*>(record->pvScan0) + y * record->lDelta;
      // With one bit per pixel the leftmost pixel is the highest bit: x = 10 tests 0x20 in byte 1.
      // With three bytes, red is read first. Black is the zero value that falls through to the
      // last branch, and '?' marks a colour that no test expects.
      for (int x = 0; x < record->sizlBitmap.cx; ++x)
        if (record->iBitmapFormat == BMF_1BPP)
          rows += row[x / 8] & 0x80 >> x % 8 ? '.' : '#';
        else if (const ULONG redGreenBlue = row[3 * x] << 16 | row[3 * x + 1] << 8 | row[3 * x + 2])
          rows += redGreenBlue == 0xFF0000   ? 'r'
                  : redGreenBlue == 0xFF     ? 'b'
                  : redGreenBlue == 0xFFFFFF ? '.'
                                             : '?';
        else
          rows += '#';
      rows += '\n';
    }
    return rows;
  }

  SURFOBJ* record;

private:
  Device device_{nullptr};
  const HSURF surface_;
};

constexpr raster::Colour kRed = 0xFF0000, kBlue = 0x0000FF;
// A MIX holds the foreground mix in its low byte and the background mix in the next; both are the
// same here.
constexpr MIX kCopy = R2_COPYPEN << 8 | R2_COPYPEN;

// Path coordinates are sixteenths of a pixel, so a left edge of 4 becomes 64.
raster::Path square(int left, int top, int right, int bottom) {
  raster::Path path;
  path.moveTo({16 * left, 16 * top});
  path.lineTo({16 * right, 16 * top});
  path.lineTo({16 * right, 16 * bottom});
  path.lineTo({16 * left, 16 * bottom});
  path.close();
  return path;
}

// Red comes first in these bits, and last in a picture's.
TEST(Eng, DrawsOnBitsOfThreeBytes) {
  Bits bits({8, 4}, BMF_24BPP);
  ClipObject clip(raster::Region(raster::Rect{0, 0, 7, 4}), 0);
  BrushObject red({kRed}, bits.record, nullptr), blue({kBlue}, bits.record, nullptr);
  EXPECT_EQ(red.iSolidColor, 0xFFU);
  RECTL area{6, 0, 8, 1};
  // The area covers columns 6 and 7, but the clip ends before 7, so a single red pixel appears in
  // the first row.
  EXPECT_TRUE(EngBitBlt(bits.record, nullptr, nullptr, &clip, nullptr, &area, nullptr, nullptr, &red, nullptr,
                        0xF0F0));
  PathObject inside(square(0, 0, 3, 3));
  EXPECT_TRUE(EngFillPath(bits.record, &inside, nullptr, &red, nullptr, kCopy, FP_ALTERNATEMODE));
  PathObject border(square(4, 1, 6, 3));
  LINEATTRS thin{};
  thin.elWidth.l = 1;
  // The outline runs through columns 4 to 6 and rows 1 to 3, which leaves only the pixel at column
  // 5, row 2 for the red inside.
  EXPECT_TRUE(
      EngStrokeAndFillPath(bits.record, &border, &clip, nullptr, &blue, &thin, &red, nullptr, kCopy, 0));
  raster::Picture picture({2, 1});
  reinterpret_cast<raster::Colour*>(picture.pixels().top)[0] = kBlue;
  SURFOBJ source = recordOf(picture.pixels());
  ColourObject colours(picture.pixels(), BMF_24BPP);
  // Mirrored: from right to left.
  RECTL mirrored{4, 3, 0, 4}, part{0, 0, 2, 1};
  // The source is one blue and one black pixel, each stretched over two columns. Reversed, black
  // lands in columns 0 and 1 and blue in 2 and 3, next to the blue border, hence "##bbbbb.".
  EXPECT_TRUE(EngStretchBlt(bits.record, &source, nullptr, nullptr, &colours, nullptr, nullptr, &mirrored,
                            &part, nullptr, COLORONCOLOR));
  EXPECT_EQ(bits.drawn(), "rrr...r.\nrrr.bbb.\nrrr.brb.\n##bbbbb.\n");
}

TEST(Eng, DrawsOnBlackAndWhite) {
  Bits bits({10, 2}, BMF_1BPP);
  BrushObject black({0}, bits.record, nullptr), white({0xFFFFFF}, bits.record, nullptr),
      grey({0x808080}, bits.record, nullptr);
  EXPECT_EQ(black.iSolidColor, 0U);
  EXPECT_EQ(white.iSolidColor, 1U);
  EXPECT_EQ(grey.iSolidColor, kNoSolidColor);
  raster::Path path;
  path.moveTo({0, 0});
  path.lineTo({160, 0});
  PathObject line(std::move(path));
  // Cosmetic lengths go into the integer member, as the line's flags are 0. Three drawn and two
  // left out fill the ten pixels of the path exactly twice.
  FLOAT_LONG dashes[2];
  dashes[0].l = 3;
  dashes[1].l = 2;
  LINEATTRS dashed{};
  dashed.elWidth.l = 1;
  dashed.cstyle = 2;
  dashed.pstyle = dashes;
  EXPECT_TRUE(EngStrokePath(bits.record, &line, nullptr, nullptr, &black, nullptr, &dashed, kCopy));
  EXPECT_EQ(bits.drawn(), "###..###..\n..........\n");
}

// Grey is every second dot, wherever the area begins: bands must fit together.
TEST(Eng, MixesColoursOfBlackAndWhite) {
  Bits bits({16, 4}, BMF_1BPP);
  BrushObject grey({0x808080}, bits.record, nullptr);
  POINTL origin{0, 0};
  // The second area begins at an odd column. If the pattern started anew with each area, two white
  // dots would meet between columns 4 and 5.
  for (int left : {0, 5}) {
    RECTL area{left, 0, left + 5, 2};
    EXPECT_TRUE(EngBitBlt(bits.record, nullptr, nullptr, nullptr, nullptr, &area, nullptr, nullptr, &grey,
                          &origin, 0xF0F0));
  }
  // The same grey, this time as pixels of a picture, must give the same dots when copied. The copy
  // starts in row 2, an even row, so its rows repeat the first two.
  raster::Picture picture({10, 2});
  raster::fill({picture.pixels(), raster::Region(picture.pixels().area())}, picture.pixels().area(),
               0x808080);
  SURFOBJ source = recordOf(picture.pixels());
  ColourObject colours(picture.pixels(), BMF_1BPP);
  RECTL area{0, 2, 10, 4};
  POINTL corner{0, 0};
  EXPECT_TRUE(EngCopyBits(bits.record, &source, nullptr, &colours, &area, &corner));
  EXPECT_EQ(bits.drawn(), ".#.#.#.#.#......\n#.#.#.#.#.......\n.#.#.#.#.#......\n#.#.#.#.#.......\n");
}

TEST(Eng, RefusesWhatCannotBe) {
  EXPECT_FALSE(EngCreateBitmap({0, 5}, 0, BMF_24BPP, 0, nullptr));
  // Five pixels of three bytes need 15 bytes a row.
  EXPECT_FALSE(EngCreateBitmap({5, 5}, 12, BMF_24BPP, 0, nullptr)) << "rows too short";
  // The rows would take 4,800,000,000 bytes, more than 32 bits can count.
  EXPECT_FALSE(EngCreateBitmap({40000, 40000}, 0, BMF_24BPP, 0, nullptr));
  EXPECT_FALSE(EngLockSurface(nullptr));
  const HSURF pure = EngCreateDeviceSurface(nullptr, {5, 5}, BMF_32BPP);
  RECTL area{0, 0, 1, 1};
  // The surface itself is valid, as its deletion below shows; only drawing on it is refused.
  EXPECT_FALSE(EngEraseSurface(EngLockSurface(pure), &area, 0)) << "no bits";
  EXPECT_TRUE(EngDeleteSurface(pure));
  // The first deletion has made the handle invalid.
  EXPECT_FALSE(EngDeleteSurface(pure));
}

TEST(DriverObjects, ColoursOfAllPicturesBecomeTheDevices) {
  const raster::Colour table[] = {kRed, 0xFFFFFF};
  // Formats of up to 8 bits hold indices into the two-entry table; the others hold the colour
  // itself. No pixel is read, so the bits may be null.
  const auto translated = [&](raster::Format format, ULONG pixel, ULONG target = BMF_24BPP) {
    raster::Pixels pixels{nullptr, 0, {1, 1}, format};
    if (raster::bitsOf(format) <= 8) pixels.colours = table;
    ColourObject colours(pixels, target);
    return XLATEOBJ_iXlate(&colours, pixel);
  };
  EXPECT_EQ(translated(raster::Format::k1, 0), 0x0000FFU);
  // An index beyond the table becomes black.
  EXPECT_EQ(translated(raster::Format::k8, 7), 0U);
  // 0x7C00 is the highest of the three five-bit fields, full red, widened to 0xFF and moved to the
  // low byte.
  EXPECT_EQ(translated(raster::Format::k16, 0x7C00), 0x0000FFU);
  EXPECT_EQ(translated(raster::Format::k24, 0x123456), 0x563412U);
  // Nearly white is matched to white, which is index 1 of the device.
  EXPECT_EQ(translated(raster::Format::k32, 0xFFFFF0, BMF_1BPP), 1U);
}

TEST(DriverObjects, PathsComeInPartsOfOneKind) {
  raster::Path path = square(0, 0, 1, 1);
  path.moveTo({32, 0});
  path.curveTo({16, 16}, {32, 16}, {48, 0});
  path.lineTo({64, 0});
  PathObject object(path);
  std::vector<std::pair<FLONG, ULONG>> parts;
  // Only the second round's parts are compared, so the test also shows that PATHOBJ_vEnumStart
  // begins again.
  for (int round = 0; round < 2; ++round) {
    parts.clear();
    PATHOBJ_vEnumStart(&object);
    // PATHOBJ_bEnum returns FALSE along with the last part, not after it, so that part is stored
    // before the loop ends.
    PATHDATA part;
    for (BOOL isMore = TRUE; isMore; parts.emplace_back(part.flags & ~PD_RESETSTYLE, part.count))
      isMore = PATHOBJ_bEnum(&object, &part);
  }
  // The closed square is one part of four points. In the open figure, the start and the curve's
  // three points make four, and the line adds a part with one point, which ends the figure.
  EXPECT_THAT(
      parts, testing::ElementsAre(std::pair(PD_BEGINSUBPATH | PD_ENDSUBPATH | PD_CLOSEFIGURE, 4U),
                                  std::pair(PD_BEGINSUBPATH | PD_BEZIERS, 4U), std::pair(PD_ENDSUBPATH, 1U)));
}

// What a region becomes as a path is that region again.
TEST(DriverObjects, AClipRegionIsItsPath) {
  // The hole makes the filling matter: under the alternate rule the inner outline cuts the hole
  // out again.
  const raster::Region region =
      raster::Region(raster::Rect{0, 0, 9, 5}) - raster::Region(raster::Rect{3, 1, 5, 4});
  ClipObject clip(region, 7);
  EXPECT_EQ(clip.iUniq, 7U);
  PATHOBJ* path = CLIPOBJ_ppoGetPath(&clip);
  EXPECT_EQ(static_cast<PathObject*>(path)->path().inside(raster::Path::Filling::kAlternate), region);
  // The path was made for the caller, who has to delete it.
  EngDeletePath(path);
}

}  // namespace
}  // namespace platform::printing
