/*
 * Draws the sides of a document on a printer's context, and works out which settings each side
 * needs. arrange() makes the sides; for each one the caller sets what settingsOf() returns on the
 * context, then calls play() for every band, since sizes are read from the context while playing.
 * A side is a page as it is, an enlarged part of a poster, or a grid of reduced pages, and all
 * three end in playPage() with a Placement of their own. The page read last is kept for the next
 * band.
 */
#include "outside/qemf/SidePlayer.h"

#include <cstring>

#include "driver/settings/Escapes.h"
#include "framework/base/Exception.h"
#include "outside/qemf/PagePlayer.h"

namespace kiv {
namespace {

using journal::Reader;

/// Settings as the driver takes them, behind 4 bytes that mean nothing.
std::string pack(std::initializer_list<const DriverDevMode*> records) {
  // The driver's answers have the same 4 bytes in front, so the settings in them begin at
  // sizeof(DWORD) too.
  std::string bytes(sizeof(DWORD), '\0');
  for (const DriverDevMode* record : records)
    bytes.append(reinterpret_cast<const char*>(record), sizeof *record);
  return bytes;
}

void ask(HDC context, kiv::Escape code, const std::string& input, std::string& output) {
  // The output must have its full size before the call, as that size is what the driver is told.
  if (ExtEscape(context, code, static_cast<int>(input.size()), input.data(), static_cast<int>(output.size()),
                output.data()) <= 0)
    throwLastError("SidePlayer ExtEscape");
}

}  // namespace

DriverDevMode getSettings(const Reader& journal, size_t page) {
  const DriverDevMode settings = journal.settings(journal.pages()[page]);
  const PageGeometry& paper = settings.geometry;
  constexpr LONG kMost = 0x7FFF;
  // playPlace() divides by these sizes, so none may be zero. The upper bound keeps its products
  // within 32 bits for places of up to 65538 dots.
  if (!IsDriverDevMode(settings.general) || paper.paperWidth < 1 || paper.paperWidth > kMost ||
      paper.paperLength < 1 || paper.paperLength > kMost)
    throw Reader::Damaged("the journal has settings that are not this driver's");
  return settings;
}

std::vector<Side> SidePlayer::arrange() const {
  return arrangeSides(journal_, layout_, [this](size_t first, size_t page) {
    const DriverDevMode one = getSettings(journal_, first), other = getSettings(journal_, page);
    std::string answer(sizeof(DWORD), '\0');
    ask(context_, EDF_DEVMODE_COMPATIBLE, pack({&one, &other}), answer);
    // The first byte of the answer is the driver's yes or no. The orientation has to agree as
    // well.
    return answer[0] != 0 && one.general.dmOrientation == other.general.dmOrientation;
  });
}

DriverDevMode SidePlayer::settingsOf(const Side& side) const {
  std::optional<DriverDevMode> all;
  // Merges page by page: the settings so far and those of the next page give the new ones. Empty
  // places are passed over, but a side needs at least one page, or there is nothing to return.
  for (const std::optional<size_t>& page : side.pages) {
    if (!page) continue;
    const DriverDevMode settings = getSettings(journal_, *page);
    if (all) {
      std::string merged = pack({&*all});
      ask(context_, EDF_DEVMODES_MERGE, pack({&*all, &settings}), merged);
      std::memcpy(&*all, &merged[sizeof(DWORD)], sizeof *all);
    } else {
      all = settings;
    }
  }
  // Two portrait pages side by side, for example, lie on landscape paper, and landscape pages on
  // portrait paper.
  if (!side.isWhole && layout_.isTurned())
    all->general.dmOrientation = hasLandscapePages(side) ? DMORIENT_PORTRAIT : DMORIENT_LANDSCAPE;
  return *all;
}

bool SidePlayer::hasLandscapePages(const Side& side) const {
  // A booklet is not asked for its first page, so that place may be empty. With other layouts
  // value() raises an exception if it is.
  if (layout_.kind == Layout::kBooklet) return layout_.isLandscape;
  return getSettings(journal_, side.pages[0].value()).general.dmOrientation == DMORIENT_LANDSCAPE;
}

void SidePlayer::play(const Side& side, const RECT& band) {
  if (side.isWhole) return playPage(*side.pages[0], band, {});
  if (layout_.kind == Layout::kPoster) return playPart(side, band);
  const Layout::Grid grid = layout_.gridOf(hasLandscapePages(side));
  for (size_t place = 0; place < side.pages.size(); ++place)
    if (side.pages[place]) playPlace(*side.pages[place], static_cast<int>(place), grid, band);
}

void SidePlayer::playPage(size_t page, const RECT& band, const Placement& placement) {
  if (!page_ || page_->number != page) {
    // The old page goes first, because emplace() alone would read the new one while the old is
    // still in memory. Its pictures go with it, as they belong to its records.
    page_.reset();
    page_.emplace(Page{page, journal_.drawing(journal_.pages()[page]), {}});
  }
  PagePlayer(context_, band, page_->picture, placement).play(page_->drawing.records);
}

/// As if the page were as large as all parts together.
void SidePlayer::playPart(const Side& side, const RECT& band) {
  // Parts are counted row by row: with 3 columns, part 5 lies in row 1, column 2.
  const int row = side.part / layout_.columns, column = side.part % layout_.columns;
  Placement placement;
  // Enlarges by the number of columns and moves the wanted part to the edge. With 3 columns of
  // 4800 dots, column 2 is moved by -9600, so that the page's dot 3200 lands on 0.
  placement.x = {0, layout_.columns, 1, -column * GetDeviceCaps(context_, HORZRES)};
  placement.y = {0, layout_.rows, 1, -row * GetDeviceCaps(context_, VERTRES)};
  playPage(*side.pages[0], band, placement);
  if (layout_.hasCropMarks) drawCropMarks();
}

/// With its margins, as large as it fits and in the middle.
void SidePlayer::playPlace(size_t page, int place, Layout::Grid grid, const RECT& band) {
  const LONG width = GetDeviceCaps(context_, HORZRES) / grid.columns,
             height = GetDeviceCaps(context_, VERTRES) / grid.rows;
  const PageGeometry paper = getSettings(journal_, page).geometry;
  // Compares the proportions without dividing. A paper of 5100 by 6600 in a place of 2400 by 3200
  // is the wider one (16320000 against 15840000), so it gets the full width and 6600 * 2400 / 5100
  // = 3105 rows, with 47 left free above.
  const bool isWide = int64_t{paper.paperWidth} * height > int64_t{paper.paperLength} * width;
  const LONG pageWidth = isWide ? width : paper.paperWidth * height / paper.paperLength,
             pageHeight = isWide ? paper.paperLength * width / paper.paperWidth : height;
  const LONG left = place % grid.columns * width + (width - pageWidth) / 2,
             top = place / grid.columns * height + (height - pageHeight) / 2;
  // Photos take long to read, and only one page is in memory.
  if (!Placement::Part{left, top, pageWidth, pageHeight}.touches(band)) return;
  Placement placement;
  // The page's dots count from its printable area, and the paper's margin before them is added, so
  // that the edge of the paper lands on the edge of its place.
  placement.x = {paper.left, pageWidth, paper.paperWidth, left};
  placement.y = {paper.top, pageHeight, paper.paperLength, top};
  // Only the printable area shows, so no page can draw into its neighbour's place.
  placement.limits = {placement.x(0), placement.y(0), placement.x(paper.width), placement.y(paper.length)};
  playPage(page, band, placement);
  if (layout_.hasFrames) drawFrame({left, top, left + pageWidth, top + pageHeight});
}

void SidePlayer::fill(LONG x, LONG y, LONG width, LONG height) {
  PatBlt(context_, x, y, width, height, BLACKNESS);
}

void SidePlayer::drawFrame(const RECT& page) {
  const auto [left, top, right, bottom] = page;
  // A 150th of an inch, which is 4 dots at 600 an inch. The right and lower lines are moved in by
  // as much, to stay inside the page.
  const LONG line = GetDeviceCaps(context_, LOGPIXELSX) / 150;
  fill(left, top, right - left, line);
  fill(left, bottom - line, right - left, line);
  fill(left, top, line, bottom - top);
  fill(right - line, top, line, bottom - top);
}

/// Along the edges, in each corner.
void SidePlayer::drawCropMarks() {
  const LONG resolution = GetDeviceCaps(context_, LOGPIXELSX), line = resolution / 150,
             length = resolution / 4;
  const LONG right = GetDeviceCaps(context_, HORZRES), bottom = GetDeviceCaps(context_, VERTRES);
  // Four lying lines, then four standing ones, a quarter of an inch long: two meet in each corner.
  for (LONG x : {LONG{0}, right - length})
    for (LONG y : {LONG{0}, bottom - line}) fill(x, y, length, line);
  for (LONG x : {LONG{0}, right - line})
    for (LONG y : {LONG{0}, bottom - length}) fill(x, y, line, length);
}

}  // namespace kiv
