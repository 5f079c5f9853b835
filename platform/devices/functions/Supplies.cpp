#include "platform/devices/functions/Supplies.h"

#include <algorithm>
#include <span>
#include <sstream>
#include <stdexcept>

#include "platform/computer/Bytes.h"
#include "platform/devices/functions/Commands.h"

namespace platform {
namespace {

/// The inks that a cartridge has; its id begins with its kind.
std::span<uint8_t> inksOf(Supplies& supplies, uint8_t cartridge) {
  std::span levels(supplies.levels);
  switch (cartridge >> 4) {
    case 3:
      return levels.first(1);
    case 5:
    case 8:
      return levels.subspan(1, 3);
    case 7:
      return levels.last(3);
    default:
      return {};
  }
}

}  // namespace

void Supplies::setLevels(const std::string& text) {
  std::istringstream words(text);
  auto changed = levels;
  auto level = changed.begin();
  for (std::string word; words >> word; ++level) {
    if (level == changed.end()) throw std::invalid_argument("it has seven inks at most");
    const size_t percent = numberIn(word);
    if (percent > 100 && percent != kNoInk)
      throw std::invalid_argument("ink is 0 to 100 per cent, or 255 for none");
    *level = static_cast<uint8_t>(percent);
  }
  levels = changed;
}

void Supplies::exchange(size_t cartridge, const std::string& id) {
  const std::string byte = bytesOf(id);
  if (cartridge < 1 || cartridge > cartridges.size() || byte.size() != 1)
    throw std::invalid_argument("cartridge 1 or 2, and its id: 50 colour, 30 black, 70 photo, 20 none");
  uint8_t& place = cartridges[cartridge - 1];
  std::ranges::fill(inksOf(*this, place), kNoInk);
  place = static_cast<uint8_t>(byte[0]);
  std::ranges::fill(inksOf(*this, place), 100);
  areChanged[cartridge - 1] = 1;
}

void Supplies::setTrouble(const std::string& bytes) {
  const std::string reported = bytesOf(bytes);
  if (reported.size() != trouble.size()) throw std::invalid_argument("trouble has two bytes: 80 02");
  trouble = reported;
}

void Supplies::use(size_t percent) {
  for (uint8_t& level : levels)
    if (level != kNoInk) level = static_cast<uint8_t>(level - std::min<size_t>(level, percent));
}

std::string Supplies::record() const {
  if (!style) return {};
  std::string record = bytesOf("00 20 0E") + static_cast<char>(style);
  for (std::span<const uint8_t> part :
       {std::span<const uint8_t>(levels), {cartridges}, {areChanged}, {media}})
    record.append(part.begin(), part.end());
  return record;
}

}  // namespace platform
