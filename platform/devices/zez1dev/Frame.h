#pragma once
// Hosts and devices exchange datagrams, each a frame:
//
//   'ZEZ1' type number 00*5 size data        type and size have 2 bytes, the number one
//
// Data have numbers that count from 1 on in a session, a sequence for each direction, and are acknowledged one by one.

#include <cstdint>
#include <string>

#include "platform/winsock/InternetPlace.h"

namespace platform {

struct Frame {
  enum Type : uint16_t {
    kStatus = 0x00,  // of the device: the answer to the next five
    kDiscover = 0x01,
    kAskCache = 0x02,
    kOpen = 0x03,
    kClose = 0x04,
    kConfigure = 0x0F,
    kData = 0x20,  // without any: is the session alive?
    kTaken = 0x30,
    kNotTaken = 0x31,
    kReply = 0x40,  // the device's own data
    kReplyTaken = 0x50,
  };

  uint16_t type = 0;
  uint8_t number = 0;
  std::string data = {};

  std::string bytes() const;
  /// False when it is none, or anything in it is not as it must be.
  static bool parse(const std::string& bytes, Frame& frame);
};

/// What a device says about itself.
struct Zez1Status {
  uint32_t address = 0;
  std::string hardware;  // six bytes
  std::string nickname;  // at most 16
  std::string product;   // four bytes
  InternetPlace owner;   // the host that has its session; 0.0.0.0 when none has

  /// "127.7.0.50,0200001A2B3C,DEMO,12AB3456". Throws std::invalid_argument.
  static Zez1Status parse(const std::string& text);
  std::string bytes() const;
};

}  // namespace platform
