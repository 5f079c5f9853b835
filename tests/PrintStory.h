#pragma once
#include "tests/SystemStory.h"

namespace kiv {

/// The spooler runs, the monitor stands in it, and the printer Office is on the USB port of an all-in-one.
class PrintStory : public SystemStory {
protected:
  static constexpr char kMonitor[] = "Vorn X100 Series Port";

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
  /// Starts spooler and host anew, the host as a program of ours in the place of the service.
  platform::Program startOwnHost() {
    spooler_->kill();
    run("VR__duze.exe -suspend");
    run("VR__duze.exe -resume");
    platform::Program host = computer().start("VR__duze.exe -embedding");
    spooler_.emplace(startSpooler());
    return host;
  }

  std::optional<platform::Program> spooler_ = startPrinting();
  std::optional<platform::Program> device_;
};

}  // namespace kiv
