#pragma once
#include "platform/devices/functions/Line.h"

namespace platform {

class UsbLine : public Line {
public:
  explicit UsbLine(UsbDevice& device) : device_(device) {}

  std::optional<std::string> take(UsbPipeName pipe, std::chrono::milliseconds limit) override {
    auto data = device_.take(pipe, limit);
    return data ? std::optional(std::move(data->bytes)) : std::nullopt;
  }
  void send(UsbPipeName pipe, const std::string& bytes) override { device_.send(pipe, bytes); }
  bool waitForReader(UsbPipeName pipe, std::chrono::milliseconds limit) override {
    return device_.waitForReader(pipe, limit);
  }

private:
  UsbDevice& device_;
};

}  // namespace platform
