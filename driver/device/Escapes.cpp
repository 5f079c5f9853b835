/*
 * Answers the escapes, the numbered requests that reach the driver beside the drawing calls. A
 * table links each code to a function and to the kind of document, journal or rendering, for which
 * it holds; a code that is unknown or meant for the other kind counts as not supported. Some
 * answers work only on settings sent in the input, some change the device's own settings, and the
 * rest go to the document. Requests on settings check their sizes before they write any output.
 */
#include "driver/device/Escapes.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "driver/settings/Escapes.h"

namespace kiv {
namespace {

constexpr ULONG kDone = EscapeCall::kDone, kBadArguments = EscapeCall::kBadArguments;
constexpr size_t kLead = 4;  // before the settings that are handed over
constexpr size_t kSize = sizeof(DriverDevMode);

// ---- questions about other documents' settings ----------------------------------------------------------

/// Settings from anywhere may have sums beyond all paper.
LONG toDots(int64_t sum) {
  // The sums are made in 64 bits, as adding two large LONGs would be undefined. The cast then
  // wraps: 2147483647 + 1 becomes -2147483648.
  return static_cast<LONG>(sum);
}

// The input has to be exactly one set of settings and the output exactly eight LONGs, 32 bytes.
// The fifth and sixth values are edges and not sizes: a left of 100 and a width of 4760 give 4860.
ULONG getPhysicalAttributes(PDEV&, const EscapeCall& call) {
  const auto settings = call.read<DriverDevMode>();
  constexpr size_t kAnswer = 8 * sizeof(LONG);
  if (!settings || call.input.size() != kSize || call.output.size() != kAnswer) return kBadArguments;
  const PageGeometry& page = settings->geometry;
  const LONG attributes[] = {page.paperWidth,
                             page.paperLength,
                             page.left,
                             page.top,
                             toDots(int64_t{page.left} + page.width),
                             toDots(int64_t{page.top} + page.length),
                             settings->general.dmDefaultSource,
                             static_cast<SHORT>(settings->renderResolution)};
  static_assert(sizeof attributes == kAnswer);
  call.answer(attributes);
  return kDone;
}

ULONG areCompatible(PDEV&, const EscapeCall& call) {
  const auto first = call.read<DriverDevMode>(kLead), second = call.read<DriverDevMode>(kLead + kSize);
  // The input is the lead, then two settings back to back. Testing the second is enough, since an
  // input that reaches its end also holds the first.
  if (!second || call.input.size() != kLead + 2 * kSize || call.output.size() != sizeof(DWORD))
    return kBadArguments;
  auto sheet = [](const DriverDevMode& settings) {
    const DEVMODEW& general = settings.general;
    return std::make_tuple(general.dmPaperSize, general.dmPaperLength, general.dmPaperWidth,
                           general.dmDefaultSource, general.dmPrintQuality, general.dmMediaType,
                           settings.quality, settings.preferences.dmCustomPaperLength,
                           settings.preferences.dmCustomPaperWidth);
  };
  // The verdict goes into the output as 1 or 0. The return value only tells that the question was
  // well formed, so it is kDone for settings that differ, too.
  call.answer(DWORD{sheet(*first) == sheet(*second)});
  return kDone;
}

/// What one sheet needs so that all of the documents on it come out well.
void merge(DriverDevMode& all, const DriverDevMode& other) {
  constexpr LONG kNone = 0, kFull = LCDEVMODE::kVividColours, kAsTheyAre = LCDEVMODE::kColoursAsTheyAre;
  if (all.general.dmColor != other.general.dmColor) all.general.dmColor = DMCOLOR_COLOR;
  // kNone gives way to the other's mode, except that kAsTheyAre lasts only if both have it. So
  // kNone with kAsTheyAre becomes kFull in either order, a mode with kNone stays as it is, and two
  // different modes other than kNone become kFull.
  LONG& colours = all.preferences.dmColorMode;
  const LONG others = other.preferences.dmColorMode;
  if (colours == kNone)
    colours = others == kAsTheyAre ? kFull : others;
  else if (colours != others && (others != kNone || colours == kAsTheyAre))
    colours = kFull;
  if (all.preferences.dmHalftoning != other.preferences.dmHalftoning) all.preferences.dmHalftoning = 1;
  // A flag that one document sets holds for the whole sheet.
  all.jobFlags |= other.jobFlags;
}

ULONG mergeSettings(PDEV&, const EscapeCall& call) {
  auto all = call.read<DriverDevMode>(kLead);
  // `all` is tested first: it proves that the input is at least kLead + kSize long, so the
  // subtraction can't wrap below zero. What follows the lead has to be a whole number of settings.
  if (!all || (call.input.size() - kLead) % kSize != 0 || call.output.size() != kLead + kSize)
    return kBadArguments;
  // The first settings are the start of the sum, so merging begins with the second. With three
  // settings, `at` takes kLead + kSize and kLead + 2 * kSize; at kLead + 3 * kSize the read gives
  // nothing and ends the loop.
  for (size_t at = kLead + kSize; const auto other = call.read<DriverDevMode>(at); at += kSize)
    merge(*all, *other);
  // The lead of the output is left as the caller had it.
  std::memcpy(call.output.data() + kLead, &*all, kSize);
  return kDone;
}

/// The page between two documents is never turned.
ULONG makeSeparator(PDEV&, const EscapeCall& call) {
  auto settings = call.read<DriverDevMode>(kLead);
  if (!settings || call.output.size() < call.input.size()) return EscapeCall::kNotSupported;
  if (settings->general.dmOrientation == DMORIENT_LANDSCAPE) {
    settings->general.dmOrientation = DMORIENT_PORTRAIT;
    PageGeometry& page = settings->geometry;
    // A quarter turn: the old left margin becomes the top one, and the old bottom margin the left
    // one. With a paper length of 5000, top 200, length 4500 and left 100, the new left is 300 and
    // the new top 100. This has to come before the swaps, as it needs the old lengths.
    page.top = std::exchange(page.left, toDots(int64_t{page.paperLength} - page.top - page.length));
    std::swap(page.paperWidth, page.paperLength);
    std::swap(page.width, page.length);
  }
  settings->preferences.dmMirror = 0;
  // The whole input is copied first, so that the lead and whatever follows the settings come back
  // unchanged. In the other order this copy would overwrite the new settings.
  std::ranges::copy(call.input, call.output.begin());
  std::memcpy(call.output.data() + kLead, &*settings, kSize);
  return kDone;
}

// ---- copies of what was scanned -------------------------------------------------------------------------

template <class Value>
std::optional<Value> readAll(const EscapeCall& call) {
  // `read` is content with a longer input; here the size has to match exactly, so that a different
  // structure isn't taken for this one.
  return call.input.size() == sizeof(Value) ? call.read<Value>() : std::nullopt;
}

ULONG setScannerJob(PDEV& device, const EscapeCall& call) {
  constexpr DWORD kAnyJob = 24;
  // An input that isn't exactly a DWORD still marks a scanner job, with kAnyJob. A DWORD of 0
  // takes the mark away, as isScannerJob tests for nonzero.
  device.setup.devMode.scannerJob = readAll<DWORD>(call).value_or(kAnyJob);
  return kDone;
}

ULONG isScannerJob(PDEV& device, const EscapeCall&) {
  return device.setup.devMode.scannerJob != 0;
}

ULONG setScannerPages(PDEV& device, const EscapeCall& call) {
  struct Pages {
    LONG count, borders;
  };
  LCDEVMODE& preferences = device.setup.devMode.preferences;
  // The layout is chosen even if the input has the wrong size; the counts then keep their earlier
  // values. The poster escape sets the same field, so the later of the two wins.
  preferences.dmJFOption = LCDEVMODE::kSeveralPages;
  if (const auto pages = readAll<Pages>(call))
    std::tie(preferences.dmNupPages, preferences.dmNupPageBorders) = std::tie(pages->count, pages->borders);
  return kDone;
}

ULONG setScannerPoster(PDEV& device, const EscapeCall& call) {
  struct Poster {
    // The order and sizes are those of the caller's bytes: 3 + 16 + 1 LONGs, 80 bytes in all. Any
    // other size selects the poster but leaves its details alone.
    LONG rows, columns, cropMarks, pages[16], overlap;
  };
  LCDEVMODE& preferences = device.setup.devMode.preferences;
  preferences.dmJFOption = LCDEVMODE::kPoster;
  if (const auto poster = readAll<Poster>(call)) {
    preferences.dmPosterRows = poster->rows;
    preferences.dmPosterColumns = poster->columns;
    preferences.dmPosterCropMarks = poster->cropMarks;
    std::ranges::copy(poster->pages, preferences.dmPosterPagesToSave);
    preferences.dmPosterOverlap = poster->overlap;
  }
  return kDone;
}

/// Their first byte counts.
template <LONG LCDEVMODE::*kField>
ULONG setField(PDEV& device, const EscapeCall& call) {
  // A value of 0x0102 is stored as 2. An input of another size changes nothing, and is still
  // answered with kDone.
  if (const auto value = readAll<DWORD>(call)) device.setup.devMode.preferences.*kField = *value & 0xFF;
  return kDone;
}

// ---- the document ---------------------------------------------------------------------------------------

ULONG askDocument(PDEV& device, const EscapeCall& call) {
  return device.document->DrvEscape(device, call);
}

/// What only matters while a program draws.
ULONG tellJournal(PDEV& device, const EscapeCall& call) {
  // A document that is being rendered has nothing to do here, but says kDone so that the caller
  // doesn't see a failure.
  return device.document->isJournal() ? askDocument(device, call) : kDone;
}

ULONG isJournaling(PDEV& device, const EscapeCall&) {
  return device.document->isJournal();
}

struct Answer {
  ULONG code;
  enum { kBoth, kJournal, kRendering } when;
  ULONG (*give)(PDEV&, const EscapeCall&);
};

// Declared ahead because isSupported searches the table in which it stands itself.
const Answer* findAnswer(const PDEV& device, ULONG code);

ULONG isSupported(PDEV& device, const EscapeCall& call) {
  const auto code = call.read<DWORD>();
  // The answer depends on the kind of document: SCANNER_NUP gives 1 for a journal and 0 for a
  // rendered one. An input too short for a code gives 0.
  return code && findAnswer(device, *code);
}

constexpr Answer kAnswers[] = {
    {QUERYESCSUPPORT, Answer::kRendering, isSupported},
    {SETCOPYCOUNT, Answer::kBoth, askDocument},
    {PASSTHROUGH, Answer::kBoth, askDocument},
    {EDF_SEPARATOR_DEVMODE, Answer::kBoth, makeSeparator},
    {EDF_DEVMODES_MERGE, Answer::kBoth, mergeSettings},
    {EDF_DEVMODE_COMPATIBLE, Answer::kBoth, areCompatible},
    {EDF_GET_PHYS_ATTRIB, Answer::kBoth, getPhysicalAttributes},
    {SCANNER_JOB, Answer::kBoth, setScannerJob},
    {SCANNER_NUP, Answer::kJournal, setScannerPages},
    {SCANNER_POSTER, Answer::kJournal, setScannerPoster},
    {SCANNER_FAST_PATH_COPY, Answer::kBoth, askDocument},
    {SCANNER_MIRROR, Answer::kBoth, setField<&LCDEVMODE::dmMirror>},
    {kSetPageOrder, Answer::kBoth, setField<&LCDEVMODE::dmPageOrder>},
    {kSendCommands, Answer::kRendering, askDocument},
    {IS_SCANNER_JOB, Answer::kBoth, isScannerJob},
    {kNotifyLifePage, Answer::kRendering, askDocument},
    {SENDBITMAPESC, Answer::kJournal, askDocument},
    {WANTBITMAPESC, Answer::kJournal, askDocument},
    {SENDFONTNAMEESC, Answer::kBoth, tellJournal},
    {ISQEMFESC, Answer::kBoth, isJournaling},
    {WRITEQEMFTOFILE, Answer::kBoth, tellJournal},
    {kSetPortFlag, Answer::kRendering, askDocument},
    {kCountPages, Answer::kRendering, askDocument},
    {kIsFedByHand, Answer::kRendering, askDocument},
};

const Answer* findAnswer(const PDEV& device, ULONG code) {
  const Answer* answer = std::ranges::find(kAnswers, code, &Answer::code);
  // This is the kind that the document is not. Entries marked kBoth never equal it, so they are
  // found for either kind.
  const auto other = device.document->isJournal() ? Answer::kRendering : Answer::kJournal;
  return answer == std::end(kAnswers) || answer->when == other ? nullptr : answer;
}

}  // namespace

ULONG answerEscape(PDEV& device, const EscapeCall& call) {
  // A journal answers this question, though it does not say so.
  if (call.code == QUERYESCSUPPORT) return isSupported(device, call);
  const Answer* answer = findAnswer(device, call.code);
  return answer ? answer->give(device, call) : EscapeCall::kNotSupported;
}

}  // namespace kiv
