#pragma once
// A device on the emulated USB, for programs that play one. What it says and does is theirs; this is the
// plug, the pipes and the descriptors.
//
//   UsbDevice device;
//   device.plug({.vendor = 0x12AB, .product = 0x0042, .serialNumber = "AB12", .port = 1,
//                .interfaces = {{UsbClass::kPrinter, "\\\\?\\prn1", "MFG:Vorn;CMD:CPDNPA00;"}}});
//   while (auto data = device.take({.interface = 0, .pipe = 0}, 10min))
//     device.send({.interface = 0, .pipe = 1}, answerTo(data->bytes));
//
// A program's write completes when the device has taken all of it, its read when the device has sent
// something. Any thread may call.

#include <chrono>
#include <memory>

#include "platform/devices/usb/UsbDescription.h"
#include "platform/devices/usb/UsbQueue.h"

namespace platform {

/// Numbers as in the description.
struct UsbPipeName {
  size_t interface;
  size_t pipe;

  auto operator<=>(const UsbPipeName&) const = default;
};

struct UsbState;

class UsbDevice {
public:
  UsbDevice();
  /// Unplugs it.
  ~UsbDevice();

  /// Programs find it when this returns. What is plugged in already is unplugged first: so it moves to
  /// another port or path. Throws std::runtime_error, also when a printer sits at that port.
  void plug(const UsbDescription& description);
  /// What programs have begun ends with 31, and what nobody has read is gone. So does the end of this
  /// process, however it ends.
  void unplug();

  /// One transfer, which may be empty, for whoever reads next; from a panel a report for each of its open
  /// handles. Does not wait. What is not plugged in sends nothing.
  void send(UsbPipeName pipe, std::string transfer);

  /// Waits until a program waits for more than has been sent. False when the limit has passed.
  bool waitForReader(UsbPipeName pipe, std::chrono::milliseconds limit);

  /// Takes what programs write, at most so many bytes and never of two writes. Nothing when the limit has
  /// passed.
  std::optional<UsbData> take(UsbPipeName pipe, std::chrono::milliseconds limit,
                              size_t most = std::string::npos);
  /// No paper: `take` gets nothing from that pipe, and programs' writes wait, until it is released.
  void hold(UsbPipeName pipe, bool held);

  // For a program that carries the data on to another device. All of these return when the plug is pulled.

  /// Waits for a program that writes. Unlike with `take` the write goes on until `took` says what has become of it
  /// there. Nothing: unplugged.
  std::optional<UsbData> offer(UsbPipeName pipe, size_t most);
  /// So many bytes have arrived. With a code the write ends there.
  void took(UsbPipeName pipe, size_t count, DWORD code = ERROR_SUCCESS);
  /// Waits for a program that reads, and answers for how much it has room; at once for a panel. 0: unplugged.
  size_t waitForRoom(UsbPipeName pipe);
  /// Ends that read with a code.
  void refuse(UsbPipeName pipe, DWORD code);

  /// Waits for the end of a transfer. False as soon as no program waits for it any more.
  bool waitForEnd(UsbPipeName pipe, const bool& hasEnded);
  void waitForEnd(const bool& hasEnded);
  /// It has ended: sets that, and tells who waits.
  void end(bool& hasEnded);

private:
  const std::shared_ptr<UsbState> state_;
};

}  // namespace platform
