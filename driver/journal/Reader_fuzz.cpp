#include "driver/journal/Reader.h"

// Whatever any user may queue as a journal.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using kiv::journal::Reader;
  try {
    const Reader reader({reinterpret_cast<const char*>(bytes), size});
    for (const Reader::Page& page : reader.pages()) {
      reader.settings(page);
      reader.drawing(page);
    }
  } catch (const Reader::Damaged&) {
  }
  return 0;
}
