// The help program. Others take the hand out of its file that they show over links.

#include "outside/started/Shown.h"

int main(int count, char** words) {
  kiv::show("Help", "C:\\help.txt", kiv::joinArguments(count, words));
  return 0;
}
