#pragma once
// A search asks each network a question that is like one for a service of the domain name system, on its port
// for local names, and every device answers with a text record about itself (numbers high byte first):
//
//   header    2 id, 2 flags (80 00: an answer), 2 number of questions, 2 of answers, 4
//   question  name, 2 type, 2 class
//   answer    name, 2 type (16: texts), 2 class, 4 time to live, 2 size of the data, data
//   name      texts "prn", "_host-config", "_udp", "local"; 00
//   data      texts IPADDRESS "192.168.1.20" and so on: see HcpDeviceRecord
//   text      1 length, characters

#include "transports/common/protocols/Protocol.h"
#include "transports/vud3/hcp/HcpVisitor.h"

namespace kiv {

class HcpDiscoveryProtocol : public Protocol {
public:
  /// Where the devices listen.
  static constexpr WORD kPort = 5353;

  using Protocol::doAccept;
  void doAccept(Visitor& visitor) override { visitAs(&HcpVisitor::doAtHcpDiscoveryProtocol, *this, visitor); }

  /// Answers 0, or the code with which the network has refused it.
  int sendQuery();

  static Data buildQuery();
  /// Reads whatever has arrived. False when it is no answer, or does not tell which device has sent it. The
  /// record has all that came before the end of a datagram that is cut off.
  static bool parseReply(const Data& datagram, HcpDeviceRecord& device);
};

}  // namespace kiv
