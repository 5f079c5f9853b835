#pragma once
#include <libusb-1.0/libusb.h>

#include <map>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "platform/devices/usb/UsbDevice.h"
#include "platform/programs/cable/PortNumbers.h"

namespace platform {

/// A device that is plugged into the machine itself. As long as this lives, it is on the computer's emulated bus, too:
///
///   programs --- UsbDevice --- a thread for each pipe --- libusb --- device
///
/// Its interfaces are taken from the kernel's drivers, and given back at the end.
class RealDevice {
public:
  /// Null for one that is no printer. Throws std::runtime_error, with a sentence for people, when a printer cannot be
  /// had or is of another family: that one does not notice that it was asked.
  static std::unique_ptr<RealDevice> take(libusb_device* device, PortNumbers& ports);
  ~RealDevice();
  RealDevice(const RealDevice&) = delete;

  bool is(const libusb_device* device) const { return device == device_.get(); }
  /// "USB002, 12ab:0042 AB12"
  const std::string& name() const { return name_; }

private:
  struct Panel {
    bool hasReportId = true;
    size_t packetSize = 0;  // on the cable; programs see whole reports
  };
  struct Ended {
    libusb_transfer_status status;
    size_t count;
  };

  RealDevice(libusb_device* device, PortNumbers& ports);
  /// What it is, with all that programs can use of it. False when it is none of ours.
  bool describe();
  /// False when it has gone again, or is not quite there yet: then it is announced once more.
  bool open();
  std::string askId(const libusb_config_descriptor& configuration,
                    const libusb_interface_descriptor& setting);
  std::string text(uint8_t index);
  /// Where it is plugged in, as the kernel calls it: "1-2.4".
  std::string place() const;
  void add(const libusb_interface_descriptor& setting);
  void claim(const libusb_interface_descriptor& setting);
  Panel getPanel(UsbInterface& interface, int number);
  void plug();

  const UsbPipe& pipeOf(UsbPipeName name) const {
    return description_.interfaces[name.interface].pipes[name.pipe];
  }
  void carryOut(UsbPipeName pipe);
  void carryIn(UsbPipeName pipe);
  /// Until it has ended by itself, or no program wants it any more.
  Ended transfer(UsbPipeName pipe, std::string& bytes);

  const std::unique_ptr<libusb_device, decltype(&libusb_unref_device)> device_;
  PortNumbers& ports_;
  std::unique_ptr<libusb_device_handle, decltype(&libusb_close)> handle_{nullptr, libusb_close};
  UsbDescription description_{};
  std::map<size_t, Panel> panels_;  // by their number in the description
  std::vector<int> claimed_;
  std::string name_;
  UsbDevice usb_;
  std::vector<std::thread> threads_;
};

}  // namespace platform
