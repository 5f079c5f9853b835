#pragma once
#include <array>
#include <cstdint>
#include <string>

namespace platform {

/// What a printer's ink, cartridges and trays are like, and what is wrong with it.
struct Supplies {
  static constexpr uint8_t kNoInk = 0xFF;

  uint8_t style = 0;  // 1 tanks, 2 two cartridges, 3 one; 0 when it does not tell
  std::array<uint8_t, 7> levels = {100, 100, 100, 100, kNoInk, kNoInk, kNoInk};  // in per cent
  std::array<uint8_t, 2> cartridges = {0x50, 0x30}, areChanged = {}, media = {};
  std::string trouble = std::string(2, '\0');

  // These throw std::invalid_argument for what cannot be.

  /// From the first one on: "70 40".
  void setLevels(const std::string& text);
  /// Somebody puts in another one, which is full.
  void exchange(size_t cartridge, const std::string& id);
  /// As the printer reports it: "80 02".
  void setTrouble(const std::string& bytes);

  void use(size_t percent);
  /// How hosts read of them; empty when it does not tell.
  std::string record() const;
};

}  // namespace platform
