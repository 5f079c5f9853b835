// What a program pays for a call of the client library: it runs on a thread of its own, and is answered by the host's
// process. And what programs pay for sharing that host.

#include <iostream>
#include <optional>
#include <stdexcept>

#include "measure/Bench.h"
#include "platform/computer/BareCall.h"
#include "platform/computer/TestProgram.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "setup/Installation.h"
#include "tests/kit/Caller.h"

using namespace kiv;

namespace {

constexpr DWORD kPrinter = 8193;
constexpr LONG kSize = 100;
constexpr int kCalls = 3200;

/// A program that has the printer open.
class Client {
public:
  Client() {
    if (const LONG code = library_.start(id_))
      throw std::runtime_error("the library starts with " + std::to_string(code));
    library_(api::KivDiscovery(), id_, "USB1", "");  // unless another program is just searching
    call(api::KivOpenPrinter(), id_, kPrinter);
  }
  ~Client() {
    library_(api::KivClosePrinter(), id_, kPrinter);
    library_(api::KivUninitialize());
  }

  void askState() const {
    LONG state;
    call(api::KivGetCurrentStatePrinter(), id_, kPrinter, &state);
  }
  /// It comes from the device store, where all processes take turns.
  void askPort() const {
    char name[kSize];
    LONG length;
    call(api::KivGetStringPrinter(), id_, kPrinter, property::kPortname, name, kSize, &length);
  }

private:
  template <class Call, class... Values>
  void call(Call function, Values... values) const {
    if (const LONG code = library_(function, values...))
      throw std::runtime_error(Call::kName + (" answers " + std::to_string(code)));
  }

  const Caller library_;
  LONG id_ = 0;
};

/// Takes orders like "state 200 7": what to ask, how often, and the number of the round.
TEST_PROGRAM(asker) {
  Client client;
  std::string what;
  for (int times, round; std::cin >> what >> times >> round;) {
    while (times-- > 0) what == "state" ? client.askState() : client.askPort();
    std::cout << "round " << round << " done" << std::endl;
  }
  return 0;
}

class Office {
public:
  Office() {
    installProduct();
    run("VR__duze.exe -resume");
    device_.waitForOutput("plugged into port");
    own.emplace();
  }
  ~Office() {
    askers_.clear();
    own.reset();
    run("VR__duze.exe -suspend");
  }

  /// So many programs share the calls.
  void ask(const std::string& what, int programs) {
    while (std::ssize(askers_) < programs) askers_.push_back(platform::Computer::own().start("asker"));
    const std::string round = std::to_string(++rounds_);
    for (int i = 0; i < programs; ++i)
      askers_[i].tell(what + ' ' + std::to_string(kCalls / programs) + ' ' + round);
    for (int i = 0; i < programs; ++i) askers_[i].waitForOutput("round " + round + " done");
  }

  std::optional<Client> own;

private:
  platform::Program device_ = platform::Computer::own().start("allinone");
  std::vector<platform::Program> askers_;
  int rounds_ = 0;
};

std::optional<Office> office;

void open() {
  office.emplace();
}
void close() {
  office.reset();
}

Bench one(
    "client/call", "ask for a printer's port, 100 bytes back", [] { office->own->askPort(); },
    "the same bytes through a socket, on a thread", platform::callBare<112, kSize>, open, close);
Bench states(
    "client/clients", "16 programs ask for its state, 200 times each", [] { office->ask("state", 16); },
    "one program asks 3200 times", [] { office->ask("state", 1); }, open, close);
Bench ports(
    "client/store", "16 programs ask for its port, 200 times each", [] { office->ask("port", 16); },
    "one program asks 3200 times", [] { office->ask("port", 1); }, open, close);

}  // namespace
