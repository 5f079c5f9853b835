// deliver [--brand BRAND] [PART...]     puts the product on this computer, as it was built, and registers it
//
// Without a name it is the part "system"; setup/Installation.h says which others there are. A brand is named by its
// prefix, such as "qm__".

#include <cstdio>
#include <exception>

#include "setup/Installation.h"

int main(int count, char** words) try {
  std::vector<std::string> parts(words + 1, words + count);
  std::string brand = PRODUCT_PREFIX;
  if (parts.size() > 1 && parts[0] == "--brand") {
    brand = parts[1];
    parts.erase(parts.begin(), parts.begin() + 2);
  }
  if (parts.empty()) parts = {"system"};
  kiv::installProduct(parts, platform::Computer::own(), brand);
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "deliver: %s\n", error.what());
  return 1;
}
