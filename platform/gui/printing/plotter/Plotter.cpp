// A printer driver that writes down what it hears, to C:\plotter.log: for tests of device contexts. Its settings:
//
//   dmPelsWidth, dmPelsHeight   the page's pixels
//   dmNup                       0: the calls are told. Else a band has so many rows, and its pixels are told: '.' is
//                               white, '#' black, 'r' red, '?' all else
//   dmPaperSize                 1 to 3; the third is the second without borders
//   dmMediaType                 the number of the call that fails, counted from here

#include <winddi.h>
#include <winddiui.h>
#include <windows.h>
#include <winspool.h>

#include <cstdio>
#include <cstring>
#include <memory>
#include <string>

namespace {

// Appends one line. The file is opened and closed for every line, so the log holds all that was
// said even if the program ends abruptly afterwards.
void say(const std::string& line) {
  HANDLE file = CreateFileA("C:\\plotter.log", GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                            OPEN_ALWAYS, FILE_ATTRIBUTE_NORMAL, nullptr);
  SetFilePointer(file, 0, nullptr, FILE_END);
  DWORD done;
  // The joined string lives until the call returns, so its data may be passed directly. The extra
  // byte counted is the line break.
  WriteFile(file, (line + "\n").data(), static_cast<DWORD>(line.size() + 1), &done, nullptr);
  CloseHandle(file);
}

// Formats one short piece. Whatever goes beyond 199 characters is cut off, which is why paths and
// texts of any length are put together from many pieces. The values pass through C's variable
// arguments, so they must be plain numbers or C strings that match the format.
template <class... Values>
std::string form(const char* format, Values... values) {
  char text[200];
  std::snprintf(text, sizeof text, format, values...);
  return text;
}

// One device context's state, from enablePdev to disablePdev. The settings are a copy, so counting
// down dmMediaType in step does not touch the caller's.
struct Device {
  DEVMODEW settings;
  HDEV handle = nullptr;
  HPALETTE palette = nullptr;
  HSURF surface = nullptr;
  // The page's row at which the band in hand begins.
  int row = 0;

