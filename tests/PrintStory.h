#pragma once
#include <optional>

#include "tests/SystemStory.h"

namespace kiv {

/// The spooler runs, the monitor stands in it, and the printer Office is on the USB port of an all-in-one.
class PrintStory : public SystemStory {
protected:
  PrintStory() {
    run("VR__duze.exe -resume");
    // The installation waits for 5 seconds here and there.
    computer().setClockSpeed(100);
    run("VR__duze.exe -addmonitor");
    startSpooler();
    computer().setClockSpeed(1);
    run("spool printer add Office --port USB001 --monitor \"" + std::string(kMonitor) + "\"");
  }

  static constexpr char kMonitor[] = "Vorn X100 Series Port";

  void startSpooler() {
    spooler_.emplace(computer().start("spoolsv"));
    spooler_->waitForOutput("ready");
    while (spool("monitors").find("vr__zivo.dll     works") == std::string::npos) Sleep(100);
  }
  void plugIn(const std::string& options = "") {
    device_.emplace(computer().start("allinone " + options));
    device_->waitForOutput("plugged into port");
  }

  static std::string write(const std::string& name, const std::string& content) {
    std::string path = computer().root() / name;
    std::ofstream(path, std::ios::binary) << content;
    return path;
  }
  /// What the device has received as its n-th document.
  static std::string getDocument(int number, const std::string& serial = "AB12") {
    std::ifstream file(
        computer().file("C:\\allinone\\" + serial + "\\document-" + std::to_string(number) + ".prn"),
        std::ios::binary);
    return std::string(std::istreambuf_iterator<char>(file), {});
  }
  static std::string spool(const std::string& command) {
    platform::Program program = computer().start("spool " + command);
    uint32_t code = program.wait(std::chrono::seconds(100));
    return program.output() + (code ? "exit " + std::to_string(code) : "");
  }

  std::optional<platform::Program> spooler_, device_;
};

}  // namespace kiv
