/*
 * Makes the writing of a request a blocking exchange. The writer registers its matcher before the
 * message goes down and then waits; the reading thread examines each reply, passes it up and only
 * then settles the exchange. Blocks that are no reply just go up.
 */
#include "transports/common/protocols/ObjectStoreProtocol.h"

#include <cstdlib>

#include "framework/base/Exception.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/objectstore/ObjectStoreCommand.h"
#include "protocols/objectstore/ObjectStoreReplies.h"
#include "protocols/xml/XMLMessageReader.h"

namespace kiv {
namespace {

constexpr DWORD kReplyTimeout = 6000;

/// 0 when the message has none.
int findRequestId(const Data& message) {
  int id = 0;
  guard([&] {
    XMLMessageReader reader;
    if (reader.parse(std::string(textOf(message))))
      id = atoi(findChildText(reader.root(), "requestID").c_str());
  });
  return id;
}

/// A message with a bad number is none: the scanner may say anything.
bool isReply(const Data& block) {
  MessageType type = MessageType::kNone;
  guard([&] { type = getMessageType(textOf(block)).type; });
  return type == MessageType::kResponse || type == MessageType::kException;
}

}  // namespace

void ObjectStoreProtocol::doAccept(Data& block) {
  std::optional<Exchange::Arrival> arrival;
  // Must come before passUp, since a receiver may consume the block and leave nothing to match.
  if (isReply(block)) arrival = exchange_.examine(block);
  passUp(block);
  exchange_.settle(std::move(arrival));
}

void ObjectStoreProtocol::doWriteObjectStore(Data& message) {
  const size_t size = message.size();
  ObjectStoreCommand command(findRequestId(message));
  Exchange::Request request(exchange_, [&](const Data& reply) { return command.matches(reply); });
  passDown(message);
  if (!isWritten(message, size)) return;
  Exchange::Outcome outcome;
  // Each kDisturbed starts a new wait of the full 6000 ms, so replies to others can stretch the
  // whole wait beyond that.
  do outcome = request.wait(kReplyTimeout);
  while (outcome == Exchange::kDisturbed);
  if (outcome == Exchange::kSilence) message.setStatus(ERROR_TIMEOUT);
}

}  // namespace kiv
