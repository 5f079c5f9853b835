// netdev [--folder PATH] ADDRESS,HARDWARE,PORT,PRODUCT...      emulated printers, scanners and panels on the network
//
// It plays the devices, writes what they get into files, says what happens, and does what its standard input says. When
// that ends it goes on, until "quit" or a signal.

#include <cstdio>

#include "platform/files/Paths.h"
#include "platform/programs/device/Commands.h"
#include "platform/programs/netdev/Hall.h"

using platform::Hall;
using platform::NetworkSettings;

int main(int count, char** words) try {
  std::string folder = "C:\\netdev";
  std::vector<NetworkSettings> devices;
  for (int i = 1; i < count; ++i) {
    std::string word = words[i];
    if (word == "--help" || word == "-h") {
      devices.clear();
      break;
    }
    if (word == "--folder" && i + 1 < count)
      folder = words[++i];
    else
      devices.push_back(NetworkSettings::parse(word));
  }
  if (devices.empty()) {
    printf(
        "netdev [--folder PATH] ADDRESS,HARDWARE,PORT,PRODUCT...\n"
        "Printers, scanners and button panels to try things with, on the network: each with its address, the "
        "number of\n"
        "its network adapter, the adapter's socket that it is plugged into (1 to 4), and its vendor and "
        "product:\n\n"
        "  netdev 127.7.0.20,0200001A2B3C,1,12AB3456 127.7.0.21,0200001A2B3D,1,12AB3456\n\n"
        "Each document is in a file of its own, in a folder with the adapter's number (below C:\\netdev), "
        "and every byte\n"
        "in bytes.txt beside them.\n\n"
        "While it runs, type what the first one is to do, or \"2: off\" for the second:\n%s",
        Hall::help().c_str());
    return 0;
  }
  // Its threads use it to the end of the process.
  static Hall hall(devices, platform::linuxPath(folder));
  platform::takeCommands([](const std::string& line) { hall.obey(line); });
  return hall.hasFailures();
} catch (const std::exception& error) {
  fprintf(stderr, "netdev: %s. See netdev --help\n", error.what());
  return 2;
}
