#pragma once
#include <windows.h>

namespace kiv {

/// How much goes into a datagram: more each time, until one is lost. Then it stays at what has gone through.
class Zez1ChunkSize {
public:
  size_t get() const { return again_ ? again_ : next_; }

  /// The next one has the size of that which was lost. Not for ever: its size may be why.
  void insistOn(size_t size) { again_ = ++insisted_ <= kMostInsisted ? size : 0; }

  void adjust(size_t size, bool isTaken) {
    again_ = 0;
    if (isTaken) insisted_ = 0;
    if (size < confirmed_ || (isTaken && size < next_)) return;  // the end of a document proves nothing
    if (isTaken && !isFrozen_) {
      confirmed_ = next_;
      if (next_ < kLargest) next_ += kStep;
    } else {
      next_ = confirmed_;
      isFrozen_ = true;
    }
  }

private:
  static constexpr size_t kStep = 100, kLargest = 1400;
  static constexpr int kMostInsisted = 4;

  size_t next_ = kStep;
  size_t confirmed_ = kStep;
  bool isFrozen_ = false;
  size_t again_ = 0;
  int insisted_ = 0;
};

}  // namespace kiv
