#include "transports/common/protocols/NpaProtocol.h"

#include "protocols/npa/NpaCommand.h"

namespace kiv {
namespace {

/// The printer is busy with the command, and its answer will take longer.
constexpr std::string_view kKeepWaiting("\xA5\x00\x05\x40\xFF\x80\x00\x00", 8);

}  // namespace

void NpaProtocol::doAccept(Data& data) {
  if (data.size() == 0) return;
  if (!isNpaStream(data)) return passUp(data);
  while (data.size() > 0) {
    const NpaPacket packet(data.data(), npaPacketSize(ByteReader(data)));
    data.consume(packet.size(), false);
    if (ByteReader(packet).beginsWith(kKeepWaiting))
      exchange_.prolong();
    else if (std::optional<NpaPacket> message = assembler_.add(packet))
      acceptMessage(*message);
  }
}

void NpaProtocol::acceptMessage(NpaPacket& message) {
  std::optional<Exchange::Arrival> arrival;
  if (!message.isNotification()) arrival = exchange_.examine(message);
  passUp(message);
  CriticalSectionLock lock(answering_);
  if (arrival && arrival->isAnswer) onAnswered();
  exchange_.settle(std::move(arrival));
}

void NpaProtocol::doWriteNpa(Data& packet) {
  const size_t size = packet.size();
  if (!NpaPacket(packet).expectsReply()) {
    send(packet);
    isWritten(packet, size);
    return;
  }
  assembler_.dropReplies();
  NpaCommand command(packet);
  Exchange::Request request(exchange_, [&](const Data& reply) { return command.isResponse(reply); });
  send(packet);
  { CriticalSectionLock lock(answering_); }  // an answer that has ended the sending counts by now
  const DWORD patience = isWritten(packet, size) ? replyTimeout_.get() : 0;
  Exchange::Outcome outcome;
  do outcome = request.wait(patience);
  while (outcome == Exchange::kDisturbed);
  if (outcome == Exchange::kAnswered)
    packet.setStatus(ERROR_SUCCESS);
  else if (patience > 0)
    packet.setStatus(ERROR_TIMEOUT);
}

}  // namespace kiv
