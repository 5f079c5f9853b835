#include <cstdlib>

#include "platform/spooler/Spooler.h"

// Whatever is taken for a job must say the same when it is written again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace platform;
  std::string_view given(reinterpret_cast<const char*>(bytes), size);
  MessageReader message(given);
  auto job = message.read<JobRecord>();
  if (!message.isWhole()) return 0;
  Message once, twice;
  once.add(job);
  MessageReader again(once.bytes());
  twice.add(again.read<JobRecord>());
  if (!again.isWhole() || !again.isAtEnd() || once.bytes() != twice.bytes()) abort();
  return 0;
}
