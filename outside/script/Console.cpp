#include "outside/script/Console.h"

#include <wincon.h>

#include <algorithm>
#include <cstdio>

#include "outside/script/TextFile.h"

namespace kiv::console {

bool isThere() {
  // A window would show also in a program that was started without a console.
  AttachConsole(ATTACH_PARENT_PROCESS);
  DWORD mode;
  return GetConsoleMode(GetStdHandle(STD_INPUT_HANDLE), &mode);
}

void say(const std::string& line) {
  puts(line.c_str());
  fflush(stdout);
}

std::optional<std::vector<std::string>> ask() {
  fputs("> ", stdout);
  fflush(stdout);
  char line[4096];
  DWORD size;
  if (!ReadConsoleA(GetStdHandle(STD_INPUT_HANDLE), line, sizeof line, &size, nullptr) || size == 0)
    return std::nullopt;
  return splitWords(std::string(line, size));
}

std::string printable(std::string text) {
  std::ranges::replace_if(
      text, [](unsigned char c) { return c < ' ' || c > '~'; }, '?');
  return text.empty() ? "-" : text;
}

}  // namespace kiv::console
