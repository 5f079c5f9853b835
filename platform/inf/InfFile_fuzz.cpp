#include "platform/inf/InfFile.h"

#include <cstdlib>

using namespace platform;

// Whatever is taken as such a file, each of its lines must say the same when it is written out and read again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  try {
    InfFile file({reinterpret_cast<const char*>(bytes), size});
    for (UINT line = 0; file.hasLine(line); ++line) {
      std::string once = file.wholeText(line);
      if (once.empty() || once.size() > InfFile::kLongestText || once.find('%') != once.npos) continue;
      InfFile again("[a]\nkey=" + once);
      if (again.wholeText(0) != once || again.fieldCount(0) != file.fieldCount(line)) abort();
    }
  } catch (const InfError&) {
  }
  return 0;
}
