#pragma once
#include <windows.h>

namespace kiv {

/// The test's part in the library "recorder", which has the public calls and does nothing itself. The test loads it
/// too, so that it stays when its users let it go, and calls "RecorderPlay" with its part.
class RecorderPlayer {
public:
  virtual ~RecorderPlayer() = default;
  /// On the thread that calls. Numbers that a call does not have are 0; `argument` is what follows them.
  virtual LONG play(const char* call, LONG clientId, DWORD handle, void* argument) = 0;
};

}  // namespace kiv
