/*
 * Keeps what printer drivers work with as objects behind handles: devices, surfaces and palettes.
 * A Device publishes its object first, and enabled() then fills in the driver's pointer and
 * default palette. EngAssociateSurface copies these into a surface, so it has to come after
 * enabled(). From then on picture() reads the surface's bits with that palette's colours and byte
 * order. A handle is looked up by its type before it is used, and a failed lookup ends in FALSE or
 * null.
 */
#include "platform/gui/printing/Surfaces.h"

#include <cstdlib>

#include "platform/gui/gdi/Objects.h"
#include "platform/gui/printing/MixedColours.h"
#include "platform/gui/printing/Objects.h"
#include "platform/spooler/PrintingCancelled.h"
#include "platform/text/CodePage.h"

namespace platform::printing {
namespace {

// The table holds entries for PAL_INDEXED only. For the other modes it stays empty, and belongTo
// takes that as a sign to leave the surface's colours alone.
struct PaletteObject : Object {
  PaletteObject(ULONG mode, std::vector<raster::Colour> colours) : mode(mode), colours(std::move(colours)) {}
  bool hasOwnEnd() const override { return true; }

  const ULONG mode;
  const std::vector<raster::Colour> colours;
};

}  // namespace

Device::Device(HANDLE printer) : handle_(publish(std::make_shared<DeviceObject>(printer))) {}
Device::~Device() {
  withdraw(handle_);
}

void Device::enabled(DHPDEV device, const DEVINFO& info) {
  const auto object = find<DeviceObject>(handle_);
  object->device = device;
  // Just the handle is kept. The palette is looked up anew at each association.
  object->palette = info.hpalDefault;
}

void SurfaceObject::belongTo(const DeviceObject& device, HDEV handle) {
  record.hdev = handle;
  record.dhpdev = device.device;
  // The picture was built from the old colours and byte order. Pointers that picture() gave out
  // before end here.
  picture_.reset();
  // Red comes first unless a palette says PAL_BGR, even when the palette is not found. Only
  // pictures of 24 bits ask for it.
  isRedFirst_ = true;
  if (const auto palette = find<PaletteObject>(device.palette)) {
    isRedFirst_ = palette->mode != PAL_BGR;
    if (!palette->colours.empty()) colours_ = palette->colours;
  }
}

gdi::PictureSurface* SurfaceObject::picture() {
  if (record.iType != STYPE_BITMAP) return nullptr;
  if (!picture_) {
    auto pixels = pixelsOf(record, colours_);
    if (pixels.format == raster::Format::k24 && isRedFirst_) pixels.format = raster::Format::k24RedFirst;
    // A table means nothing above 8 bits. Left in, it would make two pictures of the same format
    // look different to the comparison in raster::copy, which then could not move bytes.
    if (raster::bitsOf(pixels.format) > 8) pixels.colours = {};
    picture_ = pixels.format == raster::Format::k1 ? std::make_unique<MixedColours>(pixels, bits_)
                                                   : std::make_unique<gdi::PictureSurface>(pixels, bits_);
  }
  return picture_.get();
}

std::shared_ptr<SurfaceObject> surfaceOf(HSURF surface) {
  return find<SurfaceObject>(surface);
}

static HSURF open(std::shared_ptr<SurfaceObject> surface) {
  return surface->record.hsurf = publish(surface);
}

}  // namespace platform::printing

using namespace platform;
using namespace platform::printing;

HANDLE WINAPI EngLoadModule(LPWSTR path) {
  return LoadLibraryA(fromUtf16(path).c_str());
}
VOID WINAPI EngFreeModule(HANDLE module) {
  if (module) FreeLibrary(static_cast<HMODULE>(module));
}

HSURF WINAPI EngCreateDeviceSurface(DHSURF own, SIZEL size, ULONG format) {
  if (size.cx <= 0 || size.cy <= 0) return fail<HSURF>(ERROR_INVALID_PARAMETER);
  SURFOBJ record{};
  record.dhsurf = own;
  record.sizlBitmap = size;
  record.iBitmapFormat = format;
  record.iType = STYPE_DEVICE;
  return open(std::make_shared<SurfaceObject>(record));
}

