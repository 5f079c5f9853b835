#include "ui/prefs/window/PaperLook.h"

#include <algorithm>

#include "driver/settings/PaperTable.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {
namespace {

struct Row {
  LONG size;
  PaperLook look;
};

/// What the driver's table does not have, or has otherwise. 0 is as it has it.
constexpr Row kPapers[] = {
    // Borderless paper, whose layout says so already.
    {kLetterBorderless, {TXT_BORDERLESS_LETTER, 0, 0}},
    {308, {TXT_BORDERLESS_LEGAL, 0, 0}},
    {kA4Borderless, {TXT_BORDERLESS_A4, 0, 0}},
    {298, {TXT_BORDERLESS_A5, 0, 0}},
    {299, {TXT_BORDERLESS_A6, 0, 0}},
    {271, {TXT_BORDERLESS_HAGAKI, 0, 0}},
    {kPhotoBorderless, {TXT_BORDERLESS_4_BY_6, 0, 0}},
    {304, {TXT_BORDERLESS_L, 0, 0}},
    {305, {TXT_BORDERLESS_2L, 0, 0}},
    // Photo papers, which the driver draws upright alone.
    {302, {TXT_BORDERLESS_3_BY_5, PIC_L_PORTRAIT, PIC_L_LANDSCAPE}},
    {303, {TXT_BORDERLESS_5_BY_7, PIC_2L_PORTRAIT, PIC_2L_LANDSCAPE}},
    {306, {0, PIC_L_PORTRAIT, PIC_L_LANDSCAPE}},
    {307, {0, PIC_2L_PORTRAIT, PIC_2L_LANDSCAPE}},
    // Of older printers: the driver does not know them.
    {291, {TXT_OLD_PHOTO_PAPER_1, PIC_OLD_PHOTO_PAPER_1, PIC_OLD_PHOTO_PAPER_1}},
    {292, {TXT_OLD_PHOTO_PAPER_2, PIC_OLD_PHOTO_PAPER_2, PIC_OLD_PHOTO_PAPER_2}},
    {293, {TXT_OLD_PHOTO_PAPER_3, PIC_OLD_PHOTO_PAPER_3, PIC_OLD_PHOTO_PAPER_3}},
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
