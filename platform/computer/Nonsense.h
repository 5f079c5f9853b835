#pragma once
// For tests: a process that says whatever it likes to others.

#include <cstdint>
#include <string>
#include <vector>

namespace platform {

/// A number below the end.
uint32_t dice(uint32_t end);
/// So many numbers of 32 bits; half of them are small ones, as they stand in messages.
std::string nonsense(size_t numbers);

/// Says so many things to the server of a class, on a line of its own each. False when it is no longer there.
bool talkNonsense(const std::string& className, int rounds);

/// Calls the methods of another process's object, which has so many, with arguments that are nearly right: its stubs
/// and the object itself have to bear them. Answers how many calls were let through; -1 when the process has gone.
int callWithNonsense(void* proxy, uint32_t methods, int rounds, const std::vector<uint32_t>& likelyNumbers);

}  // namespace platform
