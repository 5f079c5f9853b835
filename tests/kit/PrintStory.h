#pragma once
#include "tests/kit/SystemStory.h"

namespace kiv {

/// The spooler runs, the monitor stands in it, and the printer Office is on the USB port of an all-in-one.
class PrintStory : public SystemStory {
protected:
  static constexpr char kMonitor[] = "Vorn X100 Series Port";
  static constexpr char kReplaced[] = "Another printer has its address";  // what people read then

  void plugIn(const std::string& options = "") {
    device_.emplace(computer().start("allinone " + options));
    device_->waitForOutput("plugged into port");
  }

  /// Office is on the network instead, and so is the printer Store. The spooler searches when it is asked for its
  /// ports.
  void connectToNetwork() {
    device_.emplace(computer().start("netdev " + computer().address(20) + ",0200001A2B3C,1,12AB3456 " +
                                     computer().address(21) + ",0200001A2B3D,1,12AB3456"));
    device_->waitForOutput("2: on");
    EXPECT_THAT(spool("ports"), testing::HasSubstr("Vorn_X100_Series_1A2B3D_P1"));
    addPrinter("Office", "Vorn_X100_Series_1A2B3C_P1");
    addPrinter("Store", "Vorn_X100_Series_1A2B3D_P1");
  }
  /// The printer of that name is one that speaks in numbered datagrams.
  void connectToOlderNetwork(const std::string& name) {
    device_.emplace(computer().start("zez1dev " + computer().address(50) + ",0200001A2B3C,DEMO,12AB3456"));
    device_->waitForOutput("on, at");
    search("ZEZ1");
    addPrinter(name, "Vorn_X100_Series_1a2b3c");
  }
  /// It goes, and others come.
  void replaceDevice(const std::string& command) {
    device_->tell("quit");
    device_->wait();
    device_.emplace(computer().start(command));
    device_->waitForOutput("on, at");
  }
  static void addPrinter(const std::string& name, const std::string& port) {
    run("spool printer add " + name + " --port " + port + " --monitor \"" + kMonitor + "\"");
  }

  void search(const char* transport) {
    LONG id = 0;
    ASSERT_EQ(call<api::KivInitialize>(), 0);
    ASSERT_EQ(call<api::KivGetClientId>(&id, nullptr), 0);
    ASSERT_EQ(call<api::KivDiscovery>(id, transport, ""), 0);
    EXPECT_EQ(call<api::KivUninitialize>(), 0);
  }

  /// From now on the printer, by default the one on the first port, is asked to report the end of each job.
  void askForTrueEnd(const char* transport = "USB1", const char* printer = "8193") {
    search(transport);
    killHost();  // the next one reads the record anew
    RegistryKey devices("Software\\VornInkJet\\Kiv\\Shared\\PrinterStore");
    std::string device;
    ASSERT_TRUE(devices.getValue(printer, device));
    devices.setValue(printer, device + "<TrueEndOfJob>1</TrueEndOfJob>");
  }

  /// Each wait on the way is longer than a step, so nobody sleeps through the time.
  static void letPass(std::chrono::seconds time) {
    for (; time.count() > 0; --time) {
      computer().jumpClock(std::chrono::seconds(1));
      Sleep(20);
    }
  }
  /// All the while the only document is on its way.
  void expectToWait(int minutes) {
    for (int minute = 0; minute < minutes; ++minute) {
      letPass(std::chrono::minutes(1));
      EXPECT_THAT(spool("jobs"), testing::AllOf(testing::HasSubstr(" printing"),
                                                testing::Not(testing::HasSubstr(" printed"))))
          << minute;
    }
  }

  /// Until `spool jobs` says so. With every look, that much time flies.
  void waitForJobs(const std::string& text, std::chrono::milliseconds step = {}) {
    for (int look = 0; spool("jobs").find(text) == std::string::npos; ++look) {
      ASSERT_LT(look, 1200) << text << " does not appear in:\n" << spool("jobs") << device_->output();
      computer().jumpClock(step);
      Sleep(50);
    }
  }

  static std::string write(const std::string& name, const std::string& content) {
    std::string path = computer().root() / name;
    std::ofstream(path, std::ios::binary) << content;
    return path;
  }

  std::optional<platform::Program> spooler_ = startPrinting();
  std::optional<platform::Program> device_;
};

}  // namespace kiv
