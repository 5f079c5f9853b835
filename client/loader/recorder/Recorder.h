#pragma once
#include <windows.h>

#include <vector>

namespace kiv {

/// A call as the recorder gets it, with those of its arguments that it has.
struct RecordedCall {
  const char* name;  // "KivOpenPrinter"
  LONG clientId = 0;
  DWORD handle = 0;
  void* out = nullptr;         // the number that is asked for
  void* callback = nullptr;    // the client's function
  void* buffer = nullptr;      // what is to be filled
  const BYTE* data = nullptr;  // what is sent
  std::vector<const char*> texts = {};
  std::vector<LONG> numbers = {};  // but for the client's id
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
