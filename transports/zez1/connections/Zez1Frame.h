#pragma once
// Hosts and devices send each other frames, one in each datagram (numbers high byte first):
//
//   0   "ZEZ1"; in what a device sends nobody looks at it
//   4   type, 2 bytes
//   6   sequence number, of data and of what is said about them
//   7   five bytes 0; in a device's answer the first one says more, for the log
//   12  size of what follows, 2 bytes; the datagram's own size is what counts
//   14  ...
//
// A device tells of itself in a status:
//
//   14  hardware address, 6 bytes
//   20  IP address
//   26  IP address and, at 30, the port of the host that has the session; 0.0.0.0 when none has
//   34  nickname, 16 bytes, with a NUL if it is shorter
//   50  the printer's cache
//
// Data are numbered in each direction, from 1 on in each session; 0 comes after 255.

#include <optional>

#include "framework/base/Data.h"

namespace kiv {

enum Zez1FrameType : WORD {
  kZez1Status = 0x00,  // the answer to the next four
  kZez1Discover = 0x01,
  kZez1AskCache = 0x02,
  kZez1Open = 0x03,
  kZez1Close = 0x04,
  kZez1Configure = 0x0F,  // has no answer
  kZez1Data = 0x20,       // without any it only asks for the number of the last ones that the device has
  kZez1Taken = 0x30,
  kZez1Refused = 0x31,
  kZez1Reply = 0x40,  // data of the device
  kZez1ReplyTaken = 0x50
};

Data makeZez1Frame(Zez1FrameType type, BYTE number = 0, const Data& content = {});
/// Gives the device with the hardware address another IP address, or lets it look for one itself (see kDhcpAddress).
/// Only 15 characters of the nickname have a place.
Data makeZez1Configuration(const Data& macAddress, DWORD address, const std::string& nickname);

struct Zez1Frame {
  WORD type;
  BYTE number;
  BYTE detail;
  Data content;
};

/// Nothing for what is shorter than a frame, or than the status that it says to be.
std::optional<Zez1Frame> readZez1Frame(const Data& datagram);

struct Zez1Status {
  Data macAddress;
  DWORD address;
  DWORD ownerAddress;
  WORD ownerPort;
  std::string nickname;
  Data cachePacket;  // see wrapPrinterCache
};

/// Nothing for other frames.
std::optional<Zez1Status> readZez1Status(const Data& datagram);

}  // namespace kiv
