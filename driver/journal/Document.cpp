#include "driver/journal/Document.h"

#include <algorithm>
#include <utility>

#include "driver/settings/PaperTable.h"
#include "driver/settings/rescale.h"

namespace kiv::journal {
namespace {

constexpr size_t kMostPages = 0xFFFF;
constexpr DWORD kEnd = 0;  // of a list of records within one
constexpr LONG kHalftoningByContent = 5;

struct Grid {
  DWORD across, down;
};

Grid gridOf(LONG pages, bool isLandscape) {
  constexpr struct {
    LONG pages;
    Grid grid;
  } kGrids[] = {{2, {1, 2}}, {3, {1, 3}}, {4, {2, 2}},  {6, {3, 2}},
                {8, {2, 4}}, {9, {3, 3}}, {12, {4, 3}}, {16, {4, 4}}};
  const auto* known = std::ranges::find(kGrids, pages, &std::remove_reference_t<decltype(kGrids[0])>::pages);
  const Grid grid = known == std::end(kGrids) ? Grid{1, static_cast<DWORD>(pages)} : known->grid;
  return isLandscape ? Grid{grid.down, grid.across} : grid;
}

void addLayout(Record& record, LCDEVMODE& preferences, bool isLandscape) {
  if (preferences.dmJFOption == LCDEVMODE::kSeveralPages) {
    const Grid grid = gridOf(preferences.dmNupPages, isLandscape);
    record.add(kPagesOnSide, preferences.dmNupPages, grid.across, grid.down, DWORD{0}, DWORD{1});
  } else if (preferences.dmJFOption == LCDEVMODE::kPoster) {
    const auto tiles = static_cast<LONG>(int64_t{preferences.dmPosterRows} * preferences.dmPosterColumns);
    DWORD skipped = 0;
    for (LONG i = 0; i < 16; ++i) {
      LONG& isPrinted = preferences.dmPosterPagesToSave[i];
      if (i < tiles && !isPrinted) skipped |= 1u << i;
      if (i >= tiles) isPrinted = 0;
    }
    preferences.dmPosterOverlap = 0;
    record.add(kPosterParts, preferences.dmPosterRows, preferences.dmPosterColumns, 0.0f,
               preferences.dmPosterCropMarks);
    record.add(kSkippedParts, tiles, skipped);
  } else if (preferences.dmJFOption == LCDEVMODE::kBooklet) {
    record.add(kBookletSheets, preferences.dmBookletSheetsPerBundle,
               static_cast<WORD>(preferences.dmBookletFoldMarks), WORD{6});
  }
}

}  // namespace

Document::Document(Output::Write write, bool hasOptions)
    : output_(std::move(write)), hasOptions_(hasOptions) {
  output_.add("QEMF");
}

DWORD Document::beginPage(PageSetup& setup) {
  if (isPageOpen_) return ERROR_SUCCESS;
  if (pages_.size() == kMostPages) return ERROR_NO_SPOOL_SPACE;
  if (pages_.empty()) writeHead(setup);
  startPage(setup);
  return output_.error();
}

void Document::writeHead(PageSetup& setup) {
  DriverDevMode& devMode = setup.devMode;
  DEVMODEW& general = devMode.general;
  LCDEVMODE& preferences = devMode.preferences;
  hasHalftoning_ = preferences.dmHalftoning == kHalftoningByContent;
  hasColours_ = hasHalftoning_ || preferences.dmColorMode == LCDEVMODE::kColoursAsTheyAre;
  if (setup.isBanner()) {
    general.dmDuplex = DMDUP_SIMPLEX;
    general.dmCollate = 1;
    preferences.dmPageOrder = LCDEVMODE::kFirstPageFirst;
  }

  Record lists(0);
  lists.add(kHasFrames, preferences.dmNupPageBorders);
  addLayout(lists, preferences, setup.isLandscape());
  lists.add(kIsLastFirst, DWORD{preferences.dmPageOrder == LCDEVMODE::kLastPageFirst});
  if (devMode.turnsPages && general.dmPaperSize == kHagaki) lists.add(kTurnsPages, DWORD{1});
  lists.add(kIsCollated, LONG{general.dmCollate});
  lists.add(kCopies, LONG{general.dmCopies});
  lists.add(kIsTwoSided, LONG{general.dmDuplex});
  lists.add(kHasInstruction, DWORD{preferences.dmPrintInstructionSheet == LCDEVMODE::kWithInstructions});
  // Which settings each page has for itself: their size and place.
  struct Field {
    WORD size, offset;
  };
  constexpr Field kJobFlags{4, offsetof(DriverDevMode, jobFlags)},
      kColourMode{4, offsetof(DriverDevMode, preferences) + offsetof(LCDEVMODE, dmColorMode)},
      kHalftoning{4, offsetof(DriverDevMode, preferences) + offsetof(LCDEVMODE, dmHalftoning)};
  if (hasHalftoning_)
    lists.add(kPageValues, DWORD{3}, kJobFlags, kColourMode, kHalftoning);
  else if (hasColours_)
    lists.add(kPageValues, DWORD{2}, kJobFlags, kColourMode);
  else
    lists.add(kPageValues, DWORD{1}, kJobFlags);
  lists.add(kEnd, DWORD{0});
  const std::string_view inner = std::string_view(lists.bytes()).substr(2 * sizeof(DWORD));

  Record header(kHeader);
  header << DWORD{2} << DWORD{2} << DWORD{0} << DWORD{0}
         << std::string_view(devMode.modelName, sizeof devMode.modelName) << static_cast<DWORD>(inner.size())
         << DWORD{64} << inner;
  output_.add(header);

  Record options(kOptions);
  const DWORD size = hasOptions_ ? 4 * 12 : 2 * 12;
  options << size << DWORD{16};
  options.add(47, DWORD{1});
  if (hasOptions_) options.add(24, DWORD{11}).add(25, DWORD{10});
  options.add(kEnd, DWORD{0});
  output_.add(options);
}

void Document::writeSettings(PageSetup& setup) {
  setup.devMode.printPath = DriverDevMode::kRendering;  // whoever plays the page draws it
  Record settings(kSettings);
  settings << setup.devMode;
  output_.add(settings);
}

void Document::startPage(PageSetup& setup) {
  pages_.push_back({output_.offset(), 0, 0, 0});
  if (std::exchange(hasNewSettings_, false)) writeSettings(setup);
  isPageOpen_ = true;
  const PageGeometry& page = setup.devMode.geometry;
  Record head(kPageHead);
  head << static_cast<DWORD>(pages_.size()) << DWORD{120} << DWORD{20};
  head.add(1, LONG{setup.devMode.general.dmOrientation});
  head.add(2, LONG{setup.devMode.general.dmPaperSize});
  head.add(3, page.left, page.top, page.left + page.width, page.top + page.length);
  head.add(4, LONG{0}, LONG{0}, page.paperWidth, page.paperLength);
  head.add(5, setup.copies);
  head.add(6, setup.source);
  head.add(7, setup.resolution);
  head.add(kEnd, DWORD{0});
  output_.add(head);
  drawing_.begin();
}

DWORD Document::endPage(const PageSetup& setup) {
  if (isPageOpen_) DrvAutoPageDataQEMF(setup);
  return output_.error();
}

void Document::DrvAutoPageDataQEMF(const PageSetup& setup) {
  const LCDEVMODE& preferences = setup.devMode.preferences;
  const DWORD content = drawing_.content();
  Page& page = pages_.back();
  page.content = content & 0xFFFF;
  if (content & kGreyOrColour) {
    const bool isByDevice = hasHalftoning_ && preferences.dmColorMode != LCDEVMODE::kColoursAsTheyAre;
    page.colours = isByDevice                          ? static_cast<DWORD>(setup.colourMode)
                   : content & (kColourTable | kPhoto) ? 2
                                                       : 1;
  }
  const bool isDraft = setup.printMode == 1 || setup.printMode == 2;
  page.halftoning = !(content & kGreyOrColour) && isDraft ? 2 : 1;

  if (setup.devMode.reserved2[0] && content & (kTexts | kGraphics)) {
    Record media(kMedia);
    media << DWORD(setup.printMode == 1                          ? 10
                   : setup.mediaType == LCDEVMODE::kPlainPaper   ? 20
                   : setup.mediaType == LCDEVMODE::kTransparency ? 60
                                                                 : 30);
    output_.add(media);
  }
  Record end(kPageEnd);
  end << DWORD{24} << DWORD{16};
  end.add(8, DWORD(hasColours_ && page.colours ? 2 : 1));
  end.add(kEnd, DWORD{0});
  end << end.size() + static_cast<DWORD>(sizeof(DWORD));
  output_.add(end);
  isPageOpen_ = false;
}

void Document::change(PageSetup& from, PageSetup& to) {
  DriverDevMode &before = from.devMode, &now = to.devMode;
  if (!pages_.empty()) {
    now.general.dmDuplex = before.general.dmDuplex;
    now.general.dmCollate = before.general.dmCollate;
    now.preferences.dmPageOrder = before.preferences.dmPageOrder;
    now.preferences.dmPrintInstructionSheet = before.preferences.dmPrintInstructionSheet;
  }
  before.availableMemory = now.availableMemory;  // is no change
  now.printPath = before.printPath;
  const bool isSameBanner = from.isBanner() && from.paperSize == to.paperSize;
  if (!isSameBanner && std::memcmp(&before, &now, sizeof now) != 0) noteChange();
}

bool Document::isTurned(const PageSetup& setup) const {
  return setup.devMode.general.dmDuplex != DMDUP_SIMPLEX && pages_.size() > 1;
}

bool Document::wantsInstruction(const PageSetup& setup) const {
  return isTurned(setup) && setup.devMode.preferences.dmPrintInstructionSheet == LCDEVMODE::kWithInstructions;
}

DWORD Document::end(PageSetup setup, std::string instruction) {
  if (isPageOpen_) DrvAutoPageDataQEMF(setup);
  if (isTurned(setup)) {
    if (wantsInstruction(setup)) addInstruction(setup, std::move(instruction));
    startPage(setup);
    DrvAutoPageDataQEMF(setup);
  }
  if (setup.isBanner() && pages_.size() > 1) makeBannerAlike();
  writeTable();
  output_.flush();
  return output_.error();
}

void Document::addInstruction(PageSetup& setup, std::string bitmap) {
  if (setup.isLandscape()) {
    PageGeometry& page = setup.devMode.geometry;
    std::swap(page.width, page.length);
    std::swap(page.left, page.top);
    setup.devMode.general.dmOrientation = DMORIENT_PORTRAIT;
    noteChange();
  }
  const int copies = std::exchange(setup.copies, 1);
  startPage(setup);
  setup.copies = copies;
  drawInstruction(setup, std::move(bitmap));
  drawing_.add(kGraphics);
  DrvAutoPageDataQEMF(setup);
}

/// Four inches wide, if there is room, in the middle.
void Document::drawInstruction(const PageSetup& setup, std::string bitmap) {
  BITMAPINFOHEADER header;
  if (bitmap.size() < sizeof header) return;
  std::memcpy(&header, bitmap.data(), sizeof header);
  const bool hasTable = header.biBitCount <= 8;
  if (header.biWidth <= 0 || header.biHeight == 0 || header.biHeight < -0x7FFF || header.biHeight > 0x7FFF ||
      header.biWidth > 0x7FFF)
    return;
  if (hasTable && !header.biClrUsed) header.biClrUsed = 1u << header.biBitCount;
  const size_t headerSize = sizeof header + (hasTable ? size_t{4} * header.biClrUsed : 0);
  const size_t bitsSize = static_cast<size_t>((header.biWidth * header.biBitCount + 31) / 32 * 4) *
                          static_cast<size_t>(std::abs(header.biHeight));
  if (bitmap.size() < headerSize + bitsSize) return;
  std::memcpy(bitmap.data(), &header, sizeof header);

  const PageGeometry& page = setup.devMode.geometry;
  const LONG imageWidth = header.biWidth, imageHeight = std::abs(header.biHeight);
  LONG width = 4 * setup.resolution, height = rescale(imageHeight, width, imageWidth);
  if (width > page.width || height > page.length) {
    if (width - page.width > height - page.length) {
      width = page.width;
      height = rescale(imageHeight, width, imageWidth);
    } else {
      height = page.length;
      width = rescale(imageWidth, height, imageHeight);
    }
  }
  const auto head = static_cast<DWORD>(headerSize), bits = static_cast<DWORD>(bitsSize);
  Record record(kStretchedBitmap);
  record << RECT{} << std::max((page.width - width) / 2, page.left)
         << std::max((page.length - height) / 2, page.top) << POINT{} << imageWidth << imageHeight
         << DWORD{84} << head << 84 + head << bits << DWORD{0} << DWORD{0} << DWORD{0xCC} << width << height
         << std::string_view(bitmap).substr(0, headerSize + bitsSize);
  output_.add(record);
}

/// A banner is one sheet: what one page needs, all have.
void Document::makeBannerAlike() {
  Page all = pages_.front();
  for (const Page& page : pages_) {
    all.content |= page.content;
    if (all.halftoning == 4 || (all.halftoning == 2 && page.halftoning == 1))
      all.halftoning = page.halftoning;
    if (all.colours == 0 || (all.colours == 1 && page.colours == 2)) all.colours = page.colours;
  }
  for (Page& page : pages_) page = {page.offset, all.content, all.colours, all.halftoning};
}

void Document::writeTable() {
  const WORD entrySize = static_cast<WORD>(8 + 4 * hasColours_ + 4 * hasHalftoning_);
  Record table(kTable);
  table << static_cast<WORD>(pages_.size()) << entrySize;
  for (const Page& page : pages_) {
    table << page.offset << page.content;
    if (hasColours_) table << page.colours;
    if (hasHalftoning_) table << page.halftoning;
  }
  table << table.size() + static_cast<DWORD>(sizeof(DWORD));
  output_.add(table);
}

}  // namespace kiv::journal
