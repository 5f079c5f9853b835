#pragma once
#include "platform/devices/usb/UsbState.h"

namespace platform {

/// The socket by which programs find a device: there from its making to its end.
class UsbListener : public BusSocket {
public:
  /// Throws std::system_error.
  static std::shared_ptr<UsbListener> make(const std::shared_ptr<UsbState>& device);
  ~UsbListener() override;

  const std::string& name() const { return name_; }

private:
  UsbListener(Descriptor socket, std::string name, const std::shared_ptr<UsbState>& device)
      : BusSocket(std::move(socket)), name_(std::move(name)), device_(device) {}

  void ready() override;

  const std::string name_;
  const std::weak_ptr<UsbState> device_;
};

}  // namespace platform
