/*
 * Matches received data to a request by the id and type that getMessageType finds in it.
 */
#include "protocols/objectstore/ObjectStoreCommand.h"

#include "protocols/bytes/ByteReader.h"
#include "protocols/objectstore/ObjectStoreReplies.h"

namespace kiv {

bool ObjectStoreCommand::matches(const Data& received, bool& isException) const {
  ObjectStoreReply reply = getMessageType(textOf(received));
  bool isReply = reply.id == requestId_ &&
                 (reply.type == MessageType::kResponse || reply.type == MessageType::kException);
  // Written in either case, so a caller's old value never survives.
  isException = isReply && reply.type == MessageType::kException;
  return isReply;
}

}  // namespace kiv
