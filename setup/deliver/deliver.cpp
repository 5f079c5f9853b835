// deliver [PART...]     puts the product on this computer, as it was built, and registers it
//
// Without a name it is the part "system"; setup/Installation.h says which others there are.

#include <cstdio>
#include <exception>

#include "setup/Installation.h"

int main(int count, char** words) try {
  const std::vector<std::string> parts(words + 1, words + count);
  kiv::installProduct(parts.empty() ? std::vector<std::string>{"system"} : parts);
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "deliver: %s\n", error.what());
  return 1;
}
