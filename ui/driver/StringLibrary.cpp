/*
 * Holds the one library of texts and resources that the whole driver shares, and reads from it.
 * Everything else here counts on load() having succeeded and on unload() not having run yet.
 */
#include "ui/driver/StringLibrary.h"

#include <winuser.h>

#include <cstring>

#include "driver/settings/DriverFiles.h"
#include "framework/libraries/findData.h"

namespace kiv {

static OutsideLibrary library;

bool StringLibrary::load() {
  constexpr size_t kLongest = 128;
  const std::string path = DriverFiles::own().path("STRN.DLL");
  // A longer path is not even tried, and `library` stays as it was.
  if (path.size() <= kLongest) library = OutsideLibrary(path.c_str());
  return static_cast<bool>(library);
}

void StringLibrary::unload() {
  library = {};
}

HMODULE StringLibrary::handle() {
  return library.handle();
}

std::string StringLibrary::getText(UINT id) {
  // Stays empty when there is no such text; a longer one is cut at 511 characters.
  char text[512] = "";
  LoadStringA(library.handle(), id, text, sizeof text);
  return text;
}

std::string StringLibrary::getText(UINT id, const std::string& name) {
  std::string text = getText(id);
  // Only the first "%s" is replaced, and as plain text: a percent sign in the name does no harm.
  if (const size_t place = text.find("%s"); place != text.npos) text.replace(place, 2, name);
  return text;
}

WORD StringLibrary::getNumber(int id, WORD otherwise) {
  const auto data = findData(library.handle(), MAKEINTRESOURCEA(id));
  if (data && data->size() >= sizeof otherwise) std::memcpy(&otherwise, data->data(), sizeof otherwise);
  return otherwise;
}

}  // namespace kiv
