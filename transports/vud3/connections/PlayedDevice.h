#pragma once
// For the tests of connections.

#include "protocols/bytes/ByteReader.h"
#include "transports/common/protocols/ProtocolFixture.h"
#include "transports/ip/PlayedNetwork.h"
#include "transports/vud3/connections/Vud3ConnectionFactories.h"
#include "transports/vud3/connections/Vud3ConnectionManager.h"
#include "transports/vud3/connections/Vud3HidReportListener.h"

namespace kiv {

/// A socket of a device, whose bytes the test hears and says itself, written in hexadecimal.
class PlayedDevice {
public:
  explicit PlayedDevice(int last, WORD port = 9100)
      : socket_(DeviceSocket::datagrams({addressOf(last), port})) {}

  /// The next datagram; the host that sent it is where the next ones go.
  std::string hear() {
    for (int look = 0; look < 6000; ++look) {
      if (auto datagram = socket_.receive(&host_)) return showHex(Data(*datagram));
      Sleep(10);
    }
    return "nothing";
  }
  void say(const std::string& bytes) { socket_.sendTo(host_, std::string(textOf(parseHex(bytes)))); }
  void sayTo(WORD port, const std::string& bytes) {
    host_ = {addressOf(1), port};
    say(bytes);
  }
  bool hasHeardNothing() { return !socket_.receive(&host_); }

private:
  DeviceSocket socket_;
  InternetPlace host_;
};

/// A client of the transport, where the device is otherwise. It notes what comes up.
class ConnectionFixture : public ProtocolFixture {
protected:
  ~ConnectionFixture() override {
    Vud3HidReportListener::destroyInstance();
    Vud3ConnectionManager::destroyInstance();
    Vud3ConnectionFactories::destroyInstance();
  }
  static std::string describe(const char* kind, int last, int handle = 0) {
    return std::string("<Device>") + kind + "</Device><IpAddress>" + std::to_string(addressOf(last)) +
           "</IpAddress><IpPort>9100</IpPort>" +
           (handle ? "<Handle>" + std::to_string(handle) + "</Handle>" : "");
  }
  Connectable* get(const std::string& text, const char* name) {
    return connections().doGet(&device_, text, name);
  }
  static Vud3ConnectionManager& connections() { return Vud3ConnectionManager::getInstance(); }
};

}  // namespace kiv
