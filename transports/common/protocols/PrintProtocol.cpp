/*
 * Cuts print data into NPA packets and sends them one after the other. With acknowledgement on,
 * deliver holds back the next packet until the reading thread, in doAccept, has settled the answer
 * to the present one.
 */
#include "transports/common/protocols/PrintProtocol.h"

#include <algorithm>

#include "transports/common/protocols/NpaPacket.h"

namespace kiv {
namespace {

constexpr DWORD kAcknowledgementTimeout = 8000;
constexpr DWORD kRetryPause = 1000;
constexpr int kMaximumSends = 45;

bool isAccepted(const Data& acknowledgement) {
  return !(ByteReader(acknowledgement).byte(3) & 0x80);
}

Data wrap(const Data& data, size_t count, bool isAcknowledged) {
  // The length also counts the two bytes behind it: 4091 bytes of data give 4093, which is 0F FD.
  const size_t length = count + 2;
  const unsigned char header[] = {0xA5, static_cast<unsigned char>(length >> 8),
                                  static_cast<unsigned char>(length),
                                  static_cast<unsigned char>(isAcknowledged ? 0x10 : 0), 0};
  Data packet(header, sizeof header);
  packet.append(data.data(), count);
  return packet;
}

}  // namespace

// The clamp leaves room for at least one byte of data, without which doWrite would not get on. A
// size of 4096 leaves 4091.
PrintProtocol::PrintProtocol(size_t packetSize, bool isAcknowledged, bool wraps)
    : payloadSize_(std::clamp(packetSize, NpaPacket::kHeaderSize + 1, NpaPacket::kMaximumSize) -
                   NpaPacket::kHeaderSize),
      isAcknowledged_(isAcknowledged),
      wraps_(wraps) {}

void PrintProtocol::doAccept(Data& data) {
  if (data.size() == 0) return;
  if (data.size() < NpaPacket::kHeaderSize || ByteReader(data).byte(4) != 0) return passUp(data);
  acknowledgement_.settle(acknowledgement_.examine(data));
  data.consume(data.size(), false);
}

void PrintProtocol::doWrite(Data& data) {
  if (!wraps_) return passDown(data);
  int status = ERROR_SUCCESS;
  size_t written = 0;
  while (status == ERROR_SUCCESS && data.size() > 0) {
    const size_t count = std::min(data.size(), payloadSize_);
    status = deliver(wrap(data, count, isAcknowledged_));
    if (status != ERROR_SUCCESS) break;
    // Only delivered data is consumed, so after a failure the caller still holds the rest.
    data.consume(count, false);
    written += count;
  }
  data.setStatus(status);
  data.setAttribute(static_cast<int>(written));
}

int PrintProtocol::deliver(const Data& packet) {
  // Registered before the first send, so that an early answer is not missed, and kept for all
  // repeats of this packet.
  Exchange::Request request(acknowledgement_, isAccepted);
  for (int sends = 0; sends < kMaximumSends; ++sends) {
    // A copy goes out, as a layer below may consume it and a refused packet is sent again whole.
    Data sent(packet);
    send(sent);
    if (!isWritten(sent, packet.size())) return sent.getStatus();
    if (!isAcknowledged_) return ERROR_SUCCESS;
    Exchange::Outcome outcome = request.wait(kAcknowledgementTimeout);
    if (outcome == Exchange::kSilence) return ERROR_TIMEOUT;
    // The printer may still change its mind.
    if (outcome == Exchange::kAnswered || request.wait(kRetryPause) == Exchange::kAnswered)
      return ERROR_SUCCESS;
  }
  return ERROR_BAD_COMMAND;
}

}  // namespace kiv
