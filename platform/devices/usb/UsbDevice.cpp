#include "platform/devices/usb/UsbDevice.h"

#include <algorithm>
#include <stdexcept>

#include "platform/devices/usb/UsbListener.h"
#include "platform/devices/usb/UsbProgram.h"
#include "platform/usb/Plugged.h"

namespace platform {

// Of two printers that come at the same moment the first one stays.
static bool isPortTaken(const UsbDescription& printer, const std::string& name) {
  auto isPrinter = [](const UsbInterface& interface) { return interface.kind == UsbClass::kPrinter; };
  if (!printer.port || std::ranges::none_of(printer.interfaces, isPrinter)) return false;
  for (const auto& device : pluggedDevices()) {
    if (device->name == name) return false;
    for (const BusEntry& entry : device->interfaces)
      if (entry.portNumber == printer.port) return true;
  }
  return false;
}

UsbDevice::UsbDevice() : state_(std::make_shared<UsbState>()) {}

UsbDevice::~UsbDevice() {
  unplug();
}

void UsbDevice::plug(const UsbDescription& description) {
  unplug();
  std::string name;
  {
    std::scoped_lock lock(state_->lock);
    state_->description = completed(description);
    state_->listener = UsbListener::make(state_);
    name = state_->listener->name();
  }
  if (!isPortTaken(description, name)) return;
  unplug();
  throw std::runtime_error("there is a printer at port " + std::to_string(description.port) + " already");
}

void UsbDevice::unplug() {
  std::scoped_lock lock(state_->lock);
  state_->listener = nullptr;
  for (auto& program : state_->programs) program->hangUp();
  state_->programs.clear();
  for (auto& [name, queue] : state_->queues) queue.clear();
  state_->changed.notify_all();
}

void UsbDevice::send(UsbPipeName pipe, std::string transfer) {
  std::scoped_lock lock(state_->lock);
  if (!state_->listener) return;
  if (state_->description.interfaces.at(pipe.interface).kind != UsbClass::kPanel)
    return state_->queues[pipe].send(std::move(transfer));
  for (auto& program : state_->programs) program->report(pipe.interface, transfer);
}

bool UsbDevice::waitForReader(UsbPipeName pipe, std::chrono::milliseconds limit) {
  std::unique_lock lock(state_->lock);
  return state_->changed.wait_for(lock, limit, [&] {
    return std::ranges::any_of(state_->programs, [&](auto& program) { return program->isReading(pipe); });
  });
}

std::optional<UsbData> UsbDevice::take(UsbPipeName pipe, std::chrono::milliseconds limit, size_t most) {
  std::unique_lock lock(state_->lock);
  UsbQueue& queue = state_->queues[pipe];
  std::optional<UsbData> data;
  state_->changed.wait_for(lock, limit, [&] { return (data = queue.take(most)).has_value(); });
  return data;
}

void UsbDevice::hold(UsbPipeName pipe, bool held) {
  std::scoped_lock lock(state_->lock);
  state_->queues[pipe].hold(held);
  state_->changed.notify_all();
}

std::optional<UsbData> UsbDevice::offer(UsbPipeName pipe, size_t most) {
  std::unique_lock lock(state_->lock);
  std::optional<UsbData> data;
  state_->changed.wait(lock, [&] { return !state_->listener || (data = state_->queues[pipe].offer(most)); });
  return data;
}

void UsbDevice::took(UsbPipeName pipe, size_t count, DWORD code) {
  std::scoped_lock lock(state_->lock);
  state_->queues[pipe].took(count, code);
}

size_t UsbDevice::waitForRoom(UsbPipeName pipe) {
  std::unique_lock lock(state_->lock);
  const UsbInterface& interface = state_->description.interfaces.at(pipe.interface);
  // Whoever opens a panel hears of what happens from then on.
  if (interface.kind == UsbClass::kPanel)
    return state_->listener ? interface.pipes.at(pipe.pipe).packetSize : 0;
  const UsbQueue& queue = state_->queues[pipe];
  state_->changed.wait(lock, [&] { return !state_->listener || queue.isReading(); });
  return queue.room();
}

void UsbDevice::refuse(UsbPipeName pipe, DWORD code) {
  std::scoped_lock lock(state_->lock);
  state_->queues[pipe].refuse(code);
}

bool UsbDevice::waitForEnd(UsbPipeName pipe, const bool& hasEnded) {
  std::unique_lock lock(state_->lock);
  const UsbInterface& interface = state_->description.interfaces.at(pipe.interface);
  const UsbQueue& queue = state_->queues[pipe];
  auto isWanted = [&] {
    if (interface.kind == UsbClass::kPanel) return state_->listener != nullptr;
    return interface.pipes.at(pipe.pipe).isIn() ? queue.isReading() : queue.isWanted();
  };
  state_->changed.wait(lock, [&] { return hasEnded || !isWanted(); });
  return hasEnded;
}

void UsbDevice::waitForEnd(const bool& hasEnded) {
  std::unique_lock lock(state_->lock);
  state_->changed.wait(lock, [&] { return hasEnded; });
}

void UsbDevice::end(bool& hasEnded) {
  const auto state = state_;  // who waits may take this object along
  std::scoped_lock lock(state->lock);
  hasEnded = true;
  state->changed.notify_all();
}

}  // namespace platform
