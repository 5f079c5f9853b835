/*
 * Makes bitmaps and reads them back as device independent ones. Plain bitmaps go through
 * makeBitmap, which checks the size and owns the pixels; sections lay a surface over rows that the
 * program can reach too. Both turn a lack of memory into an error code and a null handle. The
 * reading functions find the bitmap by its context or handle and convert to the form that the
 * caller's header describes.
 */
#include <algorithm>
#include <cstring>

#include "platform/gui/gdi/Context.h"
#include "platform/gui/gdi/Dib.h"

using namespace platform;
using namespace platform::gdi;

namespace {

const std::vector<raster::Colour> kBlackAndWhite{0, 0xFFFFFF};

/// A bitmap as large as a page may be more than there is room for; programs can make a smaller one then.
template <class Step>
HBITMAP withMemory(Step step) {
  try {
    return step();
  } catch (const std::bad_alloc&) {
    return fail<HBITMAP>(ERROR_NOT_ENOUGH_MEMORY);
  }
}

HBITMAP makeBitmap(raster::Size size, raster::Format format) {
  // Multiplied in 64 bits, since 0x10000 by 0x10000 would overflow an int. At four bytes a pixel
  // the whole stays within INT_MAX.
  if (size.width <= 0 || size.height <= 0 || int64_t{size.width} * size.height > INT_MAX / 4)
    return fail<HBITMAP>(ERROR_INVALID_PARAMETER);
  auto colours = format == raster::Format::k1 ? kBlackAndWhite : std::vector<raster::Colour>();
  return withMemory([&] {
    return make<HBITMAP, Bitmap>(
        std::make_shared<PictureSurface>(raster::Picture(size, format, std::move(colours))));
  });
}

// A Colour has blue in its lowest byte and an RGBQUAD has it first, so 0xFF8000 becomes {0, 0x80,
// 0xFF, 0}.
RGBQUAD quadOf(raster::Colour colour) {
  return {static_cast<BYTE>(colour), static_cast<BYTE>(colour >> 8), static_cast<BYTE>(colour >> 16), 0};
}

}  // namespace

HBITMAP WINAPI CreateCompatibleBitmap(HDC handle, int width, int height) {
  ContextInUse context(handle);
  if (!context) return nullptr;
  return makeBitmap({std::max(width, 1), std::max(height, 1)},
                    context->isTwoColour() ? raster::Format::k1 : raster::Format::k32);
}

HBITMAP WINAPI CreateBitmap(int width, int height, UINT planes, UINT bitsPerPixel, LPCVOID bits) {
  if (planes != 1 || (bitsPerPixel != 1 && bitsPerPixel != 32)) return fail<HBITMAP>(ERROR_NOT_SUPPORTED);
  HBITMAP handle = makeBitmap({width, height}, bitsPerPixel == 1 ? raster::Format::k1 : raster::Format::k32);
  if (!handle || !bits) return handle;
  const auto& pixels = find<Bitmap>(handle)->pixels();
  // The caller's rows are padded to 16 bits: 4 pixels of one bit take 2 bytes, 17 take 4.
  const size_t rowBytes = (static_cast<size_t>(width) * bitsPerPixel + 15) / 16 * 2;
  for (int y = 0; y < height; ++y)
    std::memcpy(pixels.row(y), static_cast<const std::byte*>(bits) + y * rowBytes, rowBytes);
  return handle;
}

HBITMAP WINAPI CreateDIBSection(HDC, const BITMAPINFO* info, UINT usage, LPVOID* bits, HANDLE section,
                                DWORD) {
  if (section) return fail<HBITMAP>(ERROR_NOT_SUPPORTED);
  auto dib = Dib::read(info, usage);
  if (!dib) return nullptr;
  // The rows are handed to the surface together with this owner, so that they can outlive the
  // call. They begin as zeros.
  struct Memory {
    Dib dib;
    std::unique_ptr<std::byte[]> rows;
  };
  auto header = info->bmiHeader;
  header.biSizeImage = static_cast<DWORD>(dib->bytes());
  return withMemory([&] {
    auto memory = std::make_shared<Memory>(*dib, std::make_unique<std::byte[]>(dib->bytes()));
    if (bits) *bits = memory->rows.get();
    return make<HBITMAP, Bitmap>(
        std::make_shared<PictureSurface>(memory->dib.over(memory->rows.get()), memory), header);
  });
}

UINT WINAPI GetDIBColorTable(HDC handle, UINT first, UINT count, RGBQUAD* colours) {
  ContextInUse context(handle);
  if (!context || !context->bitmap || !context->bitmap->object->section)
    return fail(ERROR_INVALID_PARAMETER, UINT{0});
  auto table = context->bitmap->object->pixels().colours;
  // Both cuts keep the span within the table: of 3 colours, 256 from number 2 on give 1.
  table = table.subspan(std::min<size_t>(first, table.size()));
  table = table.first(std::min<size_t>(count, table.size()));
  std::ranges::transform(table, colours, quadOf);
  return static_cast<UINT>(table.size());
}

int WINAPI GetDIBits(HDC, HBITMAP handle, UINT first, UINT rows, LPVOID bits, BITMAPINFO* info, UINT usage) {
  auto bitmap = find<Bitmap>(handle);
  if (!bitmap || !info) return 0;
  const raster::Pixels& from = bitmap->pixels();
  BITMAPINFOHEADER& header = info->bmiHeader;
  // Without bits and bit count the caller asks for the bitmap's own form. The height is positive,
  // so a later call with this header gets its rows bottom up.
  if (!bits && header.biBitCount == 0) {
    const auto bitCount = static_cast<WORD>(raster::bitsOf(from.format));
    const auto size = static_cast<DWORD>(raster::rowBytes(from.size.width, from.format) * from.size.height);
    header = {header.biSize, from.size.width, from.size.height, 1, bitCount, BI_RGB, size, 0, 0, 0, 0};
    return from.size.height;
  }
  if (header.biBitCount <= 8) {
    // A colour table is handed on, not made.
    if (header.biBitCount != raster::bitsOf(from.format)) return fail(ERROR_NOT_SUPPORTED, 0);
    // Zero stands for a full table, so the caller needs room for 2 to the power of biBitCount
    // entries. Those the bitmap has no colour for stay black.
    header.biClrUsed = 0;
    std::fill_n(info->bmiColors, 1u << header.biBitCount, RGBQUAD{});
    std::ranges::transform(from.colours, info->bmiColors, quadOf);
  }
  auto dib = Dib::read(info, usage);
  if (!dib) return 0;
  header.biSizeImage = static_cast<DWORD>(dib->bytes());
  if (!bits) return from.size.height;
  const int height = from.size.height;
  if (first >= static_cast<UINT>(height)) return 0;
  const int start = static_cast<int>(first);
  // Cut to what is left: 5 rows from row 1 of 3 are 2.
  const int count = static_cast<int>(std::min(rows, static_cast<UINT>(height - start)));
  const auto to = dib->over(static_cast<std::byte*>(bits), count);
  // Bottom up, first counts from the lowest row. With height 3, start 1 and count 2 the copy
  // begins at row 0 and takes the upper two rows; top down it would begin at row 1.
  raster::copy({to, raster::Region(to.area())}, to.area(), from,
               {0, dib->isBottomUp() ? height - start - count : start});
  return count;
}
