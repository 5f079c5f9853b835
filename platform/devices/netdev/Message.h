#pragma once
// What hosts and devices say to each other. Over connections a host sends its data as they are, and the device in
// frames:
//
//   'VUD3' 00 size data            size has 4 bytes; 0 is a sign of life
//
// A connection begins with a channel's number in place of a size: 1 printer, 2 scanner, 4 panel. Besides there are
// datagrams:
//
//   'VUD3' port kind number type size data      4 bytes each; answers have the highest bit of the type

#include <cstdint>
#include <string>

namespace platform {

std::string frameOf(const std::string& data);

struct ControlMessage {
  enum Type : uint32_t { kAskCache = 1, kRegister = 4, kButton = 5, kAnswer = 0x80000000 };

  uint32_t port = 0;
  uint32_t kind = 0;
  uint32_t number = 0;
  uint32_t type = 0;
  std::string data = {};

  std::string bytes() const;
  /// False when it is none, or its size is wrong.
  static bool parse(const std::string& bytes, ControlMessage& message);
};

/// What a host says about itself, so that people can choose it at the device.
///
///   00 00 00 01 | PIN, 4 characters | id, 6 bytes | code page, 2 bytes | size, 2 bytes | name
struct HostRegistration {
  bool isWanted = false;
  std::string pin, id, name;
  size_t codePage = 0;

  static bool parse(const std::string& data, HostRegistration& registration);
};

}  // namespace platform
