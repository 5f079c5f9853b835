// Stands in for the client library.

#include "client/loader/recorder/Recorder.h"

#include <atomic>

#include "api/Calls.h"

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

namespace kiv {
namespace {

std::atomic<RecorderPlayer*> player;

LONG play(const char* call, LONG clientId = 0, DWORD handle = 0, void* argument = nullptr) {
  return player ? player.load()->play(call, clientId, handle, argument) : ERROR_SUCCESS;
}

LONG next(const char* call, LONG* clientId, const char*) {
  return play(call, 0, 0, clientId);
}
LONG next(const char* call, LONG clientId, DWORD handle, LONG, AlertCallback* callback) {
  return play(call, clientId, handle, reinterpret_cast<void*>(callback));
}
template <class... Rest>
LONG next(const char* call, LONG clientId, DWORD handle, Rest...) {
  return play(call, clientId, handle);
}
template <class... Rest>
LONG next(const char* call, Rest...) {
  return play(call);
}

}  // namespace

#define KIV_EXPORT(function, method, ...)                                       \
  extern "C" __declspec(dllexport) LONG function(KIV_PARAMETERS(__VA_ARGS__)) { \
    return next(#function __VA_OPT__(, ) KIV_NAMES(__VA_ARGS__));               \
  }
KIV_CLIENT_CALLS(KIV_EXPORT)

extern "C" __declspec(dllexport) void RecorderPlay(RecorderPlayer* part) {
  player = part;
}

}  // namespace kiv
