#include <cstdlib>

#include "platform/programs/regedit/RegistryText.h"

// Whatever is taken as a registration file must survive being written and read again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  try {
    std::string once = formatRegistryText(parseRegistryText({reinterpret_cast<const char*>(bytes), size}));
    if (formatRegistryText(parseRegistryText(once)) != once) abort();
  } catch (const std::runtime_error&) {
  }
  return 0;
}
