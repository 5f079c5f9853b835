#include "transports/vud3/search/Vud3Channel.h"

namespace kiv {
namespace {

constexpr struct {
  DWORD channel;
  const char* deviceKind;
} kChannels[] = {{1, "CpdPrinter"}, {2, "CpdScanner"}, {4, "CpdHid"}};

}  // namespace

DWORD getVud3Channel(const std::string& deviceKind) {
  for (const auto& known : kChannels)
    if (known.deviceKind == deviceKind) return known.channel;
  return 0;
}

std::string getVud3DeviceKind(DWORD channel) {
  for (const auto& known : kChannels)
    if (known.channel == channel) return known.deviceKind;
  return "";
}

}  // namespace kiv
