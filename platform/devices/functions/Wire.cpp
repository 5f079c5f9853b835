#include "platform/devices/functions/Wire.h"

#include <thread>

namespace platform {

static std::string nameOf(UsbPipeName pipe) {
  constexpr const char* kNames[] = {"printer ", "scanner ", "panel "};
  return kNames[pipe.interface] + std::to_string(pipe.pipe);
}

std::optional<std::string> Wire::take(UsbPipeName pipe, std::chrono::milliseconds limit) {
  auto bytes = line_.take(pipe, limit);
  if (bytes) diary_.record(nameOf(pipe), '<', *bytes);
  return bytes;
}

void Wire::send(UsbPipeName pipe, const std::string& bytes) {
  diary_.record(nameOf(pipe), '>', bytes);
  line_.send(pipe, bytes);
}

void Wire::answer(UsbPipeName pipe, const std::string& bytes) {
  Fault fault = takeFault(false);
  if (fault.kind == Fault::kDrop) return diary_.tell("the answer is dropped");
  if (fault.kind == Fault::kDelay) {
    diary_.tell("the answer is late");
    std::this_thread::sleep_for(std::chrono::milliseconds(fault.amount));
  }
  size_t tear = fault.kind == Fault::kTear ? std::min(fault.amount, bytes.size()) : bytes.size();
  send(pipe, bytes.substr(0, tear));
  if (tear == bytes.size()) return;
  diary_.tell("the answer is torn in two");
  send(pipe, bytes.substr(tear));
}

bool Wire::waitForReader(UsbPipeName pipe, std::chrono::milliseconds limit) {
  return line_.waitForReader(pipe, limit);
}

void Wire::spoil(Fault fault) {
  std::scoped_lock lock(lock_);
  fault_ = fault;
}

Fault Wire::takeFault(bool isQuestion) {
  std::scoped_lock lock(lock_);
  if (!fault_.times || isQuestion != (fault_.kind == Fault::kReject)) return {};
  --fault_.times;
  return fault_;
}

bool Wire::refuses() {
  return takeFault(true).kind == Fault::kReject;
}

}  // namespace platform
