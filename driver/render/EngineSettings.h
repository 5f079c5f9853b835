#pragma once
#include <vector>

#include "driver/render/PrinterValues.h"

namespace kiv {

/// One thing that the print engine is told before a page: the name of its function, and what that gets behind the
/// engine.
struct EngineSetting {
  const char* function;
  std::vector<int> values;

  bool operator==(const EngineSetting& other) const {
    return std::string_view(function) == other.function && values == other.values;
  }
};

/// Which cartridges a page is printed with. Without any of use there is nothing to print with.
enum class Inks { kNone = 0, kBlack = 1, kColour = 3, kBlackAndColour = 4, kPhotoAndColour = 6 };

/// A page as the print engine takes it: always upright, so landscape pages are turned.
struct EnginePage {
  Inks inks;
  std::vector<EngineSetting> settings;  // in the engine's order
};

/// Tray and media of a page whose settings leave them to the printer.
void chooseTrayAndMedia(PageSetup& setup, const PrinterValues& printer);

/// Tray and media are chosen.
EnginePage describePage(const PageSetup& setup, const PrinterValues& printer);

}  // namespace kiv
