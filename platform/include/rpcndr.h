#pragma once
// The bytes of a call: numbers of 32 bits, little-endian, each at a multiple of four.
//
//   bytes = count byte*count zeros          text = bytes that end in their only NUL
//
// What comes from another process may be anything: a reader never leaves its message, and says in the end
// whether it was a sound one.

#include <cstring>
#include <utility>

#include "winerror.h"

namespace ndr {

/// What one array may hold, in either direction.
constexpr LONG kMost = 16 << 20;

constexpr size_t padded(size_t size) {
  return (size + 3) & ~size_t{3};
}

class Writer {
public:
  /// Only counts.
  Writer() = default;
  /// The buffer has room for as much as another one has counted.
  explicit Writer(void* buffer) : next_(static_cast<BYTE*>(buffer)) {}

  void number(ULONG value) {
    if (BYTE* place = advance(sizeof value)) std::memcpy(place, &value, sizeof value);
  }
  void bytes(const void* data, size_t count) {
    number(static_cast<ULONG>(count));
    BYTE* place = advance(padded(count));
    if (!place || count == 0) return;
    std::memset(place + padded(count) - 4, 0, 4);
    std::memcpy(place, data, count);
  }
  /// So many zeros, to be filled where they stand. Null when only counting.
  BYTE* space(size_t count) {
    BYTE* place = advance(padded(count));
    if (place) std::memset(place, 0, padded(count));
    return place;
  }

  size_t size() const { return size_; }

private:
  BYTE* advance(size_t size) {
    size_ += size;
    return next_ ? std::exchange(next_, next_ + size) : nullptr;
  }

  BYTE* next_ = nullptr;
  size_t size_ = 0;
};

class Reader {
public:
  Reader(void* buffer, size_t size) : next_(static_cast<BYTE*>(buffer)), left_(size) {}

  /// 0 when there is none.
  ULONG number() {
    ULONG value = next();
    space(sizeof value);
    return value;
  }
  /// The number that comes next, which stays there.
  ULONG next() const {
    ULONG value = 0;
    if (left_ >= sizeof value) std::memcpy(&value, next_, sizeof value);
    return value;
  }
  /// So many bytes, where they stand in the message; null when they are not all there.
  BYTE* space(size_t count) {
    if (left_ < count || left_ < padded(count)) {
      spoil();
      return nullptr;
    }
    left_ -= padded(count);
    return std::exchange(next_, next_ + padded(count));
  }

  /// From then on there is nothing more to read.
  void spoil() {
    isSpoilt_ = true;
    left_ = 0;
  }
  bool isSpoilt() const { return isSpoilt_; }

private:
  BYTE* next_;
  size_t left_;
  bool isSpoilt_ = false;
};

}  // namespace ndr
