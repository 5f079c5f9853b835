// The help program. Others take the hand out of its file that they show over links.

#include <windows.h>

#include <cstring>

#include "outside/started/Shown.h"

/// The name of a help file is the rest of the command line, with its blanks: nobody quotes it.
static const char* argumentsOf(const char* line) {
  const char* end = std::strchr(*line == '"' ? line + 1 : line, *line == '"' ? '"' : ' ');
  if (!end) return "";
  return end + 1 + std::strspn(end + 1, " ");
}

int main() {
  kiv::show("Help", "C:\\help.txt", argumentsOf(GetCommandLineA()));
  return 0;
}
