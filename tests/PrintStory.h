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

  std::optional<platform::Program> spooler_ = startPrinting();
  std::optional<platform::Program> device_;
};

}  // namespace kiv
