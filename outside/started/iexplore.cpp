// The browser.

#include "outside/started/Shown.h"

int main(int count, char** words) {
  const std::string address = kiv::joinArguments(count, words);
  // Line and window text are the same: the joined arguments.
  kiv::show("Browser", "C:\\web.txt", address, address);
  return 0;
}
