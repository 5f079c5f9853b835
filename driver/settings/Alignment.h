#pragma once
#include <windows.h>

#include <array>

#include "driver/settings/PrinterKey.h"

namespace kiv {

/// Ids of cartridges come in families.
enum class Cartridge { kNone, kBlack, kPhoto, kColour, kOtherColour };
Cartridge getCartridge(DWORD id);

/// The cartridges in both holders; the usual ones until the printer's programs have written them down.
std::array<Cartridge, 2> readCartridges(PrinterKey& key);

/// How a cartridge's nozzles have to be corrected, as a person or the printer has measured it.
struct Alignment {
  int item;      // its number for the print engine
  size_t place;  // among the numbers of kSetAlignment
  int value;
};
/// In the order in which the print engine wants them. Each cartridge has values of its own.
std::array<Alignment, 13> readAlignments(PrinterKey& key, const std::array<Cartridge, 2>& cartridges);

}  // namespace kiv
