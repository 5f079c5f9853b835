#include "transports/vud3/hcp/HcpConfigurationSession.h"

#include "protocols/bytes/ByteReader.h"
#include "protocols/bytes/ByteWriter.h"
#include "transports/ip/IpAddress.h"
#include "transports/vud3/hcp/HcpMacAddress.h"

namespace kiv {

int HcpConfigurationSession::configure(const HcpDeviceRecord& device) {
  constexpr DWORD kPatience = 4000;
  answered_.reset();
  macText_.set(device.macText);
  Data request = buildRequest(device);
  passDown(request);
  if (answered_.wait(kPatience)) return ERROR_SUCCESS;
  int code = answered_.getCode();
  return code ? code : ERROR_TIMEOUT;
}

void HcpConfigurationSession::onReply(const Data& datagram) {
  WORD status;
  if (!parseReply(datagram, macText_.get(), status)) return;
  if (status == 0)
    answered_.set();
  else
    answered_.set(status == 1 ? ERROR_WRONG_PASSWORD : ERROR_IO_DEVICE);
}

Data HcpConfigurationSession::buildRequest(const HcpDeviceRecord& device) {
  std::string text = "IPDHCPENABLE 1\n";
  if (device.addressSource != 1)
    text = "IPADDRESS " + formatIpAddress(device.requestedIpAddress) + "\nIPNETMASK " +
           formatIpAddress(device.requestedIpMask) + "\nIPGATEWAY " +
           formatIpAddress(device.requestedIpGateway) + "\n";
  return ByteWriter()
      .text("HCP1")
      .big16(1)
      .bytes(reverseMacBits(hexToBytes(device.macText)))
      .zeros(10)
      .big32(device.ipAddress)
      .big16(1)
      .big16(0)
      .big32(static_cast<DWORD>(text.size()))
      .text(text)
      .data();
}

bool HcpConfigurationSession::parseReply(const Data& datagram, const std::string& macText, WORD& status) {
  ByteReader reply(datagram);
  if (reply.size() < 28 || reply.part(6, 6) != textOf(reverseMacBits(hexToBytes(macText)))) return false;
  status = reply.big16(26);
  return true;
}

}  // namespace kiv
