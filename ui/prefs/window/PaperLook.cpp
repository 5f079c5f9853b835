#include "ui/prefs/window/PaperLook.h"

#include <algorithm>

#include "driver/settings/PaperTable.h"

namespace kiv {
namespace {

struct Row {
  LONG size;
  PaperLook look;
};

/// What the driver's table does not have, or has otherwise. 0 is as it has it.
constexpr Row kPapers[] = {
    // Photo papers, which the driver draws upright alone.
    {302, {0, 5375, 5374}},
    {303, {0, 5372, 5371}},
    {306, {0, 5375, 5374}},
    {307, {0, 5372, 5371}},
    // Of older printers: the driver does not know them.
    {291, {426, 5362, 5362}},
    {292, {428, 5359, 5359}},
    {293, {430, 5360, 5360}},
};

}  // namespace

PaperLook PaperLook::get(LONG size) {
  const Row* row = std::ranges::find(kPapers, size, &Row::size);
  PaperLook look = row == std::end(kPapers) ? PaperLook{} : row->look;
  const int code = static_cast<int>(size);
  if (!look.name) look.name = static_cast<UINT>(Paper::get(code).name);
  if (const Paper* paper = look.portrait ? nullptr : Paper::find(code)) {
    look.portrait = static_cast<UINT>(paper->portraitPicture);
    look.landscape = static_cast<UINT>(paper->landscapePicture);
  }
  return look;
}

}  // namespace kiv
