#pragma once
// A line carries one call at a time from one process to another:
//
//   call    = size method object count  byte*size  reference*count
//   answer  = size code   0      count  byte*size  reference*count
//
// All are numbers of 32 bits. The bytes are the business of the proxy and the stub (rpcndr.h). The references
// are new ones on objects of the sender: they name what the receiver may call from now on.

#include <cstdlib>
#include <memory>
#include <vector>

#include "platform/base/Descriptor.h"
#include "platform/include/windef.h"

namespace platform {

class Link;

/// Memory that grows, and is not cleared first.
class Room {
public:
  /// What was there stays.
  BYTE* atLeast(size_t size);
  BYTE* get() const { return memory_.get(); }
  size_t size() const { return size_; }
  /// Does not keep what one long message has needed.
  void trim();

private:
  struct Free {
    void operator()(BYTE* memory) const { std::free(memory); }
  };
  std::unique_ptr<BYTE, Free> memory_;
  size_t size_ = 0;
};

/// One end of a line. Used by one thread at a time, but for hangUp.
class Line {
public:
  Line(std::shared_ptr<Link> link, Descriptor socket) : link_(std::move(link)), socket_(std::move(socket)) {}
  /// Gives back the references of both sides that have not been used.
  ~Line();

  struct Frame {
    uint32_t size;
    uint32_t what;
    uint32_t object;
    uint32_t count;
  };

  /// Room for the bytes of the next message.
  BYTE* prepare(size_t size);
  bool send(uint32_t what, uint32_t object = 0);
  /// The same without bytes or references.
  bool sendOnly(uint32_t what);

  /// False when the other side has gone or has sent what is no message.
  bool receive();
  /// Of the message received last.
  const Frame& frame() const { return frame_; }
  BYTE* bytes() const { return incoming_.get() + sizeof(Frame); }

  /// References that go with the next message.
  std::vector<uint32_t> given;
  /// Those that came with the last one; 0 where somebody has taken it.
  std::vector<uint32_t> received;

  /// Gives back what is left of both, before the next call.
  void clear();
  /// The other side learns that nothing comes any more, and so does a thread that waits here.
  void hangUp();

  Link& link() const { return *link_; }

private:
  bool transmit(size_t size);

  const std::shared_ptr<Link> link_;
  const Descriptor socket_;
  Room outgoing_, incoming_;
  size_t prepared_ = 0;
  Frame frame_{};
};

}  // namespace platform
