#include "ui/prefs/layout/PagesPicture.h"

namespace kiv {

UINT getPagesPicture(LONG pages, bool isPortrait, bool hasBorders) {
  constexpr struct {
    LONG pages;
    UINT landscape[2], portrait[2];  // without borders, with them
  } kPictures[] = {{2, {5142, 5127}, {5135, 5136}},
                   {3, {5128, 5129}, {5137, 5138}},
                   {4, {5130, 5131}, {5139, 5141}},
                   {8, {5132, 5133}, {5140, 5143}}};
  for (const auto& row : kPictures)
    if (row.pages == pages) return (isPortrait ? row.portrait : row.landscape)[hasBorders];
  return 0;
}

}  // namespace kiv
