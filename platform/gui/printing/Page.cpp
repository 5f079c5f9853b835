/*
 * Prints through a driver: asks the spooler for it, enables its device and takes a document from
 * startDocument through its pages to endDocument. state_ leads through a page: kPage after
 * startPage, kBand while bands are fetched, kBehindLastBand, and kNoPage again after endPage.
 * Drawing goes where target points: to the driver's surface or, if that holds one band at a time,
 * first into kept_, which band plays onto it. The first failure noted stays in failure_ until
 * endDocument, which then drops the job instead of finishing it.
 */
#include "platform/gui/printing/Page.h"

#include <span>
#include <utility>

#include "platform/base/LastError.h"
#include "platform/gui/gdi/DeviceContext.h"
#include "platform/gui/printing/Events.h"
#include "platform/include/winspool.h"
#include "platform/text/CodePage.h"

namespace platform::printing {

// ---- the printer ----------------------------------------------------------------------------------------

namespace {

/// A record of the spooler, its texts behind it. Empty when there is none.
template <class Record, class Read>
class Told {
public:
  // Asks twice, for the size and then for the record. The element added to the size makes bytes_
  // non-empty even for 0 bytes, so that empty can stand for failure.
  explicit Told(Read read) {
    DWORD needed = 0;
    read(nullptr, 0, &needed);
    bytes_.resize(needed / sizeof(std::max_align_t) + 1);
    if (!read(reinterpret_cast<LPBYTE>(bytes_.data()), needed, &needed) || needed < sizeof(Record))
      bytes_.clear();
  }
  explicit operator bool() const { return !bytes_.empty(); }
  const Record* operator->() const { return reinterpret_cast<const Record*>(bytes_.data()); }

private:
  // Aligned for the record, which is read in place. Its text pointers lead in here too, so they
  // end with this object.
  std::vector<std::max_align_t> bytes_;
};
template <class Record, class Read>
Told<Record, Read> told(Read read) {
  return Told<Record, Read>(read);
}

}  // namespace

PrinterHandle::PrinterHandle(const WCHAR* name) : name_(name) {
  if (!OpenPrinterW(const_cast<LPWSTR>(name_.c_str()), &handle_, nullptr)) handle_ = nullptr;
}
PrinterHandle::~PrinterHandle() {
  if (handle_) ClosePrinter(handle_);
}

std::u16string PrinterHandle::port() const {
  const auto info = told<PRINTER_INFO_2W>(
      [this](LPBYTE to, DWORD size, LPDWORD needed) { return GetPrinterW(handle_, 2, to, size, needed); });
  return info && info->pPortName ? info->pPortName : u"";
}

std::string PrinterHandle::driver() const {
  if (!handle_) return {};
  const auto info = told<DRIVER_INFO_2W>([this](LPBYTE to, DWORD size, LPDWORD needed) {
    return GetPrinterDriverW(handle_, nullptr, 2, to, size, needed);
  });
  return info && info->pDriverPath ? fromUtf16(info->pDriverPath) : "";
}

// ---- the device -----------------------------------------------------------------------------------------

std::unique_ptr<EnabledDevice> EnabledDevice::enable(const Driver& driver, const PrinterHandle& printer,
                                                     const DEVMODEW* settings) {
  auto* enable = driver.find<PFN_DrvEnablePDEV>(INDEX_DrvEnablePDEV);
  if (!enable) return fail<std::unique_ptr<EnabledDevice>>(ERROR_BAD_DRIVER_LEVEL);
  std::unique_ptr<EnabledDevice> device(new EnabledDevice(driver, printer));
  // Without settings the driver gets a record with nothing but its size.
  DEVMODEW plain{};
  plain.dmSize = sizeof plain;
  if (!settings) settings = &plain;
  // Copies, because the driver's function takes texts that can be written to.
  std::u16string port = printer.port(), name = printer.name();
  HSURF patterns[HS_DDI_MAX]{};
  DEVINFO info{};
  device->device_ = enable(const_cast<DEVMODEW*>(settings), port.empty() ? nullptr : port.data(), HS_DDI_MAX,
                           patterns, sizeof(GDIINFO), reinterpret_cast<ULONG*>(&device->info_), sizeof info,
                           &info, device->system_.handle(), name.data(), printer.handle());
  // The destructor then finds no device_ and disables nothing.
  if (!device->device_) return nullptr;
  device->system_.enabled(device->device_, info);
  device->bare_.dhpdev = device->device_;
  device->bare_.hdev = device->system_.handle();
  if (auto* complete = driver.find<PFN_DrvCompletePDEV>(INDEX_DrvCompletePDEV))
    complete(device->device_, device->system_.handle());
  return device;
}

EnabledDevice::~EnabledDevice() {
  if (!device_) return;
  // The reverse of enabling: the driver's surface, the object around it, then the device that it
  // belongs to.
  if (surface_) driver_.find<PFN_DrvDisableSurface>(INDEX_DrvDisableSurface)(device_);
  surface_.reset();
  driver_.find<PFN_DrvDisablePDEV>(INDEX_DrvDisablePDEV)(device_);
}

bool EnabledDevice::enableSurface() {
  if (surface_) return true;
  const HSURF handle = driver_.find<PFN_DrvEnableSurface>(INDEX_DrvEnableSurface)(device_);
  const auto surface = handle ? surfaceOf(handle) : nullptr;
  if (surface) surface_.emplace(driver_, surface, styleStep());
  return surface != nullptr;
}

// ---- the document ---------------------------------------------------------------------------------------

HDC PrinterPage::open(const WCHAR* printer, const DEVMODEW* settings) {
  // On an early return the page ends here, and with it the printer's handle and whatever was
  // loaded.
  const auto page = std::make_shared<PrinterPage>(printer);
  const auto library = page->printer_.driver();
  if (library.empty()) return nullptr;
  const Settings chosen(page->printer(), printer, settings);
  if (chosen.isRefused()) return nullptr;
  if (page->driver_.emplace(library))
    page->device_ = EnabledDevice::enable(**page->driver_, page->printer_, chosen.get());
  const HDC context = page->device_ ? gdi::openContext(page, {}, raster::Region(page->page())) : nullptr;
  // Told in either case, with null when no context came about.
  chosen.end(context);
  return context;
}

bool PrinterPage::reset(const DEVMODEW* settings) {
  if (state_ != State::kNoPage) return fail(ERROR_INVALID_PARAMETER);
  // The new device is enabled while the old one still stands, so that a failure here or in
  // DrvResetPDEV leaves the old one in use.
  auto next = EnabledDevice::enable(**driver_, printer_, settings);
  if (!next) return false;
  auto* move = find<PFN_DrvResetPDEV>(INDEX_DrvResetPDEV);
  if (move && !move(device_->handle(), next->handle())) return false;
  // Read before the move below, which ends the old device and its surface. If there was a surface,
  // the new device needs one too, and a failure in that counts against the job.
  const bool hadSurface = device_->surface() != nullptr;
  device_ = std::move(next);
  return noted(!hadSurface || device_->enableSurface());
}

DWORD PrinterPage::startDocument(const DOCINFOW& document) {
  if (job_) return fail<DWORD>(ERROR_INVALID_PARAMETER);
  std::u16string datatype = u"RAW", name = document.lpszDocName ? document.lpszDocName : u"";
  WCHAR answer[64]{};
  auto* query = find<PFN_DrvQuerySpoolType>(INDEX_DrvQuerySpoolType);
  if (query && query(device_->handle(), answer)) datatype = answer;
  DOC_INFO_1W info{name.data(), const_cast<LPWSTR>(document.lpszOutput), datatype.data()};
  const DWORD job = StartDocPrinterW(printer(), 1, reinterpret_cast<LPBYTE>(&info));
  if (!job) return 0;
  failure_ = ERROR_SUCCESS;
  SetLastError(ERROR_SUCCESS);  // an older reason is none
  if (device_->enableSurface() &&
      find<PFN_DrvStartDoc>(INDEX_DrvStartDoc)(device_->record(), name.data(), job))
    return job_ = job;
  // Fetched before AbortPrinter, which may set an error of its own.
  const DWORD code = GetLastError() ? GetLastError() : DWORD{ERROR_GEN_FAILURE};
  AbortPrinter(printer());
  return fail<DWORD>(code);
}

// Keeps the first failure and passes isDone on, so that calls can be wrapped in it. A failure
// without an error code becomes ERROR_GEN_FAILURE, as 0 would look like success in endDocument.
bool PrinterPage::noted(bool isDone) {
  if (!isDone && !failure_) failure_ = GetLastError() ? GetLastError() : DWORD{ERROR_GEN_FAILURE};
  return isDone;
}

bool PrinterPage::startPage() {
  if (!job_ || state_ != State::kNoPage || !device_->surface()) return fail(ERROR_INVALID_PARAMETER);
  StartPagePrinter(printer());
  if (!noted(find<PFN_DrvStartPage>(INDEX_DrvStartPage)(device_->record()))) return false;
  state_ = State::kPage;
  return true;
}

// Three answers: nothing when the driver failed, an empty rectangle behind the last band, else the
// band's place on the page. A surface that is not banding counts as one band as large as the page.
std::optional<raster::Rect> PrinterPage::band(bool isFirst) {
  auto& surface = *device_->surface();
  if (!surface.isBanding()) return isFirst ? page() : raster::Rect{};
  POINTL corner{};
  const ULONG next = isFirst ? INDEX_DrvStartBanding : INDEX_DrvNextBand;
  if (!find<PFN_DrvNextBand>(next)(surface.record(), &corner)) return {};
  if (corner.x == -1 && corner.y == -1) return raster::Rect{};
  // A band may reach beyond the page: at page height 3000, one of 1024 rows from 2048 on would end
  // at 3072 and is cut to 3000.
  const auto [width, height] = surface.record()->sizlBitmap;
  const auto band = raster::Rect{corner.x, corner.y, corner.x + width, corner.y + height} & page();
  kept_.play(surface, band);
  return band;
}

std::optional<raster::Rect> PrinterPage::nextBand() {
  // Without a page, or behind its last band, the answer is empty and the driver is not asked.
  if (state_ != State::kPage && state_ != State::kBand) return raster::Rect{};
  const auto next = band(state_ == State::kPage);
  noted(next.has_value());
  state_ = next && next->isEmpty() ? State::kBehindLastBand : State::kBand;
  return next;
}

bool PrinterPage::endPage() {
  if (state_ == State::kNoPage) return fail(ERROR_INVALID_PARAMETER);
  bool isDone = true;
  // Fetches the bands that the caller has not, which is all of them if it asked for none; kept_ is
  // played onto each.
  if (device_->surface()->isBanding()) {
    while (isDone && state_ != State::kBehindLastBand) isDone = nextBand().has_value();
  } else {
    isDone = find<PFN_DrvSendPage>(INDEX_DrvSendPage)(device_->record());
  }
  // Also after a failure, so that the next page can begin and finds nothing kept from this one.
  state_ = State::kNoPage;
  kept_.clear();
  return noted(isDone && EndPagePrinter(printer()));
}

bool PrinterPage::endDocument(bool isAborted) {
  if (!job_) return fail(ERROR_INVALID_PARAMETER);
  // A page still open is finished first, since bands of it may not have gone to the driver.
  if (state_ != State::kNoPage && !isAborted) endPage();
  state_ = State::kNoPage;
  kept_.clear();
  job_ = 0;
  noted(find<PFN_DrvEndDoc>(INDEX_DrvEndDoc)(device_->record(), isAborted ? ED_ABORTDOC : 0));
  // Taken out and set back, so that the next document does not inherit it.
  const DWORD code = std::exchange(failure_, ERROR_SUCCESS);
  // The spooler finishes a job without failure; others are aborted. An abort that was asked for
  // counts as success, otherwise the first failure becomes the error.
  if (!code && !isAborted) return EndDocPrinter(printer());
  AbortPrinter(printer());
  return isAborted || fail(code);
}

int PrinterPage::escape(int code, std::string_view input, std::span<char> output) {
  auto* escape = find<PFN_DrvEscape>(INDEX_DrvEscape);
  if (!escape) return 0;
  return static_cast<int>(escape(device_->record(), static_cast<ULONG>(code),
                                 static_cast<ULONG>(input.size()), const_cast<char*>(input.data()),
                                 static_cast<ULONG>(output.size()), output.data()));
}

// A document still open is aborted, not finished, when its context goes. The event for that comes
// before the one for the context's end.
void PrinterPage::leaves(HDC context) {
  if (job_) {
    tell(printer(), context, DOCUMENTEVENT_ABORTDOC);
    endDocument(true);
  }
  tell(printer(), context, DOCUMENTEVENT_DELETEDC);
}

// ---- drawing --------------------------------------------------------------------------------------------

int PrinterPage::capability(int what) const {
  const auto& info = device_->info();
  // The two flags added to RASTERCAPS hold whatever the driver says. A question that is not in the
  // table gets 0.
  const std::pair<int, LONG> kAnswers[] = {{DRIVERVERSION, info.ulVersion},
                                           {TECHNOLOGY, info.ulTechnology},
                                           {HORZSIZE, info.ulHorzSize},
                                           {VERTSIZE, info.ulVertSize},
                                           {HORZRES, info.ulHorzRes},
                                           {VERTRES, info.ulVertRes},
                                           {BITSPIXEL, info.cBitsPixel},
                                           {PLANES, info.cPlanes},
                                           {NUMCOLORS, info.ulNumColors},
                                           {RASTERCAPS, info.flRaster | RC_BITBLT | RC_STRETCHBLT},
                                           {ASPECTX, info.ulAspectX},
                                           {ASPECTY, info.ulAspectY},
                                           {ASPECTXY, info.ulAspectXY},
                                           {LOGPIXELSX, info.ulLogPixelsX},
                                           {LOGPIXELSY, info.ulLogPixelsY},
                                           {SIZEPALETTE, info.ulNumPalReg},
                                           {PHYSICALWIDTH, info.szlPhysSize.cx},
                                           {PHYSICALHEIGHT, info.szlPhysSize.cy},
                                           {PHYSICALOFFSETX, info.ptlPhysOffset.x},
                                           {PHYSICALOFFSETY, info.ptlPhysOffset.y}};
  for (const auto& [asked, answer] : kAnswers)
    if (asked == what) return answer;
  return 0;
}

// Null outside a page and behind the last band, where drawing is dropped. Once bands are being
// fetched, drawing goes straight to the present one and is not kept for the next.
gdi::Surface* PrinterPage::target() {
  if (state_ == State::kBand) return device_->surface();
  if (state_ != State::kPage) return nullptr;
  return device_->surface()->isBanding() ? &kept_ : static_cast<gdi::Surface*>(device_->surface());
}

void PrinterPage::fill(const raster::Region& clip, const raster::Rect& area, const gdi::Fill& fill,
                       raster::Operation operation) {
  if (auto* to = target()) to->fill(clip, area, fill, operation);
}
void PrinterPage::copy(const raster::Region& clip, const gdi::Copy& copy) {
  if (auto* to = target()) to->copy(clip, copy);
}
void PrinterPage::draw(const raster::Region& clip, const gdi::Shape& shape) {
  if (auto* to = target()) to->draw(clip, shape);
}
void PrinterPage::write(const raster::Region& clip, const gdi::TextRun& text) {
  if (auto* to = target()) to->write(clip, text);
}

}  // namespace platform::printing
