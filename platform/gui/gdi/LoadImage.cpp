/*
 * Answers LoadImageA and LoadBitmapA from a module's resources. Icons and cursors are passed on,
 * to the shared ones or to loadIcon; bitmaps are decoded here, recoloured if asked, and stretched
 * into a new bitmap. A width or height of 0 means the picture's own.
 */
#include <algorithm>

#include "platform/gui/gdi/Icon.h"
#include "platform/gui/gdi/PackedDib.h"
#include "platform/include/winuser.h"
#include "platform/modules/ModuleTable.h"

using namespace platform;
using namespace platform::gdi;

namespace {

/// Three greys stand for colours of the desktop. No other colour changes.
void takeDesktopColours(BITMAPINFO& info, size_t colours) {
  constexpr struct {
    BYTE grey;
    int colour;
  } kGreys[] = {{0x80, COLOR_3DSHADOW}, {0xC0, COLOR_3DFACE}, {0xDF, COLOR_3DLIGHT}};
  // The colours lie right behind the header, whose own size says where that is.
  auto* table = reinterpret_cast<RGBQUAD*>(reinterpret_cast<std::byte*>(&info) + info.bmiHeader.biSize);
  for (RGBQUAD& entry : std::span(table, colours))
    for (auto [grey, colour] : kGreys)
      if (entry.rgbRed == grey && entry.rgbGreen == grey && entry.rgbBlue == grey) {
        const COLORREF wanted = GetSysColor(colour);
        entry = {GetBValue(wanted), GetGValue(wanted), GetRValue(wanted), 0};
        // Stops at the first match, or a desktop colour that happens to be one of the later greys
        // would be replaced again.
        break;
      }
}

HBITMAP loadBitmap(HINSTANCE module, LPCSTR name, raster::Size size, UINT how) {
  const Resources* resources = modules().resources(module ? module : modules().program());
  if (!resources) return nullptr;
  const auto* resource = resources->find(RT_BITMAP, name);
  if (!resource) return fail<HBITMAP>(ERROR_RESOURCE_NAME_NOT_FOUND);
  auto packed = PackedDib::read(resource->data());
  if (!packed) return nullptr;
  raster::Pixels from = packed->pixels();
  if (size.width == 0) size.width = from.size.width;
  if (size.height == 0) size.height = from.size.height;

  BITMAPINFO& info = *packed->info();
  if (how & LR_LOADMAP3DCOLORS) takeDesktopColours(info, from.colours.size());
  // The picture's own size has been taken by now, since the header is rewritten to describe the
  // result. The positive height makes a DIB section bottom-up, whichever way the resource was
  // stored.
  info.bmiHeader.biWidth = size.width;
  info.bmiHeader.biHeight = size.height;
  const auto dib = Dib::read(&info, DIB_RGB_COLORS);
  if (!dib) return nullptr;
  // Reading the header again picks up the replaced colours; the rows and their size remain those
  // of the resource.
  from.colours = dib->colours();
  // A DIB section keeps the resource's format, any other bitmap gets 32 bits a pixel.
  HBITMAP bitmap = how & LR_CREATEDIBSECTION
                       ? CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, nullptr, nullptr, 0)
                       : CreateBitmap(size.width, size.height, 1, 32, nullptr);
  if (!bitmap) return nullptr;
  const raster::Pixels to = find<Bitmap>(bitmap)->pixels();
  raster::stretch({to, raster::Region(to.area())}, to.area(), from, from.area());
  return bitmap;
}

}  // namespace

HANDLE WINAPI LoadImageA(HINSTANCE module, LPCSTR name, UINT type, int width, int height, UINT how) {
  if (type > IMAGE_CURSOR || width < 0 || height < 0) return fail<HANDLE>(ERROR_INVALID_PARAMETER);
  if (type == IMAGE_BITMAP) return loadBitmap(module, name, {width, height}, how);
  const bool isCursor = type == IMAGE_CURSOR;
  // The requested size plays no part for shared images, nor when there is no module.
  if (how & LR_SHARED || !module) return isCursor ? LoadCursorA(module, name) : LoadIconA(module, name);
  // Replaces whatever width and height were passed. Bitmaps have returned before this.
  if (how & LR_DEFAULTSIZE) width = height = GetSystemMetrics(isCursor ? SM_CXCURSOR : SM_CXICON);
  return loadIcon(module, name, isCursor, {width, height});
}

HBITMAP WINAPI LoadBitmapA(HINSTANCE module, LPCSTR name) {
  return static_cast<HBITMAP>(LoadImageA(module, name, IMAGE_BITMAP, 0, 0, LR_DEFAULTCOLOR));
}
