/*
 * Translates between the plain data of the core and the scanner's blocks with their headers,
 * upward in doAccept and downward in doWrite.
 */
#include "transports/usb/connections/Usb1LocalScanProtocol.h"

#include "protocols/bytes/ByteReader.h"
#include "protocols/objectstore/ObjectStoreData.h"
#include "transports/common/protocols/StreamHeader.h"

namespace kiv {

void Usb1LocalScanProtocol::doAccept(Data& block) {
  TraceScope trace(category::kUsb1Transport, "Usb1LocalScanProtocol::doAccept(Data&)");
  if (block.size() == 0) {
    // An empty block without an error is dropped. Returning here also ensures that byte(0) below
    // has a byte to read.
    if (block.getStatus() != ERROR_SUCCESS) passUp(block);
    return;
  }
  Data content(StreamHeader::typeName(ByteReader(block).byte(0)));
  content.append(unwrapObjectStoreData(block));
  passUp(content);
}

void Usb1LocalScanProtocol::doWrite(Data& data) {
  TraceScope trace(category::kUsb1Transport, "Usb1LocalScanProtocol::doWrite(Data&)");
  Data block = StreamHeader::wrapScanData(data);
  passDown(block);
  // The caller counts only its own bytes: if the header and 100 bytes of data went out, it sees
  // 100.
  data.setAttribute(block.getAttribute() - static_cast<int>(StreamHeader::kSize));
  data.setStatus(block.getStatus());
}

int Usb1LocalScanProtocol::doOpen() {
  TraceScope trace(category::kShared, "Usb1LocalScanProtocol::doOpen(): ");
  return trace.result(Usb1Visited::doOpen());
}

int Usb1LocalScanProtocol::doClose() {
  TraceScope trace(category::kShared, "Usb1LocalScanProtocol::doClose(): ");
  return trace.result(Usb1Visited::doClose());
}

}  // namespace kiv
