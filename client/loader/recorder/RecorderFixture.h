#pragma once
#include <gmock/gmock.h>

#include <atomic>
#include <functional>

#include "client/loader/recorder/Recorder.h"
#include "framework/base/Guarded.h"
#include "platform/computer/Computer.h"

namespace kiv {

/// The recorder plays a library, and the test says what it does: unless told otherwise all calls succeed, and the
/// clients' ids are 4711, 4712 ...
///
/// The test program has to NEED the target "recorder".
class RecorderFixture : public testing::Test, private RecorderPlayer {
protected:
  using Lines = std::vector<std::string>;

  explicit RecorderFixture(const std::string& deliveredName) { module_ = playAs(deliveredName); }
  ~RecorderFixture() override {
    for (HMODULE module : modules_) {
      setPlayer(module, nullptr);
      FreeLibrary(module);
    }
  }

  /// One more library with the same part.
  HMODULE playAs(const std::string& deliveredName) {
    platform::Computer::own().install("recorder.dll", deliveredName);
    modules_.push_back(LoadLibraryA(deliveredName.c_str()));
    setPlayer(modules_.back(), this);
    return modules_.back();
  }

  /// What was called since the last time: "OpenPrinter 4711 8193".
  Lines called() {
    return calls_.change([](Lines& calls) { return std::exchange(calls, {}); });
  }

  std::function<LONG(const RecordedCall& call)> part_ = [](const RecordedCall&) { return ERROR_SUCCESS; };
  HMODULE module_;

private:
  static void setPlayer(HMODULE module, RecorderPlayer* player) {
    reinterpret_cast<void (*)(RecorderPlayer*)>(GetProcAddress(module, "RecorderPlay"))(player);
  }
  LONG play(const RecordedCall& call) override {
    std::string name(call.name + 3);
    if (name == "GetClientId") *static_cast<LONG*>(call.out) = ++lastId_;
    LONG code = part_(call);
    if (call.handle) name += " " + std::to_string(call.clientId) + " " + std::to_string(call.handle);
    calls_.change([&](Lines& calls) { calls.push_back(name); });
    return code;
  }

  std::vector<HMODULE> modules_;
  std::atomic<LONG> lastId_ = 4710;
  Guarded<Lines> calls_;
};

}  // namespace kiv
