// What a device sends comes out the same, however it arrives in pieces; only messages, which do not tell where they
// end, depend on that. The first byte says how large the pieces are.

#include <algorithm>
#include <cstdlib>

#include "protocols/bytes/ByteReader.h"
#include "transports/ip/NetworkPrinter.h"
#include "transports/vud3/connections/FilterVud3Frames.h"
#include "transports/vud3/connections/Vud3Message.h"

namespace {

using namespace kiv;

/// All until the first message, and whether there was one.
std::pair<std::vector<std::string>, bool> read(Data stream, size_t size) {
  std::vector<std::string> contents;
  FilterVud3Frames filter;
  while (stream.size() > 0) {
    const size_t count = std::min(size, stream.size());
    filter.put(Data(stream.data(), count));
    stream.consume(count, false);
    for (Vud3Piece piece; filter.next(piece);) {
      if (piece.kind == Vud3Piece::kMessage) return {contents, true};
      contents.emplace_back(textOf(piece.content));
    }
  }
  return {contents, false};
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  if (size == 0) return 0;
  const Data stream(bytes + 1, size - 1);
  if (read(stream, bytes[0] + 1) != read(stream, size)) abort();

  Data message(stream);
  if (DWORD type; isVud3ControlMessage(message, type)) stripControlHeader(message, type);
  getRegistrationResult(stream);
  const Data packet = wrapPrinterCache(message);
  if (packet.size() > 0 && packet.size() != message.size() + 3) abort();
  return 0;
}
