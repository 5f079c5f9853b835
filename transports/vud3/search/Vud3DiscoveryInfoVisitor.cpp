/*
 * Turns the datagram of one device into a property text in two stops on the way up. At the
 * protocol it reads the header's fields and leaves only the wrapped cache in message_; at the
 * discoverer it adds vendor and product from that cache and hands the text over. The second stop
 * needs what the first has left in both members.
 */
#include "transports/vud3/search/Vud3DiscoveryInfoVisitor.h"

#include "framework/log/Logger.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/npa/CpdPrinterCache.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "protocols/properties/TagMap.h"
#include "transports/ip/NetworkPrinter.h"
#include "transports/vud3/connections/Vud3Message.h"
#include "transports/vud3/search/Vud3Channel.h"
#include "transports/vud3/search/Vud3Discoverer.h"

namespace kiv {

void Vud3DiscoveryInfoVisitor::doAtVud3Protocol(Connectable& component, Connectable* from) {
  constexpr size_t kShortest = 40, kMacAddress = 24, kMacSize = 6, kIpAddress = 32;
  const ByteReader message(message_);
  // The furthest field read by a constant offset is the IP address, bytes 32 to 35, so 40 bytes
  // cover them all.
  if (message.size() < kShortest) return;
  const DWORD port = message.big32(4), function = message.big32(8);
  setByteArrayProperty(properties_, property::kMacAddress, message_.data() + kMacAddress, kMacSize);
  // Reads back the digits just written for the MAC address, so that both properties have the same
  // spelling.
  std::string digits;
  TagMap(properties_).getValue("MacAddress", digits);
  setStringProperty(properties_, property::kAddress, digits);
  setStringProperty(properties_, property::kTransport, "VUD3");
  setStringProperty(properties_, property::kDevice, getVud3DeviceKind(function));
  setStringProperty(properties_, property::kNickname, "");
  setLongProperty(properties_, property::kIpAddress, message.big32(kIpAddress));
  setLongProperty(properties_, property::kIpPort, controlTcpPort(port));
  // Mask, broadcast and subnet are those of the network that was asked, not something the datagram
  // says.
  setLongProperty(properties_, property::kIpMask, network_.mask);
  setLongProperty(properties_, property::kBroadcast, network_.address);
  setLongProperty(properties_, property::kSubnet, network_.getSubnet());
  setLongProperty(properties_, property::kPortId, port);
  setLongProperty(properties_, property::kChannelId, function);
  // The offsets above count from the start of the datagram, so they must be read before message_
  // is changed here.
  stripControlHeader(message_, message.big32(16));
  message_ = wrapPrinterCache(message_);
  // With an empty cache the visit ends here, and the discoverer never hears of the device.
  if (message_.size() > 0) passOn(component, from);
}

void Vud3DiscoveryInfoVisitor::doAtVud3Discoverer(Connectable& component, Connectable*) {
  const int code = guard([&] {
    const CpdPrinterCache cache(message_);
    WORD vid = 0, pid = 0;
    cache.getVid(vid);
    cache.getPid(pid);
    setLongProperty(properties_, property::kVid, vid);
    setLongProperty(properties_, property::kPid, pid);
    // Comes last within the guard: if reading the cache throws, nothing half filled is accepted
    // and only a log line remains.
    static_cast<Vud3Discoverer&>(component).accept(properties_);
  });
  if (code)
    log(category::kVud3Transport, kLogDetail,
        [=] { return StringBuilder("Vud3DiscoveryInfoVisitor exception=") << code; });
}

}  // namespace kiv
