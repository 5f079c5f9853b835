#include "ui/util/controls/CPalette256.h"

#include <algorithm>
#include <array>

namespace kiv {

IMPLEMENT_DYNAMIC(CPalette256, CPalette)

void CPalette256::CreatePalette256(UINT bitmapId) {
  CBitmap bitmap;
  bitmap.Attach(LoadImageA(AfxGetResourceHandle(), MAKEINTRESOURCEA(bitmapId), IMAGE_BITMAP, 0, 0,
                           LR_CREATEDIBSECTION));
  CreatePalette256(bitmap);
}

void CPalette256::CreatePalette256(HBITMAP bitmap) {
  palette_.DeleteObject();
  if (!bitmap) return;
  constexpr WORD kColours = 256;
  std::array<RGBQUAD, kColours> table{};  // what the picture does not have is black
  CDC memory;
  memory.CreateCompatibleDC(nullptr);
  HGDIOBJ before = ::SelectObject(memory, bitmap);
  GetDIBColorTable(memory, 0, kColours, table.data());
  ::SelectObject(memory, before);

  // LOGPALETTE ends with the first of its entries.
  struct {
    WORD version = 0x300;
    WORD count = kColours;
    std::array<PALETTEENTRY, kColours> entries;
  } colours;
  static_assert(offsetof(LOGPALETTE, palPalEntry) == 2 * sizeof(WORD));
  std::ranges::transform(table, colours.entries.begin(), [](const RGBQUAD& colour) {
    return PALETTEENTRY{colour.rgbRed, colour.rgbGreen, colour.rgbBlue, 0};
  });
  palette_.CreatePalette(reinterpret_cast<const LOGPALETTE*>(&colours));
}

}  // namespace kiv
