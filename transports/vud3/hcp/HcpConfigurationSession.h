#pragma once
// A device is told its new address through a datagram to its whole network, since its old one may be of no
// use there (numbers high byte first):
//
//   0   "HCP1"
//   4   00 01
//   6   the device's hardware address, 6 bytes as reverseMacBits makes them
//   12  10 * 00
//   22  its address, as it said itself
//   26  00 01 00 00
//   30  size of the text
//   34  text: "IPADDRESS 192.168.1.50\nIPNETMASK 255.255.255.0\nIPGATEWAY 192.168.1.1\n", or
//       "IPDHCPENABLE 1\n"
//
// It answers at least 28 bytes: its hardware address stands at 6, and at 26 what became of it: 0 done, 1 the
// password is missing, or another number.

#include "framework/base/Guarded.h"
#include "framework/threads/Event.h"
#include "transports/common/protocols/Protocol.h"
#include "transports/vud3/hcp/HcpVisitor.h"

namespace kiv {

class HcpConfigurationSession : public Protocol {
public:
  /// Where the devices listen.
  static constexpr WORD kPort = 9580;

  using Protocol::doAccept;
  void doAccept(Visitor& visitor) override {
    visitAs(&HcpVisitor::doAtHcpConfigurationSession, *this, visitor);
  }

  /// Answers 0, 1325 when the device wants a password, 1117 when it has failed, 1460 when it does not say
  /// anything.
  int configure(const HcpDeviceRecord& device);
  /// Any datagram, on another thread.
  void onReply(const Data& datagram);

  static Data buildRequest(const HcpDeviceRecord& device);
  /// False when the datagram is no answer of the device with that hardware address.
  static bool parseReply(const Data& datagram, const std::string& macText, WORD& status);

private:
  Guarded<std::string> macText_;  // of the device that is to answer
  Event answered_;
};

}  // namespace kiv
