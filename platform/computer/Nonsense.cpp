#include "platform/computer/Nonsense.h"

#include <rpcproxy.h>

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

int callWithNonsense(void* proxy, uint32_t methods, int rounds, const std::vector<uint32_t>& likelyNumbers) {
  auto number = [](uint32_t value) { return std::string(reinterpret_cast<char*>(&value), sizeof value); };
  auto argument = [&]() -> std::string {
    switch (dice(8)) {
      case 0:
        return nonsense(1);
      case 1:
        return number(4) + std::string("abc", 4);  // a text
      case 2:
        return number(8) + nonsense(2) + number(8);  // bytes, and their size
      default:
        return number(likelyNumbers[dice(static_cast<uint32_t>(likelyNumbers.size()))]);
    }
  };
  auto& own = *static_cast<RpcProxy*>(proxy);
  int accepted = 0;
  for (int round = 0; round < rounds; ++round) {
    std::string bytes;
    for (uint32_t left = dice(8); left > 0; --left) bytes += argument();
    if (!bytes.empty() && dice(4) == 0)
      bytes[dice(static_cast<uint32_t>(bytes.size()))] ^= static_cast<char>(1 << dice(8));
    RPCOLEMESSAGE message{nullptr, nullptr, static_cast<ULONG>(bytes.size()), dice(methods + 2)};
    if (FAILED(own.channel->GetBuffer(&message, *own.iid))) return -1;
    bytes.copy(static_cast<char*>(message.Buffer), bytes.size());
    HRESULT code = own.channel->SendReceive(&message, nullptr);
    if (code == HRESULT_FROM_WIN32(RPC_S_CALL_FAILED)) return -1;
    if (FAILED(code)) continue;
    own.channel->FreeBuffer(&message);
    ++accepted;
  }
  return accepted;
}

}  // namespace platform
