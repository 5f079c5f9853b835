#include "client/loader/recorder/Recorder.h"

#include <atomic>

#include "api/Calls.h"

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

namespace kiv {
namespace {

std::atomic<RecorderPlayer*> player;

void note(RecordedCall& call, LONG number) {
  if (call.clientId == 0)
    call.clientId = number;
  else
    call.numbers.push_back(number);
}
void note(RecordedCall& call, DWORD number) {
  call.handle = number;
}
void note(RecordedCall& call, LONG* number) {
  call.out = number;
}
void note(RecordedCall& call, DWORD* number) {
  call.out = number;
}
void note(RecordedCall& call, char* buffer) {
  call.buffer = buffer;
}
void note(RecordedCall& call, BYTE* buffer) {
  call.buffer = buffer;
}
void note(RecordedCall& call, const BYTE* data) {
  call.data = data;
}
void note(RecordedCall& call, const char* text) {
  call.texts.push_back(text);
}
template <class Result, class... Values>
void note(RecordedCall& call, Result (*callback)(Values...)) {
  call.callback = reinterpret_cast<void*>(callback);
}
void note(RecordedCall&, const void*) {}

template <class... Values>
LONG record(const char* name, Values... values) {
  RecordedCall call{name};
  (note(call, values), ...);
  return player ? player.load()->play(call) : ERROR_SUCCESS;
}

}  // namespace

#define KIV_EXPORT(function, method, ...)                                       \
  extern "C" __declspec(dllexport) LONG function(KIV_PARAMETERS(__VA_ARGS__)) { \
    return record(#function __VA_OPT__(, ) KIV_NAMES(__VA_ARGS__));             \
  }
KIV_CLIENT_CALLS(KIV_EXPORT)

extern "C" __declspec(dllexport) void RecorderPlay(RecorderPlayer* part) {
  player = part;
}

}  // namespace kiv
