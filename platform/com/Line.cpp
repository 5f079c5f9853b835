/*
 * Carries framed messages over a socket, with one buffer for each direction that is used again. A
 * sender takes room from prepare(), writes its bytes there, puts references into given and calls
 * send(), which adds the frame in front and the references behind. receive() learns the length
 * from the frame and reads on until the message is whole. clear() hands references that are left
 * over back to the link.
 */
#include "platform/com/Line.h"

#include <sys/socket.h>

#include <cerrno>
#include <cstring>
#include <new>

#include "platform/com/Link.h"
#include "platform/include/rpcndr.h"

namespace platform {
namespace {

constexpr size_t kUsual = 4096;
constexpr size_t kKept = 1 << 20;
// An array of the greatest size and what goes with it.
constexpr size_t kLongest = ndr::kMost + 65536;
constexpr size_t kMostReferences = 64;

}  // namespace

BYTE* Room::atLeast(size_t size) {
  if (size > size_) {
    auto* grown = static_cast<BYTE*>(std::realloc(memory_.get(), size));
    if (!grown) throw std::bad_alloc();
    // realloc has already dealt with the old block, so it must not be freed again; after a failure
    // it is still owned.
    [[maybe_unused]] BYTE* moved = memory_.release();
    memory_.reset(grown);
    size_ = size;
  }
  return memory_.get();
}

void Room::trim() {
  if (size_ <= kKept) return;
  memory_.reset();
  size_ = 0;
}

Line::~Line() {
  clear();
}

void Line::clear() {
  for (uint32_t reference : std::exchange(given, {})) link_->takeBack(reference);
  for (uint32_t reference : std::exchange(received, {}))
    if (reference) link_->giveBack(reference);
  incoming_.trim();
  outgoing_.trim();
}

BYTE* Line::prepare(size_t size) {
  // The caller has to check for null, which means that the message is too long.
  if (size > kLongest) return nullptr;
  prepared_ = size;
  return outgoing_.atLeast(std::max(kUsual, sizeof(Frame) + size)) + sizeof(Frame);
}

bool Line::send(uint32_t what, uint32_t object) {
  size_t references = given.size() * sizeof(uint32_t), size = sizeof(Frame) + prepared_;
  // May move the buffer, so a pointer from prepare() is not to be used after this. With 100 bytes
  // and 2 references, the references start at 16 + 100 = 116 and the message ends at 124.
  BYTE* message = outgoing_.atLeast(size + references);
  Frame frame{static_cast<uint32_t>(prepared_), what, object, static_cast<uint32_t>(given.size())};
  std::memcpy(message, &frame, sizeof frame);
  if (references) std::memcpy(message + size, given.data(), references);
  prepared_ = 0;
  if (!transmit(size + references)) return false;
  // Only after success; otherwise they stay in the list for clear() to take back.
  given.clear();
  return true;
}

bool Line::sendOnly(uint32_t what) {
  clear();
  prepare(0);
  return send(what);
}

bool Line::transmit(size_t size) {
  for (size_t sent = 0; sent < size;) {
    ssize_t count = ::send(socket_, outgoing_.get() + sent, size - sent, MSG_NOSIGNAL);
    if (count < 0 && errno != EINTR) return false;
    if (count > 0) sent += static_cast<size_t>(count);
  }
  return true;
}

bool Line::receive() {
  size_t whole = sizeof(Frame);
  incoming_.atLeast(kUsual);
  for (size_t got = 0; got < whole;) {
    // Nothing follows a message before it is answered, so whatever comes belongs to it.
    ssize_t count = recv(socket_, incoming_.get() + got, incoming_.size() - got, 0);
    if (count < 0 && errno == EINTR) continue;
    if (count <= 0) return false;
    bool isKnown = got >= sizeof(Frame);
    got += static_cast<size_t>(count);
    if (!isKnown && got >= sizeof(Frame)) {
      std::memcpy(&frame_, incoming_.get(), sizeof frame_);
      // Checked before the buffer grows, so a false size cannot ask for more than the greatest
      // message.
      if (frame_.size > kLongest || frame_.count > kMostReferences) return false;
      whole += frame_.size + frame_.count * sizeof(uint32_t);
      incoming_.atLeast(whole);
    }
    if (got > whole) return false;
  }
  received.resize(frame_.count);
  if (frame_.count == 0) return true;
  link_->hold(frame_.count);
  std::memcpy(received.data(), bytes() + frame_.size, frame_.count * sizeof(uint32_t));
  return true;
}

void Line::hangUp() {
  // Shuts down without closing, so the descriptor stays valid for a thread that is waiting in
  // recv, which then returns.
  shutdown(socket_, SHUT_RDWR);
}

}  // namespace platform
