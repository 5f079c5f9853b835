// Whatever comes instead of a device's answer, what is read of it has the form that the rest relies on.

#include <cstdlib>

#include "transports/vud3/hcp/HcpConfigurationSession.h"
#include "transports/vud3/hcp/HcpDiscoveryProtocol.h"
#include "transports/vud3/hcp/HcpMacAddress.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace kiv;
  const Data datagram(bytes, size);
  HcpDeviceRecord device;
  if (HcpDiscoveryProtocol::parseReply(datagram, device) && !isHexText(device.macText, 12)) abort();
  WORD status;
  if (HcpConfigurationSession::parseReply(datagram, "0200001A2B3C", status) && size < 28) abort();
  return 0;
}
