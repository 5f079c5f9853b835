#pragma once
// The byte buffer of the whole system: every command, reply, alert, scan block and transport write is one,
// and its status is how a receiver tells the sender what became of it.

#include <windows.h>

#include <string>
#include <vector>

namespace kiv {

/// Holds bytes and a position from which they are read; every operation that reads sees only the unread ones.
/// Used by one thread at a time: buffers are copied when they cross threads.
class Data {
public:
  Data() = default;
  /// A null pointer gives an empty buffer.
  Data(const unsigned char* bytes, size_t count);
  Data(const char* characters, size_t count);
  Data(const std::string& text);
  Data(size_t count, unsigned char fill);
  /// A copy has the unread bytes, the status and the attribute.
  Data(const Data& other);
  Data& operator=(const Data& other);
  /// Takes the bytes themselves. Nothing is left of them in the other buffer.
  Data(Data&& other) noexcept { *this = std::move(other); }
  Data& operator=(Data&& other) noexcept;
  virtual ~Data() = default;

  virtual size_t size() const { return storage_.size() - position_; }
  /// The first unread byte.
  virtual unsigned char* data() { return storage_.data() + position_; }
  const unsigned char* data() const { return const_cast<Data*>(this)->data(); }
  /// Moves on by `count` bytes, or not at all when fewer are unread; then moves the rest to the front when
  /// `compact` is set.
  virtual void consume(size_t count, bool compact);
  virtual void setStatus(int code) { status_ = code; }
  virtual void setAttribute(int value) { attribute_ = value; }
  virtual int getAttribute() const { return attribute_; }
  /// What the last receiver of the buffer left: a Win32 code.
  virtual int getStatus() const { return status_; }
  virtual void append(const unsigned char* bytes, size_t count);
  virtual void append(const Data& other);
  virtual void clear();
  /// Makes `bytes` the only unread content, in the place of the last ones: a buffer filled to its full size
  /// takes a shorter record. False when fewer than `count` bytes are unread.
  virtual bool setTail(const unsigned char* bytes, size_t count);

  void assign(const unsigned char* bytes, size_t count);
  void assign(size_t count, unsigned char fill);
  /// Whether the unread bytes begin with the other's.
  bool beginsWith(const Data& other) const;
  void resetPositions();

private:
  std::vector<unsigned char> storage_;
  size_t position_ = 0;
  int status_ = 0;
  int attribute_ = 0;
};

}  // namespace kiv
