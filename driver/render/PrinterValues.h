#pragma once
#include <algorithm>
#include <array>

#include "driver/PageSetup.h"
#include "driver/settings/Alignment.h"

namespace kiv {

/// What a printer's status and maintenance programs have written down about it.
struct PrinterValues {
  PrinterValues(const DriverDevMode& settings, HANDLE printer);

  /// Otherwise nobody has ever set it up, or the computer has to start again before.
  bool isSetUp = false;
  std::array<Cartridge, 2> cartridges = {};
  /// The kind of paper that the sensors found, 0 when none did: in the second tray, and in all others.
  int secondMedia = 0, media = 0;
  int selectedTray = 0;
  bool detectsEdges = false;
  /// A document is rather finished with the colour cartridge than not at all.
  bool completesInColour = false;
  std::array<Alignment, 13> alignments = {};
  std::string serialNumber;
  DWORD baseId = 0;
};

/// Where the engine finds what it knows about colours: the printer's own choice, or what suits the user's country.
std::string findColourLibrary(const DriverDevMode& settings, HANDLE printer);

}  // namespace kiv