  int width() const { return static_cast<int>(settings.dmPelsWidth); }
  int height() const { return static_cast<int>(settings.dmPelsHeight); }
  int band() const { return static_cast<int>(settings.dmNup); }
};

Device* deviceOf(void* device) {
  return static_cast<Device*>(device);
}

/// Says it, and fails when that was the call that has to.
BOOL step(void* device, const std::string& line) {
  say(line);
  DWORD& left = deviceOf(device)->settings.dmMediaType;
  // With 3 the first two calls leave 2 and 1 and succeed, and the third reaches 0 and fails. After
  // that the counter is 0 like one that was not set, so later calls succeed again. Calls that use
  // say alone are not counted.
  if (left == 0 || --left > 0) return TRUE;
  SetLastError(ERROR_WRITE_FAULT);
  return FALSE;
}

// ---- what is drawn with ---------------------------------------------------------------------------------

std::string rect(const RECTL& area) {
  // The pieces of a line begin with a blank, so they can be joined in any order.
  return form(" %d,%d,%d,%d", area.left, area.top, area.right, area.bottom);
}
// Nothing for a trivial region, the bounds for a rectangle, and for a complex one its iUniq as
// well, by which a test can see whether two calls had the same region.
std::string clip(const CLIPOBJ* region) {
  if (region->iDComplexity == DC_TRIVIAL) return "";
  return (region->iDComplexity == DC_COMPLEX ? form(" clip%u", region->iUniq) : " clip") +
         rect(region->rclBounds);
}
std::string brush(BRUSHOBJ* brush) {
  if (!brush) return " -";
  if (brush->iSolidColor != kNoSolidColor) return form(" #%06X", brush->iSolidColor);
  // Asking for the realized brush makes the system call realizeBrush if that has not happened yet.
  // Its line then stands in the log before the line of the drawing call, which is written only
  // when it is complete.
  const auto* made = static_cast<const char*>(BRUSHOBJ_pvGetRbrush(brush));
  return made ? made : " ?";
}
std::string pathOf(PATHOBJ* path) {
  std::string text;
  PATHDATA part;
  BOOL isMore;
  PATHOBJ_vEnumStart(path);
  do {
    // The answer tells whether more parts follow this one, so the last part arrives together with
    // FALSE and still has to be written.
    isMore = PATHOBJ_bEnum(path, &part);
    // The start of a figure wins: a part that begins one is told as M even if its points are those
    // of curves.
    text += part.flags & PD_BEGINSUBPATH ? " M" : part.flags & PD_BEZIERS ? " C" : " L";
    // Coordinates are in sixteenths of a pixel. The shift rounds down: 40 becomes 2, and -8
    // becomes -1.
    for (ULONG i = 0; i < part.count; ++i) text += form(" %d,%d", part.pptfx[i].x >> 4, part.pptfx[i].y >> 4);
    if (part.flags & PD_CLOSEFIGURE) text += " Z";
  } while (isMore);
  return text;
}
// The width and the dashes of a geometric line are floating point numbers, the dashes of a
// cosmetic one integers in the same union, so LA_GEOMETRIC decides which member is read. A
// geometric line of width 5 with dashes 3 and 1 gives " wide 5/3/1".
std::string lineOf(const LINEATTRS& line) {
  std::string text = line.fl & LA_GEOMETRIC ? form(" wide %g", static_cast<double>(line.elWidth.e)) : " thin";
  for (ULONG i = 0; i < line.cstyle; ++i)
    text += line.fl & LA_GEOMETRIC ? form("/%g", static_cast<double>(line.pstyle[i].e))
                                   : form("/%d", line.pstyle[i].l);
  return text;
}

// ---- the device -----------------------------------------------------------------------------------------

DHPDEV WINAPI enablePdev(DEVMODEW* settings, LPWSTR port, ULONG, HSURF*, ULONG, ULONG* gdiInfo, ULONG,
                         DEVINFO* devInfo, HDEV, LPWSTR name, HANDLE) {
  // Characters are narrowed one by one further down, which is enough for names in ASCII.
  const std::u16string_view portName = port ? port : u"-", printer = name;
  say("EnablePDEV " + std::string(printer.begin(), printer.end()) + " on " +
      std::string(portName.begin(), portName.end()));
  // Settings without a width are refused. The call is already in the log by then, and nothing has
  // been made that would have to be given back.
  if (settings->dmPelsWidth == 0) {
    SetLastError(ERROR_INVALID_PARAMETER);
    return nullptr;
  }
  // Held here until release() hands it to the system as the DHPDEV. disablePdev takes it back and
  // frees it.
  auto device = std::make_unique<Device>(Device{*settings});
  GDIINFO info{};
  info.ulTechnology = DT_RASPRINTER;
  info.ulHorzRes = settings->dmPelsWidth;
  info.ulVertRes = settings->dmPelsHeight;
  info.ulLogPixelsX = info.ulLogPixelsY = 600;
  // The borders on which the device cannot print. They count twice in the paper's size below: 500
  // by 700 pixels make 800 by 780 with them, just what the third paper has without any.
  if (settings->dmPaperSize != 3) info.ptlPhysOffset = {150, 40};
  info.szlPhysSize = {static_cast<LONG>(settings->dmPelsWidth) + 2 * info.ptlPhysOffset.x,
                      static_cast<LONG>(settings->dmPelsHeight) + 2 * info.ptlPhysOffset.y};
  info.denStyleStep = 24;
  *reinterpret_cast<GDIINFO*>(gdiInfo) = info;
  devInfo->iDitherFormat = BMF_24BPP;
  // PAL_RGB puts red into the first byte of a pixel in the bands, and tellPixels relies on that
  // order. The device keeps the handle to delete the palette in the end.
  devInfo->hpalDefault = device->palette = EngCreatePalette(PAL_RGB, 0, nullptr, 0, 0, 0);
  return device.release();
}
VOID WINAPI completePdev(DHPDEV device, HDEV handle) {
  say("CompletePDEV");
  // enableSurface needs this handle to associate its surface, so this call has to come first.
  deviceOf(device)->handle = handle;
}
VOID WINAPI disablePdev(DHPDEV device) {
  say("DisablePDEV");
  // Owns the device until the function ends, so the palette's handle can still be read from it.
  const std::unique_ptr<Device> ended(deviceOf(device));
  EngDeletePalette(ended->palette);
}
BOOL WINAPI resetPdev(DHPDEV, DHPDEV now) {
  // The new device's counter is the one that runs, so a failure set in the new settings can strike
  // here. Nothing is carried over from the old device.
  return step(now, "ResetPDEV");
}

HSURF WINAPI enableSurface(DHPDEV handle) {
  Device& device = *deviceOf(handle);
  // Comes before a surface is made, so a failure leaves none behind.
  if (!step(handle, "EnableSurface")) return nullptr;
  if (device.band() == 0) {
    // This surface has no bits. The hooks below bring the drawing to the driver as calls, and
    // these are told.
    device.surface = EngCreateDeviceSurface(handle, {device.width(), device.height()}, BMF_32BPP);
    EngAssociateSurface(device.surface, device.handle,
                        HOOK_BITBLT | HOOK_STRETCHBLT | HOOK_STRETCHBLTROP | HOOK_COPYBITS | HOOK_TEXTOUT |
                            HOOK_STROKEPATH | HOOK_FILLPATH | HOOK_STROKEANDFILLPATH);
  } else {
    // One band of the page. With a row size of 0 and no bits the system works out the rows and
    // provides the memory, which starts out as zeros, that is black.
    device.surface = EngCreateBitmap({device.width(), device.band()}, 0, BMF_24BPP, BMF_TOPDOWN, nullptr);
    // Just text is hooked here; textOut hands it back to the system to be drawn into the bits.
    EngAssociateSurface(device.surface, device.handle, HOOK_TEXTOUT);
    EngMarkBandingSurface(device.surface);
  }
  return device.surface;
}
VOID WINAPI disableSurface(DHPDEV device) {
  say("DisableSurface");
  EngDeleteSurface(deviceOf(device)->surface);
}

BOOL WINAPI querySpoolType(DHPDEV device, LPWSTR datatype) {
  say("QuerySpoolType");
  std::u16string(u"RAW").copy(datatype, 4);
  // Without bands the answer is FALSE, whatever was written to datatype.
  return deviceOf(device)->band() > 0;
}

// ---- the document ---------------------------------------------------------------------------------------

void whiten(SURFOBJ* surface) {
  // A fresh band is black, and a used one still shows the rows before it, so it is whitened before
  // each band is drawn.
  RECTL all{0, 0, surface->sizlBitmap.cx, surface->sizlBitmap.cy};
  EngEraseSurface(surface, &all, 0xFFFFFFFF);
}

// Writes one line for each row, a character for each pixel. It expects 24 bits a pixel with red
// first, as enableSurface makes them: the bytes FF 00 00 give 'r'.
void tellPixels(const SURFOBJ& surface, int rows) {
  for (int y = 0; y < rows; ++y) {
    // Adding lDelta leads to the next row down, whichever way the rows lie in memory.
    const auto* pixel = static_cast<const BYTE*>(surface.pvScan0) + y * surface.lDelta;
    std::string row;
    for (int x = 0; x < surface.sizlBitmap.cx; ++x, pixel += 3) {
      const ULONG colour = pixel[0] << 16 | pixel[1] << 8 | pixel[2];
      row += colour == 0xFFFFFF ? '.' : colour == 0 ? '#' : colour == 0xFF0000 ? 'r' : '?';
    }
    say(row);
  }
}

BOOL WINAPI startDoc(SURFOBJ* surface, LPWSTR name, DWORD) {
  const std::u16string_view text = name;
  return step(surface->dhpdev, "StartDoc " + std::string(text.begin(), text.end()));
}
BOOL WINAPI startPage(SURFOBJ* surface) {
  return step(surface->dhpdev, "StartPage");
}
BOOL WINAPI sendPage(SURFOBJ* surface) {
  return step(surface->dhpdev, "SendPage");
}
BOOL WINAPI endDoc(SURFOBJ* surface, FLONG flags) {
  return step(surface->dhpdev, form("EndDoc %u", flags));
}
BOOL WINAPI startBanding(SURFOBJ* surface, POINTL* corner) {
  // Every page starts at its top again; nextBand has left the row at or below the page's end.
  deviceOf(surface->dhpdev)->row = 0;
  whiten(surface);
  *corner = {0, 0};
  return step(surface->dhpdev, "StartBanding");
}
BOOL WINAPI nextBand(SURFOBJ* surface, POINTL* corner) {
  Device& device = *deviceOf(surface->dhpdev);
  // Must come before whitening, which wipes out what was drawn. The last band may reach below the
  // page, and those rows are not told: on 700 rows with bands of 300 the third band tells 100.
  tellPixels(*surface, std::min(device.band(), device.height() - device.row));
  whiten(surface);
  // In the same example the row goes to 300, 600 and 900. The last lies beyond the page, and the
  // corner -1,-1 says that no band is left.
  device.row += device.band();
  *corner = device.row < device.height() ? POINTL{0, device.row} : POINTL{-1, -1};
  return step(surface->dhpdev, "NextBand");
}
ULONG WINAPI escape(SURFOBJ* surface, ULONG code, ULONG inputSize, PVOID, ULONG outputSize, PVOID) {
  // A SURFOBJ without a handle is told as bare, so a test can see whether the escape came with a
  // real surface.
  say(form("Escape %u %u %u %s", code, inputSize, outputSize, surface->hsurf ? "surface" : "bare"));
  // The answer depends on the code, so a test can tell that it came from here: 8 gives 9.
  return code + 1;
}

// ---- drawing --------------------------------------------------------------------------------------------

BOOL WINAPI realizeBrush(BRUSHOBJ* brush, SURFOBJ*, SURFOBJ* pattern, SURFOBJ*, XLATEOBJ* colours,
                         ULONG hatch) {
  // A number below HS_DDI_MAX is a hatch, told with its line colour, index 1, and its ground,
  // index 0, both translated to the device's colours. Anything else is a pattern, of which just
  // the size is told.
  const std::string text =
      hatch < HS_DDI_MAX
          ? form(" hatch%u #%06X on #%06X", hatch, XLATEOBJ_iXlate(colours, 1), XLATEOBJ_iXlate(colours, 0))
          : form(" pattern %dx%d", pattern->sizlBitmap.cx, pattern->sizlBitmap.cy);
  say("RealizeBrush");
  // The realized brush is the text itself. brush() gets it back from the system and puts it into
  // the line of the drawing call.
  text.copy(static_cast<char*>(BRUSHOBJ_pvAllocRbrush(brush, static_cast<ULONG>(text.size()) + 1)),
            text.size());
  return TRUE;
}

// Like the other drawing calls it uses say and not step: it neither counts toward the call that
// fails nor fails itself.
BOOL WINAPI bitBlt(SURFOBJ*, SURFOBJ*, SURFOBJ*, CLIPOBJ* region, XLATEOBJ*, RECTL* area, POINTL*, POINTL*,
                   BRUSHOBJ* fill, POINTL*, ROP4 operation) {
  say(form("BitBlt %04X", operation) + rect(*area) + brush(fill) + clip(region));
  return TRUE;
}
// Tells the source's size and the one pixel at the corner, translated to the device's colours.
// This shows both where the source was taken from and whether its colours were converted.
std::string picture(const SURFOBJ& from, XLATEOBJ* colours, const POINTL& corner) {
  const BYTE* pixel = static_cast<const BYTE*>(from.pvScan0) + corner.y * from.lDelta + corner.x * 3;
  // Here the first byte is the lowest, the reverse of tellPixels, because the translation takes
  // the pixel's value as it stands in memory: the bytes 10 20 30 give 302010. In other formats no
  // pixel is read, and 0 is translated instead.
  const ULONG colour = from.iBitmapFormat == BMF_24BPP ? pixel[0] | pixel[1] << 8 | pixel[2] << 16 : 0;
  return form(" from %d,%d of %dx%d #%06X", corner.x, corner.y, from.sizlBitmap.cx, from.sizlBitmap.cy,
              XLATEOBJ_iXlate(colours, colour));
}
BOOL WINAPI copyBits(SURFOBJ*, SURFOBJ* from, CLIPOBJ* region, XLATEOBJ* colours, RECTL* area,
                     POINTL* corner) {
  say("CopyBits" + rect(*area) + picture(*from, colours, *corner) + clip(region));
  return TRUE;
}
BOOL WINAPI stretchBlt(SURFOBJ*, SURFOBJ* from, SURFOBJ*, CLIPOBJ* region, XLATEOBJ* colours,
                       COLORADJUSTMENT* adjustment, POINTL*, RECTL* area, RECTL* part, POINTL*, ULONG mode) {
  // The colour shown is that of the upper left pixel of the source's part.
  say(form("StretchBlt %u%s", mode, adjustment ? " adjusted" : "") + rect(*area) + " <-" + rect(*part) +
      picture(*from, colours, {part->left, part->top}) + clip(region));
  return TRUE;
}
BOOL WINAPI stretchBltRop(SURFOBJ*, SURFOBJ*, SURFOBJ*, CLIPOBJ* region, XLATEOBJ*, COLORADJUSTMENT*, POINTL*,
                          RECTL* area, RECTL* part, POINTL*, ULONG, BRUSHOBJ* fill, DWORD operation) {
  // The source's pixels are not looked at, just the part's borders.
  say(form("StretchBltROP %04X", operation) + rect(*area) + " <-" + rect(*part) + brush(fill) + clip(region));
  return TRUE;
}
BOOL WINAPI strokePath(SURFOBJ*, PATHOBJ* path, CLIPOBJ* region, XFORMOBJ*, BRUSHOBJ* ink, POINTL*,
                       LINEATTRS* line, MIX mix) {
  say(form("StrokePath %04X", mix) + pathOf(path) + lineOf(*line) + brush(ink) + clip(region));
  return TRUE;
}
BOOL WINAPI fillPath(SURFOBJ*, PATHOBJ* path, CLIPOBJ* region, BRUSHOBJ* fill, POINTL*, MIX mix,
                     FLONG options) {
  say(form("FillPath %04X %u", mix, options) + pathOf(path) + brush(fill) + clip(region));
  return TRUE;
}
BOOL WINAPI strokeAndFillPath(SURFOBJ*, PATHOBJ* path, CLIPOBJ* region, XFORMOBJ*, BRUSHOBJ* ink,
                              LINEATTRS* line, BRUSHOBJ* fill, POINTL*, MIX mix, FLONG options) {
  // Two brushes end this line: first the one for the outline, then the one for the inside.
  say(form("StrokeAndFillPath %04X %u", mix, options) + pathOf(path) + lineOf(*line) + brush(ink) +
      brush(fill) + clip(region));
  return TRUE;
}
BOOL WINAPI textOut(SURFOBJ* to, STROBJ* text, FONTOBJ* font, CLIPOBJ* region, RECTL* extra, RECTL* paper,
                    BRUSHOBJ* ink, BRUSHOBJ* paperBrush, POINTL* origin, MIX mix) {
  // On a band the system draws the letters into the bits and nothing is logged. They show up later
  // among the pixels that nextBand tells.
  if (to->iType == STYPE_BITMAP)
    return EngTextOut(to, text, font, region, extra, paper, ink, paperBrush, origin, mix);
  IFIMETRICS* metrics = FONTOBJ_pifi(font);
  const std::u16string_view family(
      reinterpret_cast<const WCHAR*>(reinterpret_cast<const BYTE*>(metrics) + metrics->dpwszFamilyName));
  XFORML scale;
  XFORMOBJ_iGetXform(FONTOBJ_pxoGetXform(font), &scale);
  std::string line = form("TextOut %04X '", mix);
  for (ULONG i = 0; i < text->cGlyphs; ++i) line += static_cast<char>(text->pwszOrg[i]);
  line += "' at";
  for (ULONG i = 0; i < text->cGlyphs; ++i) line += form(" %d,%d", text->pgp[i].ptl.x, text->pgp[i].ptl.y);
  // The letters' height in pixels. Font units grow upward and device rows downward, so upright
  // text has a negative eM22: -0.03125 with 2048 units gives 64.
  line += " " + std::string(family.begin(), family.end()) + form(" %g", -scale.eM22 * metrics->fwdUnitsPerEm);
  // The extra rectangles, such as underlines, have no count. The list ends with the first one that
  // has no width, and it may be missing altogether.
  for (; extra && extra->right > extra->left; ++extra) line += " line" + rect(*extra);
  say(line + brush(ink) + (paper ? " paper" + rect(*paper) + brush(paperBrush) : "") + clip(region));
  return TRUE;
}

// The cast removes the function's type, so the compiler cannot check that it fits the index. Its
// parameters must be exactly those that the system passes for that entry.
template <class Function>
DRVFN entry(ULONG index, Function* function) {
  return {index, reinterpret_cast<PFN>(function)};
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE module, DWORD, LPVOID) {
  DisableThreadLibraryCalls(module);
  return TRUE;
}

extern "C" __declspec(dllexport) BOOL WINAPI DrvEnableDriver(ULONG, ULONG, DRVENABLEDATA* data) {
  // Static because the system gets a pointer to the table and still uses it after this function
  // has returned. Functions above that are missing here would not be called.
  static DRVFN functions[] = {entry(INDEX_DrvEnablePDEV, enablePdev),
                              entry(INDEX_DrvCompletePDEV, completePdev),
                              entry(INDEX_DrvDisablePDEV, disablePdev),
                              entry(INDEX_DrvResetPDEV, resetPdev),
                              entry(INDEX_DrvEnableSurface, enableSurface),
                              entry(INDEX_DrvDisableSurface, disableSurface),
                              entry(INDEX_DrvQuerySpoolType, querySpoolType),
                              entry(INDEX_DrvStartDoc, startDoc),
                              entry(INDEX_DrvStartPage, startPage),
                              entry(INDEX_DrvSendPage, sendPage),
                              entry(INDEX_DrvEndDoc, endDoc),
                              entry(INDEX_DrvStartBanding, startBanding),
                              entry(INDEX_DrvNextBand, nextBand),
                              entry(INDEX_DrvEscape, escape),
                              entry(INDEX_DrvRealizeBrush, realizeBrush),
                              entry(INDEX_DrvBitBlt, bitBlt),
                              entry(INDEX_DrvCopyBits, copyBits),
                              entry(INDEX_DrvStretchBlt, stretchBlt),
                              entry(INDEX_DrvStretchBltROP, stretchBltRop),
                              entry(INDEX_DrvStrokePath, strokePath),
                              entry(INDEX_DrvFillPath, fillPath),
                              entry(INDEX_DrvStrokeAndFillPath, strokeAndFillPath),
                              entry(INDEX_DrvTextOut, textOut)};
  say("EnableDriver");
  *data = {DDI_DRIVER_VERSION_NT5, std::size(functions), functions};
  return TRUE;
}

extern "C" __declspec(dllexport) VOID WINAPI DrvDisableDriver() {
  say("DisableDriver");
}

// ---- the half that programs see -------------------------------------------------------------------------

extern "C" __declspec(dllexport) int WINAPI
    DrvDocumentEvent(HANDLE, HDC context, int event, ULONG, PVOID input, ULONG, PVOID output) {
  say(form("E%d", event) + (context ? "" : " without"));
  // Static because its address goes out through output and is read after the return. Events
  // between the two that set it hand out the settings stored last.
  static DEVMODEW settings;
  if (event == DOCUMENTEVENT_CREATEDCPRE) settings = *static_cast<DOCEVENT_CREATEDCPRE*>(input)->pdm;
  // This event brings a pointer to the pointer, unlike the creation, which wraps it in a
  // structure.
  if (event == DOCUMENTEVENT_RESETDCPRE) settings = **static_cast<DEVMODEW**>(input);
  if (output) *static_cast<DEVMODEW**>(output) = &settings;
  // The driver's own questions reach the device context in the middle of an event.
  if (event == DOCUMENTEVENT_CREATEDCPOST && context) ExtEscape(context, 8, 0, nullptr, 0, nullptr);
  return DOCUMENTEVENT_SUCCESS;
}

extern "C" __declspec(dllexport) DWORD WINAPI
    DrvDeviceCapabilities(HANDLE, LPWSTR, WORD capability, PVOID output, DEVMODEW*) {
  if (capability != DC_PAPERS) return 0;
  constexpr WORD kPapers[] = {1, 2, 3};
  // Callers may ask without a buffer for the number first. The buffer must then have room for
  // three WORDs.
  if (output) std::memcpy(output, kPapers, sizeof kPapers);
  return std::size(kPapers);
}

extern "C" __declspec(dllexport) LONG WINAPI DrvDocumentPropertySheets(PROPSHEETUI_INFO*, LPARAM parameter) {
  const auto& [size, reserved, printer, name, input, output, outputSize, mode] =
      *reinterpret_cast<DOCUMENTPROPERTYHEADER*>(parameter);
  // Without a place for the settings the question is how large they are.
  if (!output) return sizeof(DEVMODEW);
  DEVMODEW settings{};
  settings.dmSize = sizeof settings;
  // The paper is the one field taken over from the input. Bands and the failing call go back to 0,
  // so whoever wants them has to set them in the result.
  settings.dmPaperSize = input ? input->dmPaperSize : 1;
  // Paper 1 has 400 by 700 pixels, paper 2 has 500 by 700, and paper 3 has 800 by 780.
  settings.dmPelsWidth = settings.dmPaperSize == 1 ? 400 : settings.dmPaperSize == 2 ? 500 : 800;
  settings.dmPelsHeight = settings.dmPaperSize == 3 ? 780 : 700;
  *output = settings;
  return 1;
}

extern "C" __declspec(dllexport) BOOL WINAPI DrvPrinterEvent(LPWSTR, int, DWORD, LPARAM) {
  return TRUE;
}
