#pragma once
#include <gtest/gtest.h>

#include <regex>

#include "platform/computer/Computer.h"
#include "platform/computer/TestKey.h"

namespace kiv {

/// The log of the windows is on: as long as the test runs, objects that are made begin to write it.
class GuiLogFixture : public testing::Test {
protected:
  GuiLogFixture() { setGuiLog(1); }
  ~GuiLogFixture() override { setGuiLog(0); }

  static void setGuiLog(DWORD value) {
    TestKey("SOFTWARE\\QUENLOR").set("GUILOG", {reinterpret_cast<char*>(&value), sizeof value}, REG_DWORD);
  }

  /// What came since the last time, without the time stamps. Fails the test where one is missing.
  std::string readLog() {
    static const std::regex kStamp(R"((^|\n)\d\d:\d\d:\d\d <[A-Z][a-z]+ \d\d, \d{4}>  (?=\())");
    const std::string text = platform::Computer::own().read("C:\\vrkagui.log");
    std::string added = text.substr(read_);
    read_ = text.size();
    return std::regex_replace(added, kStamp, "$1");
  }

private:
  size_t read_ = platform::Computer::own().read("C:\\vrkagui.log").size();
};

}  // namespace kiv
