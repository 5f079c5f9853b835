/*
 * Gives the system its table of driver functions and leads each call to the right device and
 * document. Calls with a surface find the device through it, calls with a device handle through
 * PDEV::from, and most drawing calls then run as a virtual function of the device's document. Work
 * that may raise runs inside one frame, which turns an exception into a last error and a zero
 * answer. A device is made by DrvEnablePDEV, gets GDI's handle in DrvCompletePDEV, and lasts until
 * DrvDisablePDEV; a reset moves the document from one device to the next.
 */
#include "driver/device/EntryPoints.h"

#include <algorithm>

#include "driver/device/DeviceInfo.h"
#include "driver/device/Escapes.h"
#include "driver/device/Pdev.h"
#include "driver/render/Brushes.h"
#include "driver/render/DriverLog.h"
#include "framework/base/Exception.h"

namespace kiv {
namespace {

/// The frame of all that the system calls. What goes wrong is its last error, and the answer is 0.
template <class Work>
auto enter(Work work) {
  // The answer is zero before the work starts, so work that raises leaves FALSE, a null handle or
  // 0. On success the last error is not touched, and a code set by the work itself survives.
  decltype(work()) answer{};
  const int failure = guard([&] { answer = work(); });
  if (failure) SetLastError(static_cast<DWORD>(failure));
  return answer;
}

// ---- what belongs to a document -------------------------------------------------------------------------

template <class... Others>
PDEV* deviceOf(const SURFOBJ* surface, Others...) {
  return PDEV::from(surface);
}
// Realizing a brush is the call whose first argument is not a surface; the device is found through
// the target that follows.
template <class... Others>
PDEV* deviceOf(const BRUSHOBJ*, const SURFOBJ* target, Others...) {
  return PDEV::from(target);
}
template <class... Others>
PDEV* deviceOf(const SURFOBJ* surface, const STROBJ* text, const FONTOBJ* font, Others...) {
  return PDEV::from(text && font ? surface : nullptr);
}

// A string literal can't be a template argument, but a class that holds its characters can. The
// size is deduced with the closing zero, so `text` can be used as a C string.
template <size_t kSize>
struct Name {
  constexpr Name(const char (&text)[kSize]) { std::ranges::copy(text, this->text); }
  char text[kSize];
};

/// A function of the table: finds out whose call it is, and hands it on to the document.
template <Name kName, auto kFunction>
struct Stub;
// The parameter list is deduced from the member function, so `call` takes the same arguments
// without the device. Since kFunction points to a virtual function, the override of the actual
// document runs.
template <Name kName, class... Arguments, BOOL (DrawnDocument::*kFunction)(PDEV&, Arguments...)>
struct Stub<kName, kFunction> {
  static BOOL WINAPI call(Arguments... arguments) {
    const DriverLogScope scope(kName.text, kLogDriverCalls);
    PDEV* device = deviceOf(arguments...);
    return device && enter([&] { return (device->document.get()->*kFunction)(*device, arguments...); });
  }
};

ULONG WINAPI DrvEscape(SURFOBJ* surface, ULONG code, ULONG inputSize, PVOID input, ULONG outputSize,
                       PVOID output) {
  const DriverLogScope scope("STUBS:DrvEscapeStub-", kLogDriverCalls);
  PDEV* device = PDEV::from(surface);
  if (!device) return EscapeCall::kNotSupported;
  // A null pointer gives an empty view whatever size came with it, so the size checks of the
  // answers also cover missing buffers. This call has no Stub because its answer is a number, such
  // as kBadArguments, which a BOOL of 0 or 1 would lose.
  EscapeCall call{code, {}, {}};
  if (input) call.input = {static_cast<const char*>(input), inputSize};
  if (output) call.output = {static_cast<char*>(output), outputSize};
  return enter([&] { return answerEscape(*device, call); });
}

// ---- devices --------------------------------------------------------------------------------------------

template <class Info>
void give(const Info& info, void* to, ULONG size) {
  // The caller's size may be smaller or larger than the structure; the lesser of the two is
  // copied, so neither side is overrun.
  if (to) std::memcpy(to, &info, std::min<size_t>(size, sizeof info));
}

DHPDEV WINAPI DrvEnablePDEV(DEVMODEW* settings, LPWSTR port, ULONG patternCount, HSURF* patterns,
                            ULONG gdiInfoSize, ULONG* gdiInfo, ULONG devInfoSize, DEVINFO* devInfo, HDEV,
                            LPWSTR, HANDLE printer) {
  return enter([&]() -> DHPDEV {
    DriverLog::readThreshold();
    std::unique_ptr<PDEV> device = PDEV::make(settings, port, printer);
    give(describeDevice(device->setup), gdiInfo, gdiInfoSize);
    give(describeDrawing(device->setup, device->palette.get()), devInfo, devInfoSize);
    if (patterns) std::fill_n(patterns, patternCount, nullptr);
    // Until here an exception destroys the half-prepared device. From here the system holds it as
    // a bare handle, and DrvDisablePDEV has to take it back.
    return device.release();
  });
}

VOID WINAPI DrvCompletePDEV(DHPDEV device, HDEV handle) {
  if (PDEV* known = PDEV::from(device)) known->handle = handle;
}

/// A program has other wishes for the pages to come: the document goes on there.
BOOL WINAPI DrvResetPDEV(DHPDEV before, DHPDEV now) {
  const DriverLogScope scope("STUBS:DrvResetPDEVstub-", kLogDriverCalls);
  PDEV* from = PDEV::from(before);
  PDEV* to = PDEV::from(now);
  if (!from || !to) return FALSE;
  return enter([&] {
    // The document agrees to the move before it changes hands, so after a refusal the old device
    // still has it. On success the document that was made for the new device is destroyed, and the
    // old device is left without one.
    if (!from->document->move(*from, *to)) return FALSE;
    to->document = std::move(from->document);
    return TRUE;
  });
}

VOID WINAPI DrvDisablePDEV(DHPDEV device) {
  // Takes back what DrvEnablePDEV released, and destroys it at the end of the scope. A handle that
  // PDEV::from rejects gives null, and nothing is deleted.
  const std::unique_ptr<PDEV> last(PDEV::from(device));
}

HSURF WINAPI DrvEnableSurface(DHPDEV device) {
  PDEV* known = PDEV::from(device);
  return known ? enter([&] { return known->document->DrvEnableSurface(*known); }) : nullptr;
}

VOID WINAPI DrvDisableSurface(DHPDEV device) {
  if (PDEV* known = PDEV::from(device)) known->surface.reset();
}

BOOL WINAPI DrvQuerySpoolType(DHPDEV device, LPWSTR datatype) {
  PDEV* known = PDEV::from(device);
  if (!known) return FALSE;
  return enter([&] {
    // Choosing may replace the document, so this is more than a question. An empty type is written
    // as an empty string and answered with FALSE.
    const std::u16string_view type = known->chooseDatatype();
    *std::ranges::copy(type, datatype).out = u'\0';
    return BOOL{!type.empty()};
  });
}

template <ULONG kIndex, class Function>
DRVFN entry(Function* function) {
  return {kIndex, reinterpret_cast<PFN>(function)};
}

}  // namespace

std::span<DRVFN> driverFunctions() {
// The types of winddi.h make sure that a function is what the system takes it for.
#define ENTRY(name, function) entry<INDEX_Drv##name, PFN_Drv##name>(function)
#define OWN(name) ENTRY(name, Drv##name)
// For BitBlt this gives the index INDEX_DrvBitBlt, the function DrawnDocument::DrvBitBlt and the
// log name "STUBS:DrvBitBltStub-".
#define DOCUMENT(name) ENTRY(name, (Stub<"STUBS:Drv" #name "Stub-", &DrawnDocument::Drv##name>::call))
  // Static, because the returned span points into the table after this function has ended.
  static DRVFN functions[] = {
      OWN(EnablePDEV),
      OWN(ResetPDEV),
      OWN(CompletePDEV),
      OWN(DisablePDEV),
      OWN(EnableSurface),
      OWN(DisableSurface),
      DOCUMENT(BitBlt),
      DOCUMENT(StretchBltROP),
      DOCUMENT(StretchBlt),
      DOCUMENT(CopyBits),
      DOCUMENT(TextOut),
      DOCUMENT(SendPage),
      DOCUMENT(StrokePath),
      DOCUMENT(FillPath),
      DOCUMENT(StrokeAndFillPath),
      DOCUMENT(RealizeBrush),
      DOCUMENT(StartPage),
      DOCUMENT(StartDoc),
      OWN(Escape),
      DOCUMENT(EndDoc),
      OWN(DitherColor),
      DOCUMENT(StartBanding),
      DOCUMENT(NextBand),
      OWN(GetGlyphMode),
      OWN(QuerySpoolType),
  };
#undef DOCUMENT
#undef OWN
#undef ENTRY
  return functions;
}

}  // namespace kiv
