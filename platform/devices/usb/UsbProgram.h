#pragma once
#include "platform/devices/usb/UsbState.h"

namespace platform {

/// What a program has open of the device: one handle. All with the device's lock held.
class UsbProgram : public BusLink, public std::enable_shared_from_this<UsbProgram> {
public:
  UsbProgram(Descriptor connection, const std::shared_ptr<UsbState>& device);

  /// A report of that panel; nothing happens when this is a handle of something else.
  void report(size_t panel, const std::string& bytes);

  /// Whether somebody waits for data of that pipe.
  bool isReading(UsbPipeName pipe) const;

private:
  void received(const BusFrame& request, std::string_view bytes) override;
  void lost() override;
  size_t longestExpected() const override { return std::string::npos; }

  std::string list() const;
  bool open(std::string_view path);
  void transfer(const BusFrame& request, std::string_view bytes);
  void control(const BusFrame& request, std::string_view input);
  void answer(const BusFrame& request, DWORD code, std::string_view bytes = {});

  const std::shared_ptr<UsbState> device_;
  const uint32_t handle_;
  size_t interface_ = std::string::npos;
  UsbQueue* in_ = nullptr;
  UsbQueue* out_ = nullptr;
  UsbQueue reports_;
};

}  // namespace platform
