/*
 * Carries a document from GDI's calls to the printer. DrvStartDoc starts the engine, DrvStartPage
 * opens an engine page, the bands are read into it line by line, and the engine's commands come
 * back through sendCommands to the spooler. Lost output or an engine failure cancels the document,
 * and the later steps look at that state and refuse. With the program's own bin there is no
 * engine: the pages pass through the same calls, but only escapes write to the printer.
 */
#include "driver/render/RenderedDocument.h"

#include <winspool.h>
#include <winuser.h>

#include <utility>

#include "driver/render/DriverLog.h"
#include "driver/render/HelpTopic.h"
#include "driver/settings/Escapes.h"
#include "driver/settings/PaperTable.h"

namespace kiv {
namespace {

constexpr UINT JobProgressStart = 1336, JobProgressBand = 1337;
constexpr int kProgressSteps = 20;
constexpr DWORD kNotSetUp = 1906;  // the system's code for it

// Needs the surface that DrvEnableSurface has put there. That is a BandSurface, so the cast holds.
BandSurface& bandsOf(PDEV& device) {
  return static_cast<BandSurface&>(*device.surface);
}

/// One page of the engine goes on through all of the document's.
bool isContinued(const PageSetup& setup) {
  return setup.isBanner() || setup.isOnePage;
}

}  // namespace

RenderedDocument::RenderedDocument(PDEV& device)
    : spooler_(device.printer), printer_(device.setup.devMode, device.printer) {
  constexpr int kNormal = 2, kNormalOfJournals = 6;
  if (device.setup.printMode == kNormalOfJournals) device.setup.printMode = kNormal;
}

RenderedDocument::~RenderedDocument() {
  // Comes first, so that an engine still open is told that its document is incomplete. After
  // DrvEndDoc there is no engine left to end.
  cancel();
  endEngine();
}

BOOL RenderedDocument::move(PDEV& from, PDEV& to) {
  if (from.setup.paperSize == kLetterBanner && !endEnginePage()) return refuse();
  // DrvEscape sets this on the setup of one device, so it has to be carried over to the next.
  to.setup.isOnePage = from.setup.isOnePage;
  printer_ = PrinterValues(to.setup.devMode, to.printer);
  return TRUE;
}

HSURF RenderedDocument::DrvEnableSurface(PDEV& device) {
  auto surface = std::make_unique<BandSurface>(device);
  const HSURF handle = surface->handle();
  device.surface = std::move(surface);
  if (!device.progressTitle.empty()) device.progress = FindWindowA(nullptr, device.progressTitle.c_str());
  if (device.progress) PostMessageA(device.progress, JobProgressStart, 0, kProgressSteps);
  return handle;
}

// ---- the document ---------------------------------------------------------------------------------------

bool RenderedDocument::isCancelled(SURFOBJ* surface) {
  if (EngCheckAbort(surface)) cancel();
  return isCancelled();
}

BOOL RenderedDocument::refuse(DWORD reason) {
  SetLastError(reason);
  return FALSE;
}

BOOL RenderedDocument::DrvStartDoc(PDEV& device, SURFOBJ*, LPWSTR, DWORD) {
  DriverLogScope log("PAGE:DrvStartDoc() -- ");
  const DriverDevMode& settings = device.setup.devMode;
  failure_ = ERROR_SUCCESS;
  isOutputLost_ = isFailureTold_ = false;
  pageCount_ = 0;
  if (settings.general.dmDefaultSource != kProgramsOwnBin) {
    chooseTrayAndMedia(device.setup, printer_);
    if (describePage(device.setup, printer_).inks == Inks::kNone)
      return refuse(printer_.isSetUp ? ERROR_NOT_READY : kNotSetUp);
    engine_ = PrintEngine::start(findColourLibrary(settings, spooler_), printer_.baseId,
                                 [this](std::string_view commands) { sendCommands(commands); });
    // Opening the library once more tells two causes apart: the library is missing, or it is there
    // and the engine would not start.
    if (!engine_) return refuse(EngineLibrary::open() ? ERROR_GEN_FAILURE : ERROR_MOD_NOT_FOUND);
    // The engine may have sent commands while it started, and a failed write cancels the document.
    if (isCancelled()) {
      endEngine();
      return refuse();
    }
    if (settings.countsUsage) usage_ = std::make_unique<UsageCounters>(settings, device.portName);
  }
  isStarted_ = true;
  return TRUE;
}

BOOL RenderedDocument::DrvEndDoc(PDEV&, SURFOBJ*, FLONG flags) {
  DriverLogScope log("PAGE:DrvEndDoc() -- ");
  if (!std::exchange(isStarted_, false)) return TRUE;
  if (flags & ED_ABORTDOC) cancel();
  // Has to come before endEngine, which drops the counters.
  if (usage_) usage_->addJob();
  endEngine();
  return !isCancelled() || refuse();
}

void RenderedDocument::endEngine() {
  if (!engine_) return;
  driverLog(kLogDriverFlow, "HPEGATE:FinishDoc -- entry");
  if (isCancelled()) driverLog(kLogDriverFailures, "HPEGATE:FinishDoc-cancelling Job");
  endEnginePage();
  if (!engine_->end(isCancelled())) cancel(ERROR_INVALID_PARAMETER);
  engine_.reset();
  usage_.reset();
}

void RenderedDocument::sendCommands(std::string_view commands) {
  DriverLogScope log("SendCommand- ");
  constexpr size_t kMost = 0x8000;
  // After a gap the rest would only be nonsense to the printer.
  while (!commands.empty() && !isOutputLost_) {
    // Goes out in pieces of at most 32768 bytes: 70000 are sent as 32768, 32768 and 4464. After a
    // short write the rest follows from where it stopped; only a write of nothing counts as lost.
    DWORD written = 0;
    WritePrinter(spooler_, const_cast<char*>(commands.data()),
                 static_cast<DWORD>(std::min(commands.size(), kMost)), &written);
    isOutputLost_ = written == 0;
    commands.remove_prefix(std::min<size_t>(written, commands.size()));
  }
  if (isOutputLost_) cancel();
}

// ---- its pages ------------------------------------------------------------------------------------------

BOOL RenderedDocument::DrvStartPage(PDEV& device, SURFOBJ* surface) {
  DriverLogScope log("PAGE:DrvStartPage() -- ");
  if (isCancelled(surface)) return refuse();
  bandsOf(device).beginPage();
  line_ = 0;
  if (device.setup.isOnePage) engineLine_ = 0;
  // 6260 lines give a step of 313: marks fall at 313, 626 and so on to 5947, and the last line
  // brings the twentieth.
  const int step = bandsOf(device).page().lineCount() / kProgressSteps;
  progress_ = {step, step, 1};
  // The first page has to open an engine page, and so has one that follows a closed page, as after
  // move has ended a banner.
  const bool goesOn = isContinued(device.setup) && pageCount_ > 0 && engine_ && engine_->isPageOpen();
  if (engine_ && !goesOn && !beginEnginePage(device.setup)) return refuse();
  ++pageCount_;
  driverLog(kLogDriverCalls, "PAGE:DrvStartPage() after incrementing pDevice page");
  return TRUE;
}

bool RenderedDocument::beginEnginePage(PageSetup& setup) {
  if (!endEnginePage()) return false;
  engineLine_ = 0;
  driverLog(kLogDriverFlow, "HPEGATE:NewPage -- calling initDvDataRec()");
  chooseTrayAndMedia(setup, printer_);
  const EnginePage page = describePage(setup, printer_);
  if (usage_) usage_->beginPage(setup);
  if (page.inks == Inks::kNone || !engine_->beginPage(page, printer_.serialNumber))
    cancel(ERROR_INVALID_PARAMETER);
  return !isCancelled();
}

bool RenderedDocument::endEnginePage() {
  if (!engine_ || !engine_->isPageOpen()) return true;
  // Zeroed because endPage leaves them as they are when the engine does not count; the usage
  // counters then get zeros.
  DropCounts drops{};
  if (!engine_->endPage(isCancelled(), drops)) cancel(ERROR_INVALID_PARAMETER);
  if (usage_) usage_->endPage(drops);
  return !isCancelled();
}

BOOL RenderedDocument::DrvStartBanding(PDEV& device, SURFOBJ*, POINTL* origin) {
  DriverLogScope log("PAGE:DrvStartBanding() -- ");
  *origin = bandsOf(device).origin();
  return TRUE;
}

BOOL RenderedDocument::DrvNextBand(PDEV& device, SURFOBJ* surface, POINTL* origin) {
  DriverLogScope log("PAGE:DrvNextBand() -- ");
  if (!sendBand(device, surface)) return refuse();
  // Once the bands are used up, an origin of -1, -1 tells GDI that the page is done.
  if (bandsOf(device).advance()) {
    *origin = bandsOf(device).origin();
    return TRUE;
  }
  *origin = {-1, -1};
  return finishPage(device.setup);
}

BOOL RenderedDocument::DrvSendPage(PDEV& device, SURFOBJ* surface) {
  DriverLogScope log("PAGE:DrvSendPage() -- ");
  return sendBand(device, surface) ? finishPage(device.setup) : refuse();
}

BOOL RenderedDocument::finishPage(const PageSetup& setup) {
  // A continued page stays open for the next one; beginEnginePage or endEngine closes it later.
  return isContinued(setup) || endEnginePage() || refuse();
}

bool RenderedDocument::sendBand(PDEV& device, SURFOBJ* surface) {
  DriverLogScope log("PAGE:ProcessBand() -- ");
  if (isCancelled(surface)) return false;
  BandSurface& bands = bandsOf(device);
  const int count = bands.page().lineCount();
  driverLog(kLogDriverFlow, "PAGE:ProcessBand() -- call ", bands.page().isLandscape ? "landump()" : "dump()");
  // Three counters run together: i in the band, line_ in the page and engineLine_ in the engine
  // page. The last band may reach beyond the page, so line_ can end the loop too.
  for (int i = 0; i < bands.lineCount() && line_ < count; ++i, ++line_, ++engineLine_) {
    showProgress(device.progress, count);
    const std::span<const unsigned char> line = bands.readLine(i);
    // An empty line is not sent but uses up its number, so the lines after it keep their places.
    if (!line.empty() && engine_) sendLine(device, line);
    if (isCancelled(surface)) return false;
  }
  // Counted with the first band, so a page in many bands counts once.
  if (bands.isFirst()) ++newPageCount_;
  return true;
}

void RenderedDocument::sendLine(const PDEV& device, std::span<const unsigned char> line) {
  const int status = engine_->sendLine(engineLine_, line);
  if (status == 0) return;
  driverLog(kLogDriverFailures, "HPEGATE:SendLine -- failed RC ", status);
  cancel();
  const int topic = device.setup.devMode.helpTopic;
  // For this one status a person gets the help topic, provided that the settings name one; 0 means
  // none.
  if (status == PrintEngine::kCannotPrintSo && topic) showHelpTopic(device.progress, topic);
}

void RenderedDocument::showProgress(HWND window, int lineCount) {
  // With fewer than twenty lines the step is 0 and next stays 0, so just the first and the last
  // line are told.
  if (line_ != progress_.next && line_ != lineCount - 1) return;
  progress_.next += progress_.step;
  if (window) PostMessageA(window, JobProgressBand, 0, progress_.count);
  ++progress_.count;
}

// ---- what it is asked -----------------------------------------------------------------------------------

ULONG RenderedDocument::DrvEscape(PDEV& device, const EscapeCall& escape) {
  PageSetup& setup = device.setup;
  const bool countsPages = setup.devMode.countsLifePages;
  switch (escape.code) {
    case SETCOPYCOUNT: {
      constexpr SHORT kMost = 99;
      const auto copies = escape.read<SHORT>();
      if (!copies) return EscapeCall::kBadArguments;
      // A request for 150 copies becomes 99, and the answer tells the caller so.
      setup.copies = std::min(*copies, kMost);
      escape.answer(setup.copies);
      return EscapeCall::kDone;
    }
    case PASSTHROUGH:
      return passThrough(device, escape);
    case SCANNER_FAST_PATH_COPY:
      // A call without input counts as switching it on.
      setup.isOnePage = escape.read<DWORD>().value_or(1) != 0;
      return EscapeCall::kDone;
    case kSendCommands:
      return sendCommands(escape);
    case kSetPortFlag:
      if (escape.input.size() == 1) isOtherPort_ = escape.input[0] & 1;
      return EscapeCall::kDone;
    case kCountPages:
      if (countsPages) return countPages(escape);
      break;
    case kNotifyLifePage:
      if (countsPages) return EscapeCall::kDone;
      break;
  }
  // What this printer does not count is answered like the last question, kIsFedByHand.
  constexpr int kByHand = 4;
  return setup.source == kByHand && !setup.isBanner();
}

/// On a page in bands a program draws all of it for each band: its commands are sent once.
ULONG RenderedDocument::passThrough(const PDEV& device, const EscapeCall& escape) {
  const auto count = escape.read<SHORT>();
  if (!count || *count <= 0) return count.value_or(0);
  // substr stops at the end of the input: a count of 10 with 6 bytes behind it sends 6 and returns
  // 6.
  const std::string_view commands = escape.input.substr(sizeof *count, static_cast<size_t>(*count));
  const auto* bands = static_cast<const BandSurface*>(device.surface.get());
  if (!bands || bands->isFirst()) sendCommands(commands);
  return static_cast<ULONG>(commands.size());
}

/// A cancel is told once. It takes nothing back: what the printer has got is no whole document.
ULONG RenderedDocument::sendCommands(const EscapeCall& escape) {
  constexpr auto kIsCancelled = static_cast<ULONG>(-2);
  // Only the first call after a cancel ends here. A later one goes on as usual, though nothing
  // more is written once output has been lost.
  if (isCancelled() && !std::exchange(isFailureTold_, true)) {
    endEngine();
    return kIsCancelled;
  }
  const auto size = static_cast<DWORD>(escape.input.size());
  if (size == 0 || escape.output.size() != sizeof size) return EscapeCall::kBadArguments;
  sendCommands(escape.input);
  escape.answer(size);
  return EscapeCall::kDone;
}

ULONG RenderedDocument::countPages(const EscapeCall& escape) {
  // Checked before the count is taken, so a buffer that is too small does not lose pages not yet
  // told.
  if (escape.output.size() < sizeof newPageCount_) {
    SetLastError(ERROR_INVALID_PARAMETER);
    return 0;
  }
  if (!isStarted_ || isOtherPort_) return 0;
  escape.answer(newPageCount_);
  // Starts the count again from 0, so each page is told once.
  return std::exchange(newPageCount_, 0);
}

}  // namespace kiv
