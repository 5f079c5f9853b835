/*
 * Decides for each datagram whether it arrives now, twice, later or not at all. `spoil` lines up
 * single cases, which go before the chances given to `set`; `pass` applies either and calls
 * `arrive` accordingly.
 */
#include "platform/devices/zez1dev/Weather.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace platform {

constexpr size_t kLatest = 2000;  // milliseconds: hosts still wait for the answer then

void Weather::set(int lost, int doubled, int late) {
  lost_ = lost;
  doubled_ = doubled;
  late_ = late;
}

void Weather::spoil(Kind kind, size_t lateness, std::optional<uint8_t> number) {
  spoilt_.push_back({kind, lateness, number});
}

void Weather::land(const Late& late) {
  // Emptied before the call, so that the timer and an earlier landing cannot both deliver it.
  if (late && *late) std::exchange(*late, nullptr)();
}

std::string Weather::pass(Kind kind, uint8_t number, const std::function<void()>& arrive) {
  // Chance keeps nothing for as long as a host waits, however slow this program is on a busy machine.
  if (kind == kQuestion) land(lateData_);
  if (kind == kData) land(held_[number]);
  // An entry without a number fits any datagram of its kind, and each entry is used up by one.
  auto spoilt = std::find_if(spoilt_.begin(), spoilt_.end(), [&](auto& one) {
    return one.kind == kind && one.number.value_or(number) == number;
  });
  const Late late = std::make_shared<std::function<void()>>(arrive);
  size_t lateness = 0;
  // With 10, 5 and 20, luck of 0 to 9 loses, 10 to 14 doubles, 15 to 34 delays, and the rest
  // passes. Without chances nothing is drawn, and 100 is beyond them all.
  int luck = lost_ + doubled_ + late_ ? static_cast<int>(chance_() % 100) : 100;
  if (spoilt != spoilt_.end()) {
    lateness = spoilt->lateness;
    spoilt_.erase(spoilt);
    if (!lateness) return "lost";
  } else if (luck < lost_) {
    return "lost";
  } else if (luck < lost_ + doubled_) {
    arrive();
    arrive();
    return "doubled";
  } else if (luck < lost_ + doubled_ + late_) {
    lateness = 1 + chance_() % kLatest;
    if (kind == kData) lateData_ = late;
  }
  if (!lateness) return arrive(), "";
  wasLate_ = true;
  // Has no timer: only the next data with this number bring it.
  if (lateness == kUntilRepeated)
    held_[number] = late;
  else
    loop_.after(static_cast<DWORD>(lateness), [late] { land(late); });
  return "late";
}

Weather::Kind Weather::kindIn(const std::string& text) {
  if (text == "data") return kData;
  if (text == "acknowledgement") return kAcknowledgement;
  if (text == "status") return kStatus;
  if (text == "close") return kClose;
  throw std::invalid_argument("it needs data, acknowledgement, status or close");
}

}  // namespace platform
