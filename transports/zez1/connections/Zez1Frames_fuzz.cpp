// Whatever a datagram holds is read within its bounds, and what is read of it makes the same frame again.

#include <cstdlib>

#include "protocols/bytes/ByteReader.h"
#include "transports/zez1/connections/Zez1Frame.h"

using namespace kiv;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  const Data datagram(bytes, size);
  const auto frame = readZez1Frame(datagram);
  const auto status = readZez1Status(datagram);
  if (status && (!frame || status->macAddress.size() != 6 || status->nickname.size() > 16)) abort();
  if (status && status->cachePacket.size() != (size > 55 ? size - 50 + 3 : 0)) abort();
  if (!frame) return 0;
  const auto again =
      readZez1Frame(makeZez1Frame(static_cast<Zez1FrameType>(frame->type), frame->number, frame->content));
  if (!again || again->type != frame->type || again->number != frame->number ||
      textOf(again->content) != textOf(frame->content))
    abort();
  return 0;
}
