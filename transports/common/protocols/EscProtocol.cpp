#include "transports/common/protocols/EscProtocol.h"

#include "framework/log/Logger.h"
#include "protocols/esc/EscCommandFactory.h"

namespace kiv {
namespace {

template <LogText Text>
void logDetail(Text text) {
  log(category::kTransport, kLogDetail,
      [&] { return StringBuilder("EscProtocol::doWriteEsc(): ") << buildText(text); });
}

}  // namespace

EscProtocol::EscProtocol() {
  replyTimeout_.read("Settings\\", "EscTimeout");
}

void EscProtocol::doAccept(Data& frame) {
  std::optional<Exchange::Arrival> arrival = exchange_.examine(frame);
  passUp(frame);
  exchange_.settle(std::move(arrival));
}

void EscProtocol::doWriteEsc(Data& command) {
  // Its own copy of the bytes: what is below may consume them.
  const std::unique_ptr<EscCommand> sent = EscCommandFactory::makeCommand(command);
  if (!sent->expectsReply()) {
    passDown(command);
    logDetail([&] { return StringBuilder("this command does not require response: ") << *sent; });
    return;
  }
  Exchange::Request request(exchange_, [&](const Data& frame) { return sent->isReply(frame); });
  passDown(command);
  if (!isWritten(command, sent->size())) return;
  switch (request.wait(replyTimeout_.get())) {
    case Exchange::kAnswered:
      return;
    case Exchange::kDisturbed:
      logDetail([&] { return StringBuilder("request:\t") << *sent; });
      logDetail(
          [&] { return StringBuilder("response:\t") << request.getReply() << " does not match a request"; });
      break;
    case Exchange::kSilence:
      logDetail("request timed out");
  }
  command.setStatus(ERROR_TIMEOUT);
}

}  // namespace kiv
