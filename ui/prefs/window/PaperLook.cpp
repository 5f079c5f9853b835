#include "ui/prefs/window/PaperLook.h"

#include <algorithm>

#include "driver/settings/PaperTable.h"

namespace kiv {
namespace {

struct Row {
  LONG size;
  PaperLook look;
};

/// Without pictures here a paper has those of the driver's table.
constexpr Row kPapers[] = {
    {1, {349}},
    {5, {350}},
    {6, {357}},
    {7, {351}},
    {9, {354}},
    {11, {356}},
    {13, {355}},
    {19, {361}},
    {20, {362}},
    {27, {363}},
    {28, {364}},
    {31, {365}},
    {34, {355}},
    {37, {366}},
    {38, {360}},
    {256, {73}},
    {257, {352}},
    {258, {353}},
    {264, {367}},
    {266, {358}},
    {271, {471}},
    {274, {114}},
    {275, {115}},
    {284, {404}},
    {285, {406}},
    {286, {408}},
    {287, {411}},
    {288, {412}},
    {289, {414}},
    {290, {416}},
    {294, {454}},
    {295, {456}},
    {296, {463}},
    {297, {465}},
    {298, {467}},
    {299, {469}},
    {300, {359}},
    {301, {473}},
    {304, {479}},
    {305, {481}},
    {308, {541}},
    // Photo papers, which the driver draws upright alone.
    {302, {475, 5375, 5374}},
    {303, {477, 5372, 5371}},
    {306, {498, 5375, 5374}},
    {307, {499, 5372, 5371}},
    // Of older printers: the driver does not know them.
    {291, {426, 5362, 5362}},
    {292, {428, 5359, 5359}},
    {293, {430, 5360, 5360}},
};

}  // namespace

PaperLook PaperLook::get(LONG size) {
  const Row* row = std::ranges::find(kPapers, size, &Row::size);
  if (row == std::end(kPapers)) return {349};
  PaperLook look = row->look;
  if (const Paper* paper = look.portrait ? nullptr : Paper::find(static_cast<int>(size))) {
    look.portrait = static_cast<UINT>(paper->portraitPicture);
    look.landscape = static_cast<UINT>(paper->landscapePicture);
  }
  return look;
}

}  // namespace kiv
