// The calls of wingdi/printing.h.

#include "platform/gui/gdi/Context.h"
#include "platform/gui/gdi/DeviceContext.h"
#include "platform/gui/printing/Events.h"
#include "platform/gui/printing/Page.h"

using namespace platform;
using namespace platform::printing;

namespace {

/// Null, with the last error 6, when it is no printer's.
std::shared_ptr<PrinterPage> pageOf(HDC context) {
  // The cast gives null for a surface of another kind as well as for none, so one check serves
  // both. The shared pointer keeps the page alive while the caller works with it.
  auto page = std::dynamic_pointer_cast<PrinterPage>(gdi::surfaceOf(context));
  if (!page) SetLastError(ERROR_INVALID_HANDLE);
  return page;
}

/// One step of a document. The driver hears of it beforehand, or afterwards when it was done.
template <class Step>
int step(HDC handle, int before, int after, Step step) {
  const auto page = pageOf(handle);
  // An event of 0 means that the driver is not asked beforehand. The page comes first, since the
  // event needs its printer.
  if (!page || (before && tell(page->printer(), handle, before) == DOCUMENTEVENT_FAILURE)) return SP_ERROR;
  {
    // The block gives the context back before the event that follows; a failed step returns
    // without that event.
    gdi::ContextInUse context(handle);
    if (!context || !step(*page)) return SP_ERROR;
  }
  if (after) tell(page->printer(), handle, after);
  return 1;
}

void placeBand(HDC context, const std::shared_ptr<PrinterPage>& page, const raster::Rect& band) {
  // On a page 12 wide, the band from 0,3 to 12,6 gives the offset 0,-3 and the clip region 0,0 to
  // 12,3.
  const raster::Point by = raster::Point{} - band.corner();
  gdi::placeContext(context, page, by, raster::Region(band + by));
}

}  // namespace

HDC WINAPI CreateDCW(LPCWSTR, LPCWSTR printer, LPCWSTR, const DEVMODEW* settings) {
  return printer ? PrinterPage::open(printer, settings) : fail<HDC>(ERROR_INVALID_PARAMETER);
}

HDC WINAPI ResetDCW(HDC handle, const DEVMODEW* wanted) {
  const auto page = pageOf(handle);
  if (!page) return nullptr;
  const Settings settings(page->printer(), handle, wanted);
  if (settings.isRefused()) return nullptr;
  bool isReset = false;
  {
    gdi::ContextInUse context(handle);
    isReset = context && page->reset(settings.get());
  }
  // Only a successful reset gives up the program's drawing state. The page may have another size
  // now, so the context is placed on the whole of it again.
  if (isReset) {
    gdi::restartContext(handle);
    placeBand(handle, page, page->page());
  }
  // Reached after a failed reset, too, so that settings once accepted are ended in either case.
  settings.end(handle);
  return isReset ? handle : nullptr;
}

int WINAPI StartDocW(HDC handle, const DOCINFOW* document) {
  const auto page = pageOf(handle);
  if (!page) return SP_ERROR;
  if (!document) return fail(ERROR_INVALID_PARAMETER, SP_ERROR);
  if (tell(page->printer(), handle, DOCUMENTEVENT_STARTDOC, document) == DOCUMENTEVENT_FAILURE)
    return SP_ERROR;
  gdi::ContextInUse context(handle);
  const DWORD job = context ? page->startDocument(*document) : 0;
  return job ? static_cast<int>(job) : SP_ERROR;
}

int WINAPI StartPage(HDC context) {
  return step(context, DOCUMENTEVENT_STARTPAGE, 0, [](PrinterPage& page) { return page.startPage(); });
}

int WINAPI EndPage(HDC context) {
  const int result =
      step(context, 0, DOCUMENTEVENT_ENDPAGE, [](PrinterPage& page) { return page.endPage(); });
  // The last band may have left the context shifted, so it goes back to the whole page even after
  // a failure. Looking up the page can set the last error, hence the step's own is kept and
  // restored.
  const DWORD code = GetLastError();
  if (const auto page = pageOf(context)) placeBand(context, page, page->page());
  SetLastError(code);
  return result;
}

int WINAPI EndDoc(HDC context) {
  return step(context, DOCUMENTEVENT_ENDDOC, 0, [](PrinterPage& page) { return page.endDocument(false); });
}

int WINAPI AbortDoc(HDC context) {
  return step(context, DOCUMENTEVENT_ABORTDOC, 0, [](PrinterPage& page) { return page.endDocument(true); });
}

int WINAPI ExtEscape(HDC handle, int code, int inputSize, LPCSTR input, int outputSize, LPSTR output) {
  const auto page = pageOf(handle);
  gdi::ContextInUse context(handle);
  if (!page || !context) return 0;
  // A null buffer or a negative size counts as empty, so -1 never becomes a huge size_t.
  const auto sizeOf = [](const void* buffer, int size) {
    return static_cast<size_t>(buffer ? std::max(size, 0) : 0);
  };
  return page->escape(code, {input, sizeOf(input, inputSize)}, {output, sizeOf(output, outputSize)});
}

int WINAPI Escape(HDC handle, int code, int inputSize, LPCSTR input, LPVOID output) {
  // This call has no parameter for the output's size: SETCOPYCOUNT gets room for one INT, the
  // other codes get 0.
  if (code != NEXTBAND)
    return ExtEscape(handle, code, inputSize, input, code == SETCOPYCOUNT ? sizeof(INT) : 0,
                     static_cast<LPSTR>(output));
  const auto page = pageOf(handle);
  if (!page) return SP_ERROR;
  if (!output) return fail(ERROR_INVALID_PARAMETER, SP_ERROR);
  std::optional<raster::Rect> band;
  {
    gdi::ContextInUse context(handle);
    if (context) band = page->nextBand();
  }
  if (!band) return SP_ERROR;
  // An empty band means that the page is finished, which is still a success: the program receives
  // the empty rectangle, and its context covers the whole page again.
  placeBand(handle, page, band->isEmpty() ? page->page() : *band);
  *static_cast<RECT*>(output) = {band->left, band->top, band->right, band->bottom};
  return 1;
}
