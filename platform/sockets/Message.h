#pragma once
// What stands in the frames of a conversation: numbers of 32 or 64 bits as the machine has them, and texts as their
// size, 32 bits, and their bytes.
//
// A record lists its fields once, for who writes it and for who reads it:
//
//   struct PortRecord {
//     std::string name;
//     uint32_t type = 0;
//     static auto fields(auto& port) { return std::tie(port.name, port.type); }
//   };
//   message.add(port);   PortRecord port = reader.read<PortRecord>();

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>

namespace platform {

template <class Record>
concept Fielded = requires(Record& record) {
  Record::fields(record);
};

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
  template <Fielded Record>
  Message& add(const Record& record) {
    std::apply([&](const auto&... field) { (addField(field), ...); }, Record::fields(record));
    return *this;
  }
  const std::string& bytes() const { return bytes_; }

private:
  template <class Field>
  void addField(const Field& field) {
    if constexpr (std::is_enum_v<Field> || std::is_same_v<Field, bool>)
      add(static_cast<uint32_t>(field));
    else if constexpr (std::is_arithmetic_v<Field> || std::is_same_v<Field, std::string>)
      add(field);
    else  // a plain structure, whose size says whether it is the same one there
      add(std::string_view(reinterpret_cast<const char*>(&field), sizeof field));
  }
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

  template <Fielded Record>
  Record read() {
    Record record;
    std::apply([&](auto&... field) { (readField(field), ...); }, Record::fields(record));
    return record;
  }

  bool isAtEnd() const { return rest_.empty(); }
  bool isWhole() const { return isWhole_; }

private:
  template <class Field>
  void readField(Field& field) {
    if constexpr (std::is_enum_v<Field> || std::is_same_v<Field, bool>)
      field = static_cast<Field>(number());
    else if constexpr (std::is_arithmetic_v<Field>)
      field = take<Field>();
    else if constexpr (std::is_same_v<Field, std::string>)
      field = text();
    else
      bytes().copy(reinterpret_cast<char*>(&field), sizeof field);
  }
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
