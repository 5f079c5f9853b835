// The first byte says how a device's bytes come in pieces. What is found in them does not depend on that, and
// nothing is read beyond their end.

#include <algorithm>
#include <cstdlib>

#include "transports/common/protocols/DataTraceProtocol.h"
#include "transports/common/protocols/FilterEscCommands.h"
#include "transports/common/protocols/NpaProtocol.h"
#include "transports/common/protocols/ObjectStoreProtocol.h"
#include "transports/common/protocols/PacketQueue.h"
#include "transports/common/protocols/StreamHeader.h"

namespace {

using namespace kiv;

/// Each unit behind its length.
using Units = std::vector<std::string>;

// Hands over the stream in order, in copies of at most `piece` bytes; the last may be shorter. The
// piece must not be 0, or nothing would be consumed and the loop would not end.
template <class Feed>
void feedInPieces(const Data& stream, size_t piece, Feed feed) {
  for (Data rest(stream); rest.size() > 0;) {
    const size_t count = std::min(piece, rest.size());
    feed(Data(rest.data(), count));
    rest.consume(count, false);
  }
}

Units findFrames(const Data& stream, size_t piece) {
  Units frames;
  FilterEscCommands filter;
  feedInPieces(stream, piece, [&](const Data& read) {
    // The filter is emptied after each piece, as a reader would do it, so frames that span pieces
    // depend on what it keeps between the calls.
    filter.put(read);
    for (Data frame; filter.next(frame); frame.clear()) frames.emplace_back(textOf(frame));
  });
  return frames;
}

Units findPackets(const Data& stream, size_t piece) {
  Units packets;
  PacketQueue queue;
  feedInPieces(stream, piece, [&](const Data& read) {
    for (queue.addBytes(read); queue.hasPacket();) packets.emplace_back(textOf(queue.pop()));
  });
  return packets;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  if (size == 0) return 0;
  // From 1 to 256, hence never 0.
  const size_t piece = bytes[0] + 1;
  const Data stream(bytes + 1, size - 1);
  // The stream has size - 1 bytes, so a piece of `size` holds all of it at once.
  if (findFrames(stream, piece) != findFrames(stream, size)) abort();
  const Units packets = findPackets(stream, piece);
  if (packets != findPackets(stream, size)) abort();
  // A packet that was cut out must also pass by itself as a stream of whole packets.
  for (const std::string& packet : packets)
    if (!isNpaStream(packet)) abort();

  // The image data is picked out of the stream, so it cannot be longer.
  if (collectImageData(stream).size() > stream.size()) abort();

  DWORD length;
  if (StreamHeader::parse(stream, stream.size(), length) && length > StreamHeader::kMaximumLength) abort();
  NpaProtocol npa;
  // There is no neighbour above, so what goes up only gets a status. Nothing is compared here; the
  // run itself is the test.
  feedInPieces(stream, piece, [&](Data read) { npa.doAccept(read); });
  ObjectStoreProtocol objectStore;
  Data message(stream);
  objectStore.doAccept(message);
  return 0;
}
