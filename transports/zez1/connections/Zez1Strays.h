#pragma once
#include <array>
#include <vector>

#include "framework/base/CriticalSection.h"
#include "framework/base/Data.h"

namespace kiv {

/// A chunk that the device did not get may be late instead of lost, and the device takes whatever bears the number
/// that it expects. When other bytes go out under that number (the smaller repeat, or a chunk of the next round of
/// numbers), the acknowledgement does not say which it took:
///
///     host                              device
///     4: 300 bytes ------.
///     which was last? ----|----------->  3
///                         '----------->  takes 300 bytes, acknowledges 4
///     4: 200 bytes ------------------->  drops them, acknowledges 4      the host would send 100 bytes twice
///
/// So such a number is contested, and only one course counts as good: the chunk is acknowledged at once, and once.
/// Everything else raises the alarm, also an acknowledgement that the network has merely doubled. What cannot show is
/// a stray that arrives while its rival, or one of the two acknowledgements, is lost: datagram for datagram, the host
/// then hears what it hears when the stray is lost.
///
/// Any thread may call this.
class Zez1Strays {
public:
  static constexpr DWORD kLifetime = 60'000;  // no network keeps a datagram for longer

  /// The device has not got a chunk that was sent at that tick.
  void add(BYTE number, const Data& chunk, DWORD sent);

  /// Before a frame goes out: a chunk, or none to ask for the number of the last one.
  void noteSent(BYTE number, const Data& chunk);
  void noteAcknowledgement(BYTE number);
  /// The device has something with that number, but its acknowledgement has not come.
  void noteUnheard(BYTE number);
  /// Whether the device may have that chunk although it was heard to say no: the answer may have been to an older
  /// question, or a copy of one.
  bool isDenialDoubtful(BYTE number);
  /// A session numbers its chunks anew.
  void restart();

  void raiseAlarm();
  /// Answers true once for all that has happened since the last time.
  bool takeAlarm();

private:
  struct Stray {
    BYTE number;
    Data chunk;
    DWORD sent;
  };
  struct Tally {
    bool isContested = false;
    int due = 1;  // the acknowledgements that may still come
  };

  CriticalSection lock_;
  std::vector<Stray> strays_ GUARDED_BY(lock_);
  std::array<Tally, 256> tallies_ GUARDED_BY(lock_);  // by number
  bool hasEchoes_ GUARDED_BY(lock_) = false;  // an acknowledgement has come that nothing had asked for
  bool isAlarmed_ GUARDED_BY(lock_) = false;
};

}  // namespace kiv
