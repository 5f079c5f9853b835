#include "platform/computer/Nonsense.h"

#include <random>

#include "platform/com/toy/ToyLine.h"

namespace platform {

uint32_t dice(uint32_t end) {
  static std::minstd_rand random;
  return static_cast<uint32_t>(random() % end);
}

std::string nonsense(size_t numbers) {
  std::string text;
  for (size_t i = 0; i < numbers; ++i) {
    uint32_t number = dice(2) ? dice(40) : dice(0x7FFFFFFF) * 2;
    text.append(reinterpret_cast<const char*>(&number), sizeof number);
  }
  return text;
}

bool talkNonsense(const std::string& className, int rounds) {
  for (int round = 0; round < rounds; ++round) {
    ToyLine line(className);
    if (!line.isOpen()) return false;
    uint32_t size = dice(16) * 4, count = dice(3);
    // Most are well-formed on the outside: a call of something, with bytes and references.
    uint32_t frame[] = {size, dice(12), dice(4), count};
    if (dice(8)) line.send(std::string(reinterpret_cast<char*>(frame), sizeof frame));
    line.send(nonsense(size / 4 + count));
    if (dice(4) == 0) line.signal(nonsense(1 + dice(3)));
    if (dice(2)) line.finish();
    line.receive(std::chrono::milliseconds(2));  // half a message has no answer
  }
  return true;
}

}  // namespace platform
