/*
 * Looks up the picture for a page count, the direction of the sheet and the borders in one table.
 */
#include "ui/prefs/layout/PagesPicture.h"
#include "ui/prefs/resources/pictures.h"

namespace kiv {

UINT getPagesPicture(LONG pages, bool isPortrait, bool hasBorders) {
  constexpr struct {
    LONG pages;
    UINT landscape[2], portrait[2];  // without borders, with them
  } kPictures[] = {
      {2, {PIC_2_PAGES_LANDSCAPE, PIC_2_PAGES_LANDSCAPE_FRAMED}, {PIC_2_PAGES, PIC_2_PAGES_FRAMED}},
      {3, {PIC_3_PAGES_LANDSCAPE, PIC_3_PAGES_LANDSCAPE_FRAMED}, {PIC_3_PAGES, PIC_3_PAGES_FRAMED}},
      {4, {PIC_4_PAGES_LANDSCAPE, PIC_4_PAGES_LANDSCAPE_FRAMED}, {PIC_4_PAGES, PIC_4_PAGES_FRAMED}},
      {8, {PIC_8_PAGES_LANDSCAPE, PIC_8_PAGES_LANDSCAPE_FRAMED}, {PIC_8_PAGES, PIC_8_PAGES_FRAMED}}};
  // hasBorders serves as the index, false as 0 and true as 1: 4 pages, portrait, with borders give
  // PIC_4_PAGES_FRAMED.
  for (const auto& row : kPictures)
    if (row.pages == pages) return (isPortrait ? row.portrait : row.landscape)[hasBorders];
  return 0;
}

}  // namespace kiv
