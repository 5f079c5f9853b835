#include "outside/started/Shown.h"

#include <winbase.h>
#include <winuser.h>

#include <cstdlib>

#include "outside/script/TextFile.h"

namespace kiv {
namespace {

// Tests have none: WINSCREEN says so whatever DISPLAY may be.
bool hasDisplay() {
  const char* screen = std::getenv("WINSCREEN");
  return screen ? std::string_view(screen) == "x11" : std::getenv("DISPLAY") != nullptr;
}

/// An owner for the one window of that name that a person needs at a display: the last one gives way, also when several
/// begin at once. One that hangs, or that another account has there, is left alone after a while.
HWND takePlace(std::string name) {
  constexpr int kMostTries = 20;
  constexpr DWORD kMoment = 100;
  if (const char* display = std::getenv("DISPLAY")) name += std::string(" at ") + display;
  const HANDLE place = CreateMutexA(nullptr, FALSE, name.c_str());  // free again when this program ends
  int tries = 0;
  do {
    if (const HWND last = FindWindowA("Static", name.c_str())) PostMessageA(last, WM_CLOSE, 0, 0);
  } while (WaitForSingleObject(place, kMoment) == WAIT_TIMEOUT && ++tries < kMostTries);
  return CreateWindowExA(0, "Static", name.c_str(), WS_POPUP, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
}

}  // namespace

void show(const char* title, const char* file, const std::string& line, const std::string& text) {
  TextFile(file).append(line);
  if (hasDisplay()) MessageBoxA(takePlace(title), text.c_str(), title, MB_OK | MB_ICONINFORMATION);
}

std::string joinArguments(int count, char** words) {
  std::string joined;
  for (int i = 1; i < count; ++i) joined += (i > 1 ? "|" : "") + std::string(words[i]);
  return joined;
}

}  // namespace kiv
