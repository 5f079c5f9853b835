/*
 * Gives a printer driver the records it reads and answers its questions about them. Objects for
 * paths, clip regions, colours, brushes, fonts and texts derive from the driver's records and own
 * the memory that these point into, so they must outlive the driver's use of them. The exported
 * functions at the end cast a record back to its object and pass the question on. Paths and texts
 * are read from a position that start resets; a brush is made by the driver's own function when it
 * is first asked for.
 */
#include "platform/gui/printing/Objects.h"

#include <cstring>

#include "platform/gui/gdi/Objects.h"
#include "platform/text/CodePage.h"

namespace platform::printing {

using raster::Path;

// ---- paths and clip regions -----------------------------------------------------------------------------

PathObject::PathObject(Path path) : PATHOBJ{}, path_(std::move(path)) {
  // kClose stands for no open figure: a line or curve that comes first or follows a close opens a
  // part of its own. Move, two lines, a curve of three points and a close give two parts, points 0
  // to 2 and points 3 to 5, the second with PD_BEZIERS, PD_CLOSEFIGURE and PD_ENDSUBPATH.
  Path::Kind previous = Path::Kind::kClose;
  for (const auto& step : path_.steps()) {
    if (step.kind == Path::Kind::kClose) {
      if (!parts_.empty()) parts_.back().flags |= PD_CLOSEFIGURE;
      previous = step.kind;
      continue;
    }
    const bool begins = step.kind == Path::Kind::kMove;
    const bool isCurve = step.kind == Path::Kind::kCurve;
    if (begins) {
      if (!parts_.empty()) parts_.back().flags |= PD_ENDSUBPATH;
      // Index and count instead of an address, since points_ may move while it grows; next makes
      // the address.
      parts_.push_back({PD_BEGINSUBPATH | PD_RESETSTYLE, points_.size(), 0});
    } else if (previous != Path::Kind::kMove && previous != step.kind) {
      parts_.push_back({0, points_.size(), 0});
    }
    if (isCurve) {
      parts_.back().flags |= PD_BEZIERS;
      fl |= PO_BEZIERS;
    }
    points_.push_back({step.point.x, step.point.y});
    ++parts_.back().count;
    if (!begins) ++cCurves;
    previous = step.kind;
  }
  if (!parts_.empty()) parts_.back().flags |= PD_ENDSUBPATH;
}

// Says whether more parts follow, so the last part comes together with false and still has to be
// used. A path without parts, or a call after the end, gives empty data.
bool PathObject::next(PATHDATA& data) {
  if (next_ == parts_.size()) {
    data = {};
    return false;
  }
  const auto& part = parts_[next_++];
  data = {part.flags, static_cast<ULONG>(part.count), points_.data() + part.first};
  return next_ < parts_.size();
}

ClipObject::ClipObject(const raster::Rect& page)
    : CLIPOBJ{0, recordOf(page), DC_TRIVIAL, DC_TRIVIAL, 0, 0}, region_(page) {}

// The base record reads the bounds before region is moved away, as bases are initialised first.
// One rectangle or none stays DC_RECT with iUniq 0.
ClipObject::ClipObject(raster::Region region, ULONG id)
    : CLIPOBJ{0, recordOf(region.bounds()), DC_RECT, DC_RECT, 0, 0}, region_(std::move(region)) {
  if (region_.isRectangle() || region_.isEmpty()) return;
  iUniq = id;
  iDComplexity = iFComplexity = DC_COMPLEX;
}

// ---- colours and brushes --------------------------------------------------------------------------------

static COLORREF redLowest(raster::Colour colour) {
  // Swaps red and blue and drops the top byte: 0x112233 becomes 0x332211.
  return (colour >> 16 & 0xFF) | (colour & 0xFF00) | (colour & 0xFF) << 16;
}

// 1 for white and 0 for black, by the plain sum: 0x7F7F7F has 381 and is black, 0x808080 has 384
// and is white.
static ULONG nearestOfTwo(raster::Colour colour) {
  return (colour >> 16 & 0xFF) + (colour >> 8 & 0xFF) + (colour & 0xFF) > 3 * 127;
}

ColourObject::ColourObject(const raster::Pixels& source, ULONG targetFormat)
    : XLATEOBJ{}, source_(source.format), isTargetTwoColour_(targetFormat == BMF_1BPP) {
  for (auto colour : source.colours) {
    colours_.push_back(redLowest(colour));
    table_.push_back(isTargetTwoColour_ ? nearestOfTwo(colour) : redLowest(colour));
  }
  // Without a colour table the flag stays off, and translate works out each colour by itself.
  if (colours_.empty()) return;
  flXlate = XO_TABLE;
  cEntries = static_cast<ULONG>(table_.size());
  pulXlate = table_.data();
}

ULONG ColourObject::translate(ULONG colour) const {
  if (flXlate & XO_TABLE) return colour < table_.size() ? table_[colour] : 0;
  // Two-byte pixels are not yet colours; a picture of one pixel lets at unpack them.
  if (source_ == raster::Format::k16) {
    auto pixel = static_cast<uint16_t>(colour);
    colour = raster::Pixels{reinterpret_cast<std::byte*>(&pixel), 2, {1, 1}, source_}.at({0, 0});
  }
  return isTargetTwoColour_ ? nearestOfTwo(colour) : redLowest(colour);
}

BrushObject::BrushObject(const gdi::Fill& fill, SURFOBJ* target, PFN_DrvRealizeBrush* realize)
    : BRUSHOBJ{kNoSolidColor, nullptr, 0}, fill_(fill), target_(target), realize_(realize) {
  // On a two-colour target just black and white are solid, as 0 and 1. Grey there keeps
  // kNoSolidColor, so that the driver can mix it in realized.
  if (fill.pattern || fill.picture || fill.hatch) return;
  const bool isTwoColour = target && target->iBitmapFormat == BMF_1BPP;
  if (!isTwoColour)
    iSolidColor = redLowest(fill.colour);
  else if (const auto colour = fill.colour & 0xFFFFFF; colour == 0 || colour == 0xFFFFFF)
    iSolidColor = colour != 0;
}

// The driver calls this from within realize_. A second call frees the memory of the first.
void* BrushObject::allocate(ULONG size) {
  memory_ = std::make_unique<std::byte[]>(size);
  return pvRbrush = memory_.get();
}

// Once the driver has succeeded, its result stays in pvRbrush, which allocate sets while the
// driver's function runs, and is given out again without asking.
void* BrushObject::realized() {
  if (pvRbrush || !realize_) return pvRbrush;
  raster::Picture picture({8, 8});
  raster::Pixels pixels = picture.pixels();
  ULONG hatch = HS_DDI_MAX;
  raster::Colour hatchColours[2];
  // Eight rows of four bytes, the pitch given below; the dots are in the first byte of each.
  uint8_t hatchRows[32] = {};
  if (fill_.hatch) {
    hatch = static_cast<ULONG>(fill_.hatch->style);
    hatchColours[0] = fill_.hatch->paper;
    hatchColours[1] = fill_.hatch->colour;
    const auto lines = gdi::linesOf(fill_.hatch->style);
    for (size_t i = 0; i < lines.size(); ++i) hatchRows[4 * i] = lines[i];
    pixels = {reinterpret_cast<std::byte*>(hatchRows), 4, {8, 8}, raster::Format::k1, hatchColours};
  } else if (fill_.picture) {
    pixels = fill_.picture->pixels();
  } else if (fill_.pattern) {
    std::memcpy(pixels.top, fill_.pattern->data(), sizeof *fill_.pattern);
  } else {
    hatch = RB_DITHERCOLOR | redLowest(fill_.colour);
  }
  SURFOBJ pattern = recordOf(pixels);
  ColourObject colours(pixels, target_ ? target_->iBitmapFormat : BMF_24BPP);
  // On failure allocate may already have set pvRbrush. Clearing it keeps a half-made brush from
  // use and lets the next call try again.
  if (!realize_(this, target_, &pattern, nullptr, &colours, hatch)) pvRbrush = nullptr;
  return pvRbrush;
}

/// In the order of raster::Format.
static constexpr ULONG kFormats[] = {BMF_1BPP,  BMF_4BPP,  BMF_8BPP, BMF_16BPP,
                                     BMF_24BPP, BMF_24BPP, BMF_32BPP};

std::optional<raster::Format> formatOf(ULONG format) {
  // BMF_24BPP stands in the list twice; the first, at index 4, is the one found.
  const auto* found = std::ranges::find(kFormats, format);
  if (found == std::end(kFormats)) return {};
  return static_cast<raster::Format>(found - kFormats);
}

raster::Pixels pixelsOf(const SURFOBJ& record, std::span<const raster::Colour> colours) {
  const auto format = formatOf(record.iBitmapFormat);
  if (!format || record.iType != STYPE_BITMAP) return {};
  return {static_cast<std::byte*>(record.pvScan0),
          record.lDelta,
          {record.sizlBitmap.cx, record.sizlBitmap.cy},
          *format,
          colours};
}

SURFOBJ recordOf(const raster::Pixels& pixels) {
  SURFOBJ record{};
  const auto pitch = static_cast<LONG>(pixels.pitch);
  const int height = pixels.size.height;
  record.sizlBitmap = {pixels.size.width, height};
  record.cjBits = static_cast<ULONG>(std::abs(pitch) * height);
  record.pvScan0 = pixels.top;
  // With a negative pitch the top row lies last in memory: at pitch -4 and height 3, pvScan0 is 8
  // bytes after pvBits.
  record.pvBits = pitch < 0 ? pixels.row(height - 1) : pixels.top;
  record.lDelta = pitch;
  record.iBitmapFormat = kFormats[static_cast<int>(pixels.format)];
  record.iType = STYPE_BITMAP;
  record.fjBitmap = pitch < 0 ? 0 : BMF_TOPDOWN;
  return record;
}

// ---- texts ----------------------------------------------------------------------------------------------

static constexpr int kUnitsPerEm = 2048;

// Each is on the heap by itself, so that a definition the driver got stays put while glyphs_
// grows. The definition points either to bits or into path.
struct FontObject::Glyph {
  GLYPHDEF definition{};
  std::vector<std::max_align_t> bits;
  std::optional<PathObject> path;
};

/// Text behind a record, which holds its distance from the beginning.
static LONG append(std::vector<std::max_align_t>& memory, size_t& end, std::u16string_view text) {
  // An offset stays right when resize moves the memory; an address would not. The extra character
  // is the closing zero, which resize has cleared: a name of 5 letters takes 12 bytes.
  const size_t start = end;
  end += (text.size() + 1) * sizeof(WCHAR);
  memory.resize(end / sizeof(std::max_align_t) + 1);
  std::memcpy(reinterpret_cast<std::byte*>(memory.data()) + start, text.data(), text.size() * sizeof(WCHAR));
  return static_cast<LONG>(start);
}

static XFORML transformOf(const raster::Font& letters) {
  // turned gives whole numbers, so it gets a very long step to keep the angle exact. For unturned
  // letters of size 100, eM11 is 100/2048 and eM22 the negative of it, as rows count downwards.
  constexpr int kFar = 1 << 20;
  const float scale = static_cast<float>(letters.metrics().size) / kUnitsPerEm / kFar;
  const raster::Point right = letters.turned({kFar, 0}), up = letters.turned({0, -kFar});
  return {scale * static_cast<float>(right.x),
          scale * static_cast<float>(right.y),
          scale * static_cast<float>(up.x),
          scale * static_cast<float>(up.y),
          0,
          0};
}

FontObject::FontObject(std::shared_ptr<const gdi::Font> font)
    : FONTOBJ{}, font_(std::move(font)), transform_(transformOf(font_->letters())) {
  const auto& metrics = font_->letters().metrics();
  iUniq = font_->id;
  cxMax = static_cast<ULONG>(metrics.greatestWidth);
  flFontType = FO_TYPE_TRUETYPE;
  iTTUniq = font_->id;

  const bool isBold = metrics.weight >= FW_BOLD;
  const auto family = toUtf16(font_->family());
  const std::u16string style = isBold && metrics.italic ? u"Bold Italic"
                               : isBold                 ? u"Bold"
                               : metrics.italic         ? u"Italic"
                                                        : u"Regular";
  const auto full = style == u"Regular" ? family : family + u" " + style;
  IFIMETRICS record{};
  // The names begin behind the room for the record, which is copied in at the end, when its
  // offsets are known and the memory no longer moves.
  size_t end = sizeof record;
  record.dpwszFamilyName = append(metrics_, end, family);
  record.dpwszStyleName = append(metrics_, end, style);
  record.dpwszFaceName = append(metrics_, end, full);
  record.dpwszUniqueName = append(metrics_, end, full);
  record.cjThis = static_cast<ULONG>(end);
  record.jWinCharSet = ANSI_CHARSET;
  const BYTE kind = metrics.fixedWidth ? FF_MODERN : family.starts_with(u"Times") ? FF_ROMAN : FF_SWISS;
  record.jWinPitchAndFamily = static_cast<BYTE>(kind | (metrics.fixedWidth ? FIXED_PITCH : VARIABLE_PITCH));
  record.usWinWeight = static_cast<USHORT>(metrics.weight);
  record.fsSelection = static_cast<USHORT>((isBold ? FM_SEL_BOLD : 0) | (metrics.italic ? FM_SEL_ITALIC : 0));
  // From pixels to 2048 units an em: ascent 45 at size 50 gives 1843. The result is kept within a
  // SHORT, and a size of 0 counts as 1.
  const auto inUnits = [&metrics](int pixels) {
    return static_cast<SHORT>(std::clamp(pixels * kUnitsPerEm / std::max(metrics.size, 1), 0, 0x7FFF));
  };
  record.fwdUnitsPerEm = kUnitsPerEm;
  record.fwdWinAscender = inUnits(metrics.ascent);
  record.fwdWinDescender = inUnits(metrics.descent);
  record.fwdAveCharWidth = inUnits(metrics.meanWidth);
  record.fwdMaxCharInc = inUnits(metrics.greatestWidth);
  std::memcpy(metrics_.data(), &record, sizeof record);
}

// Defined here because the header merely declares Glyph, and unique_ptr needs the whole type to
// delete it.
FontObject::~FontObject() = default;

// Adds to glyphs_ and removes nothing, so what a driver got stays valid until the font object
// ends. Asking again for a letter makes it anew.
ULONG FontObject::glyphs(ULONG mode, ULONG count, const HGLYPH* handles, void** glyphs) {
  const auto& letters = font_->letters();
  for (ULONG i = 0; i < count; ++i) {
    auto& glyph = *glyphs_.emplace_back(std::make_unique<Glyph>());
    const auto character = static_cast<char16_t>(handles[i]);
    if (mode == FO_PATHOBJ) {
      glyph.definition.ppo = &glyph.path.emplace(letters.outline(character));
    } else {
      const auto& [mask, offset, advance] = letters.letter(character);
      // Rows are packed to whole bytes, 2 for a width of 10. The mask's pitch may differ, hence
      // the copying row by row.
      const size_t rowBytes = (static_cast<size_t>(mask.size.width) + 7) / 8;
      const size_t size = offsetof(GLYPHBITS, aj) + rowBytes * mask.size.height;
      glyph.bits.resize(size / sizeof(std::max_align_t) + 1);
      auto* bits =
          new (glyph.bits.data()) GLYPHBITS{{offset.x, offset.y}, {mask.size.width, mask.size.height}, {}};
      auto* rows = reinterpret_cast<BYTE*>(bits) + offsetof(GLYPHBITS, aj);
      for (int y = 0; y < mask.size.height; ++y)
        std::memcpy(rows + y * rowBytes, mask.bits + ptrdiff_t{y} * mask.pitch, rowBytes);
      glyph.definition.pgb = bits;
    }
    glyphs[i] = &glyph.definition;
  }
  return count;
}

TextObject::TextObject(std::u16string_view characters, std::span<const raster::Point> places,
                       const RECTL& background)
    : STROBJ{static_cast<ULONG>(characters.size()), 0, 0, background, nullptr, nullptr},
      characters_(characters) {
  // places must be at least as long as characters.
  for (size_t i = 0; i < characters_.size(); ++i)
    glyphs_.push_back({characters_[i], nullptr, {places[i].x, places[i].y}});
  pgp = glyphs_.data();
  pwszOrg = characters_.data();
}

// Everything comes at once: the first call gives all glyphs and false, for nothing follows; later
// ones give none until start.
bool TextObject::next(ULONG& count, GLYPHPOS*& glyphs) {
  count = std::exchange(isRead_, true) ? 0 : cGlyphs;
  glyphs = glyphs_.data();
  return false;
}

}  // namespace platform::printing

