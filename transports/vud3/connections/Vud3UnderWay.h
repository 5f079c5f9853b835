#pragma once
#include <algorithm>
#include <deque>
#include <utility>

#include "transports/ip/TcpSocket.h"

namespace kiv {

/// The end of the print data that a channel has taken, for as long as the device may not have it yet. When the channel
/// is lost, the next one begins with what never arrived.
class Vud3UnderWay {
public:
  /// The channel has taken the data. No more than TcpSocket::kMostInFlight bytes before them can still be lost.
  void add(Data data) {
    if (data.size() == 0) return;  // the channel is at its end: all before may be lost
    for (; !sent_.empty() && size_ - sent_.front().size() >= kMost; sent_.pop_front())
      size_ -= sent_.front().size();
    size_ += data.size();
    sent_.push_back(std::move(data));
  }
  /// It has ended, and the device did not acknowledge the last bytes.
  void lose(size_t count) {
    Data lost;
    size_t arrived = size_ - std::min(count, size_);
    for (Data& data : sent_) {
      const size_t skipped = std::min(arrived, data.size());
      data.consume(skipped, false);
      arrived -= skipped;
      lost.append(data);
    }
    lost.append(lost_);  // it was lost before, and has not been written again
    *this = {};
    lost_ = std::move(lost);
  }
  /// What is to be written again. The caller gives back what he did not get rid of.
  Data takeLost() { return std::exchange(lost_, Data()); }
  void giveBack(const Data& lost) { lost_ = lost; }

private:
  static constexpr size_t kMost = TcpSocket::kMostInFlight;

  std::deque<Data> sent_;
  size_t size_ = 0;
  Data lost_;
};

}  // namespace kiv
