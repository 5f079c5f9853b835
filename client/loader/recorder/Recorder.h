#pragma once
#include <windows.h>

namespace kiv {

/// A call as the recorder gets it, with those of its arguments that it has.
struct RecordedCall {
  const char* name;  // "KivOpenPrinter"
  LONG clientId = 0;
  DWORD handle = 0;
  void* out = nullptr;       // the first number that is asked for
  void* callback = nullptr;  // the client's function
};

/// The test's part in the library "recorder", which has the public calls and does nothing itself: it stands in for
/// the client library and for the system library. The test loads it too, so that it stays when its users let it go,
/// and calls "RecorderPlay" with its part.
class RecorderPlayer {
public:
  virtual ~RecorderPlayer() = default;
  /// On the thread that calls; answers the call's code.
  virtual LONG play(const RecordedCall& call) = 0;
};

}  // namespace kiv
