#pragma once
#include <chrono>
#include <cstdint>

namespace platform {

/// Whether only threads of this process sleep on the word, or also others that have mapped it.
enum class Reach { kProcess, kComputer };

/// Sleeps while the word, of 32 bits, has this value, at most so long (max(): no limit). May return at any
/// time without a reason: look again.
void futexWait(const void* word, uint32_t value, std::chrono::nanoseconds limit,
               Reach reach = Reach::kProcess);

/// Wakes so many of its sleepers. Only the address is used, so the word may be gone already: waking whoever
/// sleeps there now does no harm.
void futexWake(const void* word, int count, Reach reach = Reach::kProcess);

}  // namespace platform
