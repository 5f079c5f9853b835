/*
 * Turns the cartridge ids of a status record into a name and a picture for the windows, and
 * adjusts the record itself. The name comes from a table of exact ids and the picture from the
 * kind tests of CGUIInkDisplay, so each is found without the other. correctCartridges marks a
 * misplaced cartridge with kWrongCartridge, which has a row in the table and therefore counts as
 * known.
 */
#include "ui/status/centre/Cartridges.h"

#include <algorithm>

#include "ui/status/centre/StatusLibrary.h"
#include "ui/status/resources/pages.h"
#include "ui/util/controls/CGUIInkDisplay.h"

namespace kiv {
namespace {

const struct {
  std::initializer_list<DWORD> ids;
  UINT name;
} kNames[] = {
    {{0x30, 0x31, 0x3F}, IDS_BLACK_CARTRIDGE},       {{0x32}, IDS_LARGE_BLACK_CARTRIDGE},
    {{0x50, 0x51, 0x5F}, IDS_COLOUR_CARTRIDGE},      {{0x52}, IDS_LARGE_COLOUR_CARTRIDGE},
    {{0x70, 0x71, 0x72, 0x7F}, IDS_PHOTO_CARTRIDGE}, {{0x80, 0x81, 0x82, 0x8F}, IDS_ALTERNATE_CARTRIDGE},
    {{kWrongCartridge}, IDS_WRONG_CARTRIDGE},
};

}  // namespace

UINT GetCartridgeBitmapID(int id) {
  const CGUIInkDisplay kinds;
  return kinds.IsItBlack(id)    ? IDB_BLACK_CARTRIDGE
         : kinds.IsItKCM(id)    ? IDB_PHOTO_CARTRIDGE
         : kinds.IsItALTCMY(id) ? IDB_ALTERNATE_CARTRIDGE
         : kinds.IsItCMY(id)    ? IDB_COLOUR_CARTRIDGE
                                : IDB_UNKNOWN_CARTRIDGE;
}

CartridgeLook getCartridgeLook(DWORD id, int place) {
  if (id == kNoCartridge)
    return {IDS_NO_CARTRIDGE, place ? UINT{IDB_NO_CARTRIDGE_2} : IDB_NO_CARTRIDGE_1, true};
  const UINT picture = GetCartridgeBitmapID(static_cast<int>(id));
  for (const auto& row : kNames)
    if (std::ranges::find(row.ids, id) != row.ids.end()) return {row.name, picture, true};
  // An id without a row shares its name with kWrongCartridge; only isKnown tells the two apart.
  return {IDS_WRONG_CARTRIDGE, picture, false};
}

void correctCartridges(INKINFO& ink) {
  if (ink.InkStyle < INKINFO::kTwoCartridges) return;
  const CGUIInkDisplay kinds;
  const DWORD format = shared().product.getNumber("IDO_PRINTHEADFORMAT");
  if (ink.iChangedCartCount1) ink.iLogCartID1 = ink.iPhysCartID1;
  // Above kTwoCartridges only the first place is updated, and the format is not looked at.
  if (ink.InkStyle > INKINFO::kTwoCartridges) return;
  if (ink.iChangedCartCount2) ink.iLogCartID2 = ink.iPhysCartID2;

  // Read after the physical ids were taken over, so a cartridge just put in is judged too. With
  // format 1 a black one in the first place becomes kWrongCartridge, with format 2 it stays; a
  // colour one in the second is refused by both.
  const int first = static_cast<int>(ink.iLogCartID1), second = static_cast<int>(ink.iLogCartID2);
  if (format == 1 && (kinds.IsItBlack(first) || kinds.IsItKCM(first))) ink.iLogCartID1 = kWrongCartridge;
  if ((format == 1 || format == 2) && kinds.IsItCMY(second)) ink.iLogCartID2 = kWrongCartridge;
}

}  // namespace kiv
