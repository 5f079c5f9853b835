// Cuts a stream into frames as its receivers do: 8 bytes must say as much about a frame as all of it.

#include <algorithm>
#include <cstdlib>

#include "protocols/esc/EscCommandFactory.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace kiv;
  Data stream(bytes, size);
  while (stream.size() > 0) {
    auto header = EscCommandFactory::makeCommand(Data(stream.data(), std::min<size_t>(stream.size(), 8)));
    auto command = EscCommandFactory::makeCommand(stream);
    size_t length = header->headerSize() + header->parameterLength();
    if (command->getName() != header->getName()) abort();
    if (command->headerSize() + command->parameterLength() != static_cast<int>(length)) abort();

    stream.consume(length == 0 || length > stream.size() ? 1 : length, false);
    command->isReply(stream);
    command->isReplyCommand(*EscCommandFactory::makeCommand(stream));
    if (header->addData(stream) && header->size() > length) abort();
  }
  return 0;
}