using namespace platform;
using namespace platform::printing;

// The cast needs a record that is the beginning of a BrushObject; the functions below rely on
// their own objects in the same way.
PVOID WINAPI BRUSHOBJ_pvAllocRbrush(BRUSHOBJ* brush, ULONG size) {
  return static_cast<BrushObject*>(brush)->allocate(size);
}
PVOID WINAPI BRUSHOBJ_pvGetRbrush(BRUSHOBJ* brush) {
  return static_cast<BrushObject*>(brush)->realized();
}

// One closed figure per rectangle, in sixteenths: an edge at 3 becomes 48. The caller owns the
// path until EngDeletePath.
PATHOBJ* WINAPI CLIPOBJ_ppoGetPath(CLIPOBJ* clip) {
  raster::Path path;
  for (const auto& [left, top, right, bottom] : static_cast<ClipObject*>(clip)->region().rects()) {
    path.moveTo({16 * left, 16 * top});
    path.lineTo({16 * left, 16 * bottom});
    path.lineTo({16 * right, 16 * bottom});
    path.lineTo({16 * right, 16 * top});
    path.close();
  }
  return std::make_unique<PathObject>(std::move(path)).release();
}
VOID WINAPI EngDeletePath(PATHOBJ* path) {
  const std::unique_ptr<PathObject> ended(static_cast<PathObject*>(path));
}
VOID WINAPI PATHOBJ_vEnumStart(PATHOBJ* path) {
  static_cast<PathObject*>(path)->start();
}
BOOL WINAPI PATHOBJ_bEnum(PATHOBJ* path, PATHDATA* data) {
  return static_cast<PathObject*>(path)->next(*data);
}

