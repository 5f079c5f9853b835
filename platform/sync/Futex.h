#pragma once
#include <chrono>
#include <cstdint>

namespace platform {

/// Whether only threads of this process sleep on the word, or also others that have mapped it.
enum class Reach { kProcess, kComputer };

/// Sleeps while the word, of 32 bits, has this value, at most so long (max(): no limit). True when futexWake
/// has counted this thread among those it woke; false for any other reason or none: look again.
bool futexWait(const void* word, uint32_t value, std::chrono::nanoseconds limit,
               Reach reach = Reach::kProcess);

/// Wakes so many of its sleepers and tells how many there were. Only the address is used, so the word may be
/// gone already: waking whoever sleeps there now does no harm.
int futexWake(const void* word, int count, Reach reach = Reach::kProcess);

}  // namespace platform