HBITMAP WINAPI EngCreateBitmap(SIZEL size, LONG rowSize, ULONG format, FLONG flags, PVOID bits) {
  const auto rows = formatOf(format);
  if (!rows || size.cx <= 0 || size.cy <= 0) return fail<HBITMAP>(ERROR_INVALID_PARAMETER);
  const size_t needed = raster::rowBytes(size.cx, *rows);
  // The sign of rowSize is dropped, as BMF_TOPDOWN alone decides the direction. Widening first
  // gives even the smallest LONG an absolute value.
  const size_t row = rowSize ? static_cast<size_t>(std::abs(int64_t{rowSize})) : needed;
  const uint64_t all = uint64_t{row} * size.cy;
  // A row must hold its pixels, rounded up to bytes: 10 pixels of 1 bit need 2. The limit on the
  // whole also lets a row's size fit into lDelta.
  if (row < (size_t{static_cast<ULONG>(size.cx)} * raster::bitsOf(*rows) + 7) / 8 || all > INT_MAX)
    return fail<HBITMAP>(ERROR_INVALID_PARAMETER);
  std::shared_ptr<void> memory;
  // Memory made here belongs to the surface and goes with it. Bits that the caller brings stay the
  // caller's.
  if (!bits) {
    memory = {std::calloc(all, 1), std::free};
    if (!memory) return fail<HBITMAP>(ERROR_NOT_ENOUGH_MEMORY);
    bits = memory.get();
  }
  SURFOBJ record{};
  record.sizlBitmap = size;
  record.cjBits = static_cast<ULONG>(all);
  record.pvBits = bits;
  const bool isTopDown = flags & BMF_TOPDOWN;
  // Bottom up, the top row is the last in memory: with 3 rows of 8 bytes it begins at byte 16, and
  // lDelta is -8.
  record.pvScan0 = isTopDown ? bits : static_cast<std::byte*>(bits) + row * (size.cy - 1);
  record.lDelta = isTopDown ? static_cast<LONG>(row) : -static_cast<LONG>(row);
  record.iBitmapFormat = format;
  record.iType = STYPE_BITMAP;
  record.fjBitmap = isTopDown ? BMF_TOPDOWN : 0;
  return static_cast<HBITMAP>(open(std::make_shared<SurfaceObject>(record, std::move(memory))));
}

BOOL WINAPI EngAssociateSurface(HSURF handle, HDEV deviceHandle, FLONG hooks) {
  const auto surface = surfaceOf(handle);
  const auto device = find<DeviceObject>(deviceHandle);
  if (!surface || !device) return FALSE;
  surface->belongTo(*device, deviceHandle);
  surface->hooks = hooks;
  return TRUE;
}

SURFOBJ* WINAPI EngLockSurface(HSURF handle) {
  const auto surface = surfaceOf(handle);
  return surface ? &surface->record : nullptr;
}
VOID WINAPI EngUnlockSurface(SURFOBJ*) {}  // a surface stays where it is until it is deleted

BOOL WINAPI EngDeleteSurface(HSURF handle) {
  // The lookup keeps a handle of another kind from being withdrawn here.
  return surfaceOf(handle) && withdraw(handle);
}

BOOL WINAPI EngMarkBandingSurface(HSURF handle) {
  const auto surface = surfaceOf(handle);
  // The assignment is meant: it sets the mark and is the answer TRUE.
  return surface && (surface->isBanding = true);
}

BOOL WINAPI EngCheckAbort(SURFOBJ* surface) {
  const auto device = find<DeviceObject>(surface->hdev);
  return device && isPrintingCancelled(device->printer);
}

HPALETTE WINAPI EngCreatePalette(ULONG mode, ULONG count, ULONG* entries, FLONG, FLONG, FLONG) {
  if (mode != PAL_INDEXED && mode != PAL_RGB && mode != PAL_BGR) return fail<HPALETTE>(ERROR_NOT_SUPPORTED);
  // Entries matter to PAL_INDEXED alone. The other modes may come with a count of 0 and no
  // entries.
  if (mode == PAL_INDEXED && (count == 0 || count > 256 || !entries))
    return fail<HPALETTE>(ERROR_INVALID_PARAMETER);
  std::vector<raster::Colour> colours;
  if (mode == PAL_INDEXED)
    for (ULONG entry : std::span(entries, count)) colours.push_back(gdi::colourOf(entry));
  return static_cast<HPALETTE>(publish(std::make_shared<PaletteObject>(mode, std::move(colours))));
}

BOOL WINAPI EngDeletePalette(HPALETTE palette) {
  return find<PaletteObject>(palette) && withdraw(palette);
}
