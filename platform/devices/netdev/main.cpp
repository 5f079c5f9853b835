// netdev [--folder PATH] ADDRESS,HARDWARE,PORT,PRODUCT...      emulated printers, scanners and panels on the network
//
// It plays the devices, writes what they get into files, says what happens, and does what its standard input says. When
// that ends it goes on, until "quit" or a signal.

#include "platform/devices/netdev/NetHall.h"

using namespace platform;

int main(int count, char** words) {
  return playDevices(count, words, "netdev",
                     "Printers, scanners and button panels to try things with, on the network: each with its "
                     "address, the number of its\n"
                     "network adapter, the adapter's socket that it is plugged into (1 to 4), and its vendor "
                     "and product:\n\n"
                     "  netdev 127.7.0.20,0200001A2B3C,1,12AB3456 127.7.0.21,0200001A2B3D,1,12AB3456\n",
                     NetDevice::help, [](const std::vector<std::string>& devices, const std::string& folder) {
                       return std::unique_ptr<Hall>(new NetHall(devices, folder));
                     });
}
