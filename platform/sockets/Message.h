#pragma once
// What stands in the frames of a conversation: numbers of 32 or 64 bits as the machine has them, and texts as their
// size, 32 bits, and their bytes.

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

namespace platform {

class Message {
public:
  template <class... Parts>
  explicit Message(const Parts&... parts) {
    (add(parts), ...);
  }

  Message& add(uint32_t number) { return append(number); }
  Message& add(uint64_t number) { return append(number); }
  Message& add(std::string_view text) {
    append(static_cast<uint32_t>(text.size()));
    bytes_ += text;
    return *this;
  }
  const std::string& bytes() const { return bytes_; }

private:
  template <class Number>
  Message& append(Number number) {
    bytes_.append(reinterpret_cast<const char*>(&number), sizeof number);
    return *this;
  }

  std::string bytes_;
};

/// Reads one that may come from anybody: what is missing reads as 0 and empty, and isWhole() is false from then on.
class MessageReader {
public:
  explicit MessageReader(std::string_view bytes) : rest_(bytes) {}

  uint32_t number() { return take<uint32_t>(); }
  uint64_t longNumber() { return take<uint64_t>(); }
  std::string text() { return std::string(bytes()); }
  /// As long as the message lives.
  std::string_view bytes() {
    uint32_t size = number();
    if (size > rest_.size()) return fail(), std::string_view();
    auto text = rest_.substr(0, size);
    rest_.remove_prefix(size);
    return text;
  }

  bool isAtEnd() const { return rest_.empty(); }
  bool isWhole() const { return isWhole_; }

private:
  template <class Number>
  Number take() {
    Number number = 0;
    if (rest_.size() < sizeof number) return fail(), number;
    std::memcpy(&number, rest_.data(), sizeof number);
    rest_.remove_prefix(sizeof number);
    return number;
  }
  void fail() {
    isWhole_ = false;
    rest_ = {};
  }

  std::string_view rest_;
  bool isWhole_ = true;
};

}  // namespace platform
