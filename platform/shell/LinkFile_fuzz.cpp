#include "platform/shell/LinkFile.h"

#include <cstdlib>

// Whatever is taken for a link must say the same when it is written again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using platform::LinkFile;
  auto link = LinkFile::parse({reinterpret_cast<const char*>(bytes), size});
  if (link && LinkFile::parse(link->bytes()) != link) abort();
  return 0;
}
