#include "transports/zez1/connections/Zez1Strays.h"

#include <algorithm>
#include <utility>

#include "protocols/bytes/ByteReader.h"

namespace kiv {

void Zez1Strays::add(BYTE number, const Data& chunk, DWORD sent) {
  CriticalSectionLock lock(lock_);
  strays_.push_back({number, chunk, sent});
}

void Zez1Strays::noteSent(BYTE number, const Data& chunk) {
  CriticalSectionLock lock(lock_);
  if (chunk.size() == 0) {
    ++tallies_[static_cast<BYTE>(number - 1)].due;
    return;
  }
  std::erase_if(strays_, [](const Stray& stray) { return GetTickCount() - stray.sent > kLifetime; });
  tallies_[number].isContested = std::ranges::any_of(strays_, [&](const Stray& stray) {
    return stray.number == number && textOf(stray.chunk) != textOf(chunk);
  });
  // From now on the device may take a stray with the next number, before anything else is sent under it.
  tallies_[static_cast<BYTE>(number + 1)] = {};
}

void Zez1Strays::noteAcknowledgement(BYTE number) {
  CriticalSectionLock lock(lock_);
  Tally& tally = tallies_[number];
  if (tally.due > 0) {
    --tally.due;
    return;
  }
  hasEchoes_ = true;
  if (tally.isContested) isAlarmed_ = true;
}

bool Zez1Strays::isDenialDoubtful(BYTE number) {
  CriticalSectionLock lock(lock_);
  return hasEchoes_ || tallies_[static_cast<BYTE>(number - 1)].due > 0;
}

void Zez1Strays::noteUnheard(BYTE number) {
  CriticalSectionLock lock(lock_);
  if (tallies_[number].isContested) isAlarmed_ = true;
}

void Zez1Strays::restart() {
  CriticalSectionLock lock(lock_);
  tallies_.fill({});
}

void Zez1Strays::raiseAlarm() {
  CriticalSectionLock lock(lock_);
  isAlarmed_ = true;
}

bool Zez1Strays::takeAlarm() {
  CriticalSectionLock lock(lock_);
  return std::exchange(isAlarmed_, false);
}

}  // namespace kiv
