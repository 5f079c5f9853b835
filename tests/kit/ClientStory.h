/*
 * Starts an all-in-one, waits until it is plugged in, and then lets start() run the host, fetch a
 * client id and search USB1 with it.
 */
#pragma once
#include "tests/kit/Caller.h"
#include "tests/kit/SystemStory.h"

namespace kiv {

/// This program and others share an all-in-one on the first USB port.
class ClientStory : public SystemStory {
protected:
  inline static const std::string kEnd = "\x1B*\x82" + std::string(4, '\0') + "\xAC";
  inline static const std::string kLetter = "\x1B@Hello\f" + kEnd;

  ClientStory() {
    set("Settings", "CpdPrinterMwo", 0);
    device_.waitForOutput("plugged into port");
  }
  // Discovery comes last because it needs the id that call_.start() puts into id_.
  void start() {
    run("VR__duze.exe -resume");
    ASSERT_EQ(call_.start(id_), 0);
    ASSERT_EQ(call_(api::KivDiscovery(), id_, "USB1", ""), 0);
  }
  void end() { EXPECT_EQ(call_(api::KivUninitialize()), 0); }

  platform::Program device_ = computer().start("allinone");
  const Caller call_;
  LONG id_ = 0;
};

}  // namespace kiv
