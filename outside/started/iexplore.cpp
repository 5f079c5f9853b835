// The browser.

#include "outside/started/Shown.h"

int main(int count, char** words) {
  kiv::show("Browser", "C:\\web.txt", kiv::joinArguments(count, words));
  return 0;
}
