#include "transports/zez1/search/Zez1DiscoveryInfoVisitor.h"

#include "framework/log/Logger.h"
#include "protocols/npa/CpdPrinterCache.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/zez1/search/Zez1Search.h"

namespace kiv {

void Zez1DiscoveryInfoVisitor::doAtZez1Protocol(Connectable& component, Connectable* from) {
  if (status_ && status_->cachePacket.size() > 0) passOn(component, from);
}

void Zez1DiscoveryInfoVisitor::doAtZez1Discoverer(Connectable& component, Connectable*) {
  try {
    static_cast<Zez1Search&>(component).accept(describe());
  } catch (const Win32Exception& exception) {
    log(category::kZez1Transport, kLogDetail, [&] {
      return StringBuilder("Zez1DiscoveryInfoVisitor::doAtZez1Discoverer() exception=")
             << exception.getDescription();
    });
  }
}

std::string Zez1DiscoveryInfoVisitor::describe() const {
  const Data& mac = status_->macAddress;
  const CpdPrinterCache cache(status_->cachePacket);
  WORD vid = 0, pid = 0;
  cache.getVid(vid);
  cache.getPid(pid);
  std::string text;
  setStringProperty(text, property::kTransport, "ZEZ1");
  setStringProperty(text, property::kDevice, "CpdPrinter");
  setStringProperty(text, property::kNickname, status_->nickname);
  setByteArrayProperty(text, property::kMacAddress, mac.data(), static_cast<DWORD>(mac.size()));
  const std::pair<const char*, DWORD> numbers[] = {
      {property::kIpAddress, status_->address},
      {property::kIpPort, network_.port},
      {property::kIpMask, network_.mask},
      {property::kBroadcast, network_.address},
      {property::kSubnet, network_.getSubnet()},
      {property::kPid, pid},
      {property::kVid, vid},
  };
  for (const auto& [descriptor, value] : numbers) setLongProperty(text, descriptor, value);
  return text;
}

}  // namespace kiv
