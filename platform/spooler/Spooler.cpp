#include "platform/spooler/Spooler.h"

#include <sys/socket.h>

#include <algorithm>
#include <thread>

#include "platform/base/Root.h"
#include "platform/sockets/Hosts.h"

namespace platform {

SpoolerCall::SpoolerCall(const Message& request) {
  constexpr std::chrono::milliseconds kFirst(50), kMost(2000);
  for (auto pause = kFirst;; pause = std::min(2 * pause, kMost)) {
    *this = SpoolerCall(Conversation::with(kSpooler));
    if (!conversation_.isOpen() || say(request) != kNotYourTurn) return;
    std::this_thread::sleep_for(pause);
  }
}

SpoolerCall SpoolerCall::to(const std::string& computer) {
  constexpr std::chrono::seconds kPatience(30);
  std::string place = findComputer(computer);
  DWORD code = place == root()                            ? ERROR_SUCCESS
               : computerSetting("network", "") == "none" ? ERROR_NO_NETWORK
               : place.empty()                            ? ERROR_BAD_NET_NAME
                                                          : ERROR_SUCCESS;
  Descriptor socket;
  if (!code) socket = SocketFolder("", place).connect(kSpooler, SOCK_STREAM, kPatience);
  SpoolerCall call{Conversation(std::move(socket))};
  call.patience_ = static_cast<DWORD>(std::chrono::milliseconds(kPatience).count());
  if (code || call.conversation_.isOpen()) call.code_ = code;
  return call;
}

DWORD SpoolerCall::say(const Message& message) {
  conversation_.send(message.bytes());
  return receive();
}

bool SpoolerCall::isAnswered() const {
  return waitForInput({conversation_.file()}, Deadline(0)) == 0;
}

DWORD SpoolerCall::receive() {
  answer_ = conversation_.receive(Deadline(patience_)).value_or("");
  bool isWhole = answer_.size() >= sizeof(DWORD);
  if (!isWhole) answer_.assign(sizeof(DWORD), '\0');
  return code_ = isWhole ? MessageReader(answer_).number() : RPC_S_CALL_FAILED;
}

}  // namespace platform
