#include "platform/programs/cable/HidReport.h"

#include <cstdint>
#include <cstdlib>

// Whatever is plugged in describes itself, and nobody keeps more room for its reports than the largest could need.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  const platform::HidReport report({reinterpret_cast<const char*>(bytes), size});
  if (report.size == 0 || report.size > 0xFFFF) abort();
  return 0;
}
