#pragma once
#include <windows.h>

#include <array>

#include "driver/settings/PrinterKey.h"

namespace kiv {

/// Ids of cartridges come in families, 0x30 black, 0x50 colour, 0x70 photo and 0x80 the other colour. In each there are
/// 0 the plain one, 1 one with less ink, 2 one with more, and F any.
///
/// A new family is one word here and one case in getCartridge. driver/render/EngineSettings.cpp tells the print
/// engine of it, ui/util/controls/CGUIInkDisplay.cpp shows its ink, and ui/status/centre/Cartridges.cpp has its name
/// and picture.
enum class Cartridge { kNone, kBlack, kPhoto, kColour, kOtherColour };
Cartridge getCartridge(DWORD id);
/// These two are no cartridges.
constexpr DWORD kWrongCartridge = 0x10, kNoCartridge = 0x20;
/// What is in the holders as long as nobody knows better.
constexpr DWORD kUsualCartridges[] = {0x50, 0x30};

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
