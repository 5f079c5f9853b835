#pragma once
#include <gmock/gmock.h>

#include <functional>

#include "client/loader/recorder/Recorder.h"
#include "framework/Guarded.h"
#include "platform/computer/Computer.h"

namespace kiv {

/// The recorder plays a library, and the test says what it does: unless told otherwise all calls succeed, and the
/// clients' ids are 4711, 4712 ...
///
/// The test program has to NEED the target "recorder".
class RecorderFixture : public testing::Test, private RecorderPlayer {
protected:
  using Lines = std::vector<std::string>;

  explicit RecorderFixture(const std::string& deliveredName) {
    platform::Computer::own().install("recorder.dll", deliveredName);
    module_ = LoadLibraryA(deliveredName.c_str());
    setPlayer(this);
  }
  ~RecorderFixture() override {
    setPlayer(nullptr);
    FreeLibrary(module_);
  }

  /// What was called since the last time: "OpenPrinter 4711 8193".
  Lines called() {
    return calls_.change([](Lines& calls) { return std::exchange(calls, {}); });
  }

  std::function<LONG(const RecordedCall& call)> part_ = [](const RecordedCall&) { return ERROR_SUCCESS; };
  HMODULE module_;

private:
  void setPlayer(RecorderPlayer* player) {
    reinterpret_cast<void (*)(RecorderPlayer*)>(GetProcAddress(module_, "RecorderPlay"))(player);
  }
  LONG play(const RecordedCall& call) override {
    std::string name(call.name + 3);
    if (name == "GetClientId") *static_cast<LONG*>(call.out) = ++lastId_;
    LONG code = part_(call);
    if (call.handle) name += " " + std::to_string(call.clientId) + " " + std::to_string(call.handle);
    calls_.change([&](Lines& calls) { calls.push_back(name); });
    return code;
  }

  LONG lastId_ = 4710;
  Guarded<Lines> calls_;
};

}  // namespace kiv
