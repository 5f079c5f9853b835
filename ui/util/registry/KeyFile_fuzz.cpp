// A file of registry keys that is taken for whole can be written again, byte for byte.

#include <cstdlib>

#include "ui/util/registry/KeyFile.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace kiv;
  const Data file(bytes, size);
  if (auto keys = KeyFile::parse(file)) {
    const Data again = keys->bytes();
    if (again.size() != size || !again.beginsWith(file)) abort();
  }
  return 0;
}
