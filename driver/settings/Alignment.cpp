/*
 * Translates numbers from the printer's key for the print engine. readCartridges() turns the ids
 * of both holders into families through getCartridge(), and readAlignments() uses that pair to
 * choose which of a row's three names it reads.
 */
#include "driver/settings/Alignment.h"

#include <algorithm>
#include <iterator>

namespace kiv {
namespace {

/// The value's name in the printer's key: with a photo cartridge in the second holder, with the other colour cartridge
/// in the first, and with all others.
struct Row {
  constexpr Row(int item, size_t place, const char* name) : Row(item, place, name, name, name) {}
  constexpr Row(int item, size_t place, const char* photo, const char* otherColour, const char* usual)
      : item(item), place(place), photo(photo), otherColour(otherColour), usual(usual) {}

  int item;
  size_t place;
  const char *photo, *otherColour, *usual;
};
// The order of the rows is that of the answer, while `place` is independent of it: item 4 has
// place 3 and item 5 has place 2. Where a name is null, nothing is read and the value is 0.
constexpr Row kRows[] = {
    {1, 0, "AlignG", "AlignK", "AlignA"},
    {3, 1, "AlignH", "AlignL", "AlignB"},
    {4, 3, "AlignD"},
    {5, 2, "AlignS", "AlignC", "AlignC"},
    {6, 5, "AlignF", "AlignM", "AlignF"},
    {7, 4, "AlignP", nullptr, "AlignE"},
    {12, 6, "AlignI"},
    {13, 7, "AlignN"},
    {14, 8, "AlignO"},
    {15, 9, "AlignQ"},
    {16, 10, "AlignR"},
    {9, 11, "BlackSkewAdjustment"},
    {11, 12, "BlackSkewActivatorPattern"},
};

}  // namespace

Cartridge getCartridge(DWORD id) {
  constexpr DWORD kMembers[] = {0, 1, 2, 0xF};
  // The low digit is checked first: 0x51 goes on and is colour, 0x53 is nothing. 0x10 and 0x20
  // pass here, but have no family below.
  if (std::ranges::find(kMembers, id & 0xF) == std::end(kMembers)) return Cartridge::kNone;
  switch (id & ~0xFu) {
    case 0x30:
      return Cartridge::kBlack;
    case 0x50:
      return Cartridge::kColour;
    case 0x70:
      return Cartridge::kPhoto;
    case 0x80:
      return Cartridge::kOtherColour;
    default:
      return Cartridge::kNone;
  }
}

std::array<Cartridge, 2> readCartridges(PrinterKey& key) {
  return {getCartridge(key.getNumber(PrinterKey::kCartridge1, kUsualCartridges[0])),
          getCartridge(key.getNumber(PrinterKey::kCartridge2, kUsualCartridges[1]))};
}

std::array<Alignment, 13> readAlignments(PrinterKey& key, const std::array<Cartridge, 2>& cartridges) {
  std::array<Alignment, std::size(kRows)> all;
  std::ranges::transform(kRows, all.begin(), [&](const Row& row) -> Alignment {
    // The photo cartridge is looked for first, so it decides even when the other colour cartridge
    // is in the first holder.
    const char* name = cartridges[1] == Cartridge::kPhoto         ? row.photo
                       : cartridges[0] == Cartridge::kOtherColour ? row.otherColour
                                                                  : row.usual;
    return {row.item, row.place, name ? static_cast<int>(key.getNumber(name)) : 0};
  });
  return all;
}

}  // namespace kiv
