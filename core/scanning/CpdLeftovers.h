#pragma once
#include "core/device/Connection.h"
#include "framework/base/Guarded.h"

namespace kiv {

/// What a Cpd scanner may still have to say to earlier commands when a scan starts. All ends look alike, and so do
/// most answers: the next scan would be over before it has begun. But the scanner does one thing after the other, so
/// one more question parts them:
///
///   host      abort                                 version?   go
///   scanner   rest of the old picture, ends of it   version    the new picture, its end
///
/// There are two ends when the abort comes as the scan ends by itself. While nothing is canceled and all answers come
/// in time, nothing is asked. Each scanner has one of these, also while nobody has it open.
class CpdLeftovers {
public:
  /// Tells the scanner to end its scan, and answers the write's code. One that stands still takes nothing.
  int abort(Connection& bidi);
  bool isAborted() const { return state_.get().isAborted; }

  /// A scan was canceled, and its end has come or not.
  void expectAfterScan(bool hasEnded);
  /// The host before this one was killed in a scan.
  void expectRestOfScan() { state_.set({.isExpected = true, .hasPicture = true, .isAborted = false}); }
  /// A question was not answered in time.
  void expectAnswer();
  /// The scanner was lost, and has forgotten all that.
  void forget() { state_.set({}); }

  /// Before a scan starts: asks the question, if there is need. Answers the write's code.
  int part(Connection& bidi);
  /// For all that comes during a scan, on the transport's thread: whether it belongs to something earlier.
  bool take(const Data& frame);

private:
  struct State {
    bool isExpected = false;  // until the version comes
    bool hasPicture = false;  // else a picture can only be the new one
    bool isAborted = true;
  };
  Guarded<State> state_;
};

}  // namespace kiv
