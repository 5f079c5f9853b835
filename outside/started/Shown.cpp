#include "outside/started/Shown.h"

#include <winuser.h>

#include <cstdlib>

#include "outside/script/TextFile.h"

namespace kiv {

// Tests have none: WINSCREEN says so whatever DISPLAY may be.
static bool hasDisplay() {
  const char* screen = std::getenv("WINSCREEN");
  return screen ? std::string_view(screen) == "x11" : std::getenv("DISPLAY") != nullptr;
}

void show(const char* title, const char* file, const std::string& line, const std::string& text) {
  TextFile(file).append(line);
  if (hasDisplay()) MessageBoxA(nullptr, text.c_str(), title, MB_OK | MB_ICONINFORMATION);
}

std::string joinArguments(int count, char** words) {
  std::string joined;
  for (int i = 1; i < count; ++i) joined += (i > 1 ? "|" : "") + std::string(words[i]);
  return joined;
}

}  // namespace kiv
