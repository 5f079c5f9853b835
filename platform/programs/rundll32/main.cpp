// rundll32 SETUPAPI.DLL,InstallHinfSection SECTION MODE PATH
//
// Does what that section of an INF file says, see InfInstaller.h. The path is the rest of the line, with blanks or
// without. The mode tells when to restart the computer, which nothing here needs. The exit code is 0 only when
// everything has worked.

#include <cstdio>

#include "platform/programs/rundll32/InfInstaller.h"
#include "platform/text/CodePage.h"

int main(int count, char** words) {
  constexpr int kPath = 4;
  if (count <= kPath || platform::foldCase(words[1]) != "setupapi.dll,installhinfsection") {
    fputs("rundll32 SETUPAPI.DLL,InstallHinfSection SECTION MODE PATH\n", stderr);
    return 1;
  }
  std::string path = words[kPath];
  for (int i = kPath + 1; i < count; ++i) path += std::string(" ") + words[i];
  try {
    InfInstaller(path).run(words[2]);
    return 0;
  } catch (const std::exception& error) {
    fprintf(stderr, "rundll32: %s: %s\n", path.c_str(), error.what());
    return 1;
  }
}
