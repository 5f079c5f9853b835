// Stands for programs of which only matters how they are started.

#include <windows.h>

#include "outside/script/TextFile.h"

int main() {
  kiv::TextFile("C:\\started.txt").append(GetCommandLineA());
  return 0;
}
