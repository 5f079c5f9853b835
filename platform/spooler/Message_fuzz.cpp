#include <cstdlib>

#include "platform/spooler/Spooler.h"

// Whatever is taken for a job must say the same when it is written again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace platform;
  std::string_view given(reinterpret_cast<const char*>(bytes), size);
  MessageReader message(given);
  JobRecord job = JobRecord::read(message);
  if (!message.isWhole()) return 0;
  Message once, twice;
  job.addTo(once);
  MessageReader again(once.bytes());
  JobRecord::read(again).addTo(twice);
  if (!again.isWhole() || !again.isAtEnd() || once.bytes() != twice.bytes()) abort();
  return 0;
}
