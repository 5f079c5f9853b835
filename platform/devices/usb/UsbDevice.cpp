#include "platform/devices/usb/UsbDevice.h"

#include <algorithm>

#include "platform/devices/usb/UsbListener.h"
#include "platform/devices/usb/UsbProgram.h"

namespace platform {

UsbDevice::UsbDevice() : state_(std::make_shared<UsbState>()) {}

UsbDevice::~UsbDevice() {
  unplug();
}

void UsbDevice::plug(const UsbDescription& description) {
  unplug();
  std::scoped_lock lock(state_->lock);
  state_->description = completed(description);
  state_->listener = UsbListener::make(state_);
}

void UsbDevice::unplug() {
  std::scoped_lock lock(state_->lock);
  state_->listener = nullptr;
  for (auto& program : state_->programs) program->hangUp();
  state_->programs.clear();
  for (auto& [name, queue] : state_->queues) queue.clear();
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

}  // namespace platform
