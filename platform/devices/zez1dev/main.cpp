// zez1dev [--folder PATH] ADDRESS,HARDWARE,NAME,PRODUCT...      emulated printers that speak in numbered datagrams
//
// It plays the devices, writes what they get into files, says what happens, and does what its standard input says. When
// that ends it goes on, until "quit" or a signal.

#include "platform/devices/zez1dev/Zez1Hall.h"

using namespace platform;

int main(int count, char** words) {
  return playDevices(
      count, words, "zez1dev",
      "Printers on the network that speak in numbered datagrams: each with its address, the number of its "
      "network adapter,\n"
      "its name of at most 16 characters, and its vendor and product:\n\n"
      "  zez1dev 127.7.0.50,0200001A2B3C,DEMO,12AB3456 127.7.0.51,0200001A2B3D,SPARE,12AB3456\n",
      Zez1Device::help, [](const std::vector<std::string>& devices, const std::string& folder) {
        return std::unique_ptr<Hall>(new Zez1Hall(devices, folder));
      });
}