ULONG WINAPI XLATEOBJ_iXlate(XLATEOBJ* colours, ULONG colour) {
  return colours ? static_cast<ColourObject*>(colours)->translate(colour) : colour;
}
// Without palette it tells the number of colours, else it copies at most count of them. Tables
// other than the source's are answered with 0.
ULONG WINAPI XLATEOBJ_cGetPalette(XLATEOBJ* colours, ULONG which, ULONG count, ULONG* palette) {
  if (!colours || which != XO_SRCPALETTE) return 0;
  const auto& source = static_cast<ColourObject*>(colours)->sourceColours();
  if (!palette) return static_cast<ULONG>(source.size());
  count = std::min(count, static_cast<ULONG>(source.size()));
  std::copy_n(source.begin(), count, palette);
  return count;
}

VOID WINAPI STROBJ_vEnumStart(STROBJ* text) {
  static_cast<TextObject*>(text)->start();
}
BOOL WINAPI STROBJ_bEnum(STROBJ* text, ULONG* count, GLYPHPOS** glyphs) {
  return static_cast<TextObject*>(text)->next(*count, *glyphs);
}
IFIMETRICS* WINAPI FONTOBJ_pifi(FONTOBJ* font) {
  return static_cast<FontObject*>(font)->metrics();
}
XFORMOBJ* WINAPI FONTOBJ_pxoGetXform(FONTOBJ* font) {
  return static_cast<FontObject*>(font)->transform();
}
ULONG WINAPI FONTOBJ_cGetGlyphs(FONTOBJ* font, ULONG mode, ULONG count, HGLYPH* handles, PVOID* glyphs) {
  return static_cast<FontObject*>(font)->glyphs(mode, count, handles, glyphs);
}
// Null counts as no change. The font's matrix turns the rows over, so even unturned letters give
// GX_SCALE and not GX_IDENTITY.
ULONG WINAPI XFORMOBJ_iGetXform(XFORMOBJ* transform, XFORML* matrix) {
  const XFORML found = (transform ? *static_cast<TransformObject*>(transform) : TransformObject()).matrix;
  if (matrix) *matrix = found;
  if (found.eM12 != 0 || found.eM21 != 0) return GX_GENERAL;
  return found.eM11 == 1 && found.eM22 == 1 ? GX_IDENTITY : GX_SCALE;
}
