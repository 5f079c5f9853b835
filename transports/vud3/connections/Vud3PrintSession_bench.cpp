#include "transports/vud3/connections/Vud3PrintSession.h"

#include <winsock2.h>

#include <stdexcept>

#include "measure/Bench.h"
#include "platform/sockets/Conversation.h"
#include "transports/common/SharedOwner.h"
#include "transports/ip/PlayedNetwork.h"
#include "transports/ip/Socket.h"
#include "transports/vud3/connections/Vud3ConnectionFactories.h"

using namespace kiv;

namespace {

/// Takes whatever comes over connections, grants every channel, and acknowledges late.
class FarPrinter {
public:
  explicit FarPrinter(int last)
      : place{addressOf(last), 9100}, thread_([this](ThreadRun& run) { return serve(run); }) {
    thread_.start();
  }
  const InternetPlace place;

private:
  DWORD serve(ThreadRun& run) {
    constexpr DWORD kSignsOfLife = 1000;
    const std::string alive("VUD3\0\0\0\0\0", 9);
    DeviceSocket connection;
    while (!run.isStopping()) {
      if (!connection) {
        platform::waitForInput({listener_.file()}, platform::Deadline(20));
        connection = listener_.accept();
        connection.acknowledgeLate();
      } else if (platform::waitForInput({connection.file()}, platform::Deadline(kSignsOfLife));
                 auto bytes = connection.receive()) {
        if (bytes->empty()) connection = DeviceSocket();
        if (bytes->size() == alive.size()) connection.send(alive);
      } else {
        connection.send(alive);
      }
    }
    return ERROR_SUCCESS;
  }

  DeviceSocket listener_ = DeviceSocket::listener(place);
  Thread thread_;
};

struct PlainSocket : Socket {
  PlainSocket() : Socket(SOCK_STREAM, IPPROTO_TCP) {}
  bool receive(Data&) override { return false; }
};

/// The same printer twice: behind the transport, and behind a socket that nobody looks after.
struct Printing {
  Printing() {
    const std::string text = "<ChannelId>1</ChannelId><Device>CpdPrinter</Device><IpAddress>" +
                             std::to_string(printer.place.address) + "</IpAddress><IpPort>9100</IpPort>";
    connection = Vud3ConnectionFactories::getInstance().doMake(owner.get(), "bidi", text);
    if (connection->open() != ERROR_SUCCESS) throw std::runtime_error("the printer does not answer");
    socket.connect({other.place.address, other.place.port});
  }
  ~Printing() {
    connection->release();
    Vud3ConnectionFactories::getInstance().doUnmake(connection);
  }

  FarPrinter printer{20}, other{21};
  std::shared_ptr<SharedOwner> owner = std::make_shared<SharedOwner>();
  Connectable* connection;
  PlainSocket socket;
};

std::unique_ptr<Printing> printing;

Bench makeBench(const char* name, const char* what, size_t size) {
  return {name,
          what,
          [=] {
            Data page(size, 'x');
            printing->connection->doWrite(page);
            if (page.getStatus() != ERROR_SUCCESS || page.size() != 0)
              throw std::runtime_error("the printer takes no data");
          },
          "send them through a plain socket",
          [=] {
            Data page(size, 'x');
            printing->socket.send(page);
            if (page.getAttribute() != static_cast<int>(size))
              throw std::runtime_error("the socket takes no data");
          },
          [] { printing = std::make_unique<Printing>(); },
          [] { printing.reset(); }};
}

Bench small = makeBench("network/4 KB", "print 4 KB, acknowledged 40 ms late", 4096);
Bench large = makeBench("network/64 KB", "print 64 KB, acknowledged 40 ms late", 65'536);

}  // namespace
