#include "transports/usb/connections/Usb1PrintProtocol.h"

#include "transports/usb/search/ReadBreak.h"

namespace kiv {

void Usb1PrintProtocol::doAccept(Data& received) {
  received_.change([&](PacketQueue& queue) { queue.addBytes(received); });
  for (NpaPacket packet; takePacket(packet);) {
    if (!readLoopbackRspTrap_ || !ByteReader(packet).beginsWith(kReadBreak)) passUp(packet);
  }
}

bool Usb1PrintProtocol::takePacket(NpaPacket& packet) {
  return received_.change([&](PacketQueue& queue) {
    const bool hasPacket = queue.hasPacket();
    if (hasPacket) packet = queue.pop();
    return hasPacket;
  });
}

void Usb1PrintProtocol::doWrite(Data& data) {
  log(category::kUsb1Transport, kLogEvent,
      [&] { return StringBuilder("Usb1PrintProtocol::doWrite(") << data.size() << "): "; });
  const bool isLong = data.size() > writePacketSize_;
  bool isFlushed = false;
  passDownInBlocks(data, writePacketSize_,
                   [&] { return isFlushed = isLong && flushPrintData_.exchange(false); });
  if (isLong && data.getStatus() != ERROR_SUCCESS) flushPrintData_ = false;
  log(category::kUsb1Transport, kLogEvent, [&] {
    StringBuilder line("Usb1PrintProtocol::doWrite: ");
    if (data.getStatus() != ERROR_SUCCESS)
      return line << "Error, errorCode=" << data.getStatus() << ", BytesWritten=" << data.getAttribute();
    return line << (isFlushed ? "bytesWritten(>4k, flushPrintData_==true)="
                    : isLong  ? "bytesWritten(>4k)="
                              : "bytesWritten(<=4k)=")
                << data.getAttribute();
  });
}

}  // namespace kiv
