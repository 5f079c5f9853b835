/*
 * Serves one program's handle on the device by turning the frames of its connection into lists,
 * control answers and requests in the device's queues. A list can be had at once, but the rest
 * needs a successful `open`, which picks the interface and the queues for both directions. Reads
 * and writes go into those queues, which answer them at once or later, and `changed` then wakes
 * whoever serves the device.
 */
#include "platform/devices/usb/UsbProgram.h"

#include <strings.h>

#include <cstring>

namespace platform {

// Needs the device's lock, since it counts up `handles`; the first program gets 1.
UsbProgram::UsbProgram(Descriptor connection, const std::shared_ptr<UsbState>& device)
    : BusLink(std::move(connection), device->lock), device_(device), handle_(++device->handles) {}

void UsbProgram::report(size_t panel, const std::string& bytes) {
  if (interface_ == panel) reports_.send(bytes);
}

// The queue is compared too, because the handle may have opened another pipe of the same
// interface. A panel's handle reads from `reports_`, whichever of its pipes is asked about.
bool UsbProgram::isReading(UsbPipeName pipe) const {
  if (interface_ != pipe.interface || !in_) return false;
  return (in_ == &reports_ || in_ == &device_->queues[pipe]) && in_->isReading();
}

void UsbProgram::received(const BusFrame& request, std::string_view bytes) {
  switch (request.what) {
    case kBusList:
      return answer(request, ERROR_SUCCESS, list());
    case kBusOpen:
      return answer(request, open(bytes) ? ERROR_SUCCESS : ERROR_FILE_NOT_FOUND);
    case kBusRead:
    case kBusWrite:
      return transfer(request, bytes);
    case kBusCancel:
      // Either one is null as long as no pipe of that direction has been opened.
      for (UsbQueue* queue : {in_, out_})
        if (queue) queue->cancel(this, request.number);
      return device_->changed.notify_all();
    default:
      return control(request, bytes);
  }
}

void UsbProgram::lost() {
  for (UsbQueue* queue : {in_, out_})
    if (queue) queue->forget(this);
  device_->changed.notify_all();
  // Comes last, as the set may hold the final reference; the temporary pointer keeps this object
  // alive until the statement ends.
  device_->programs.erase(shared_from_this());
}

std::string UsbProgram::list() const {
  const UsbDescription& device = device_->description;
  std::string entries;
  for (const UsbInterface& interface : device.interfaces) {
    BusEntry entry{guidOf(interface.kind), interface.kind == UsbClass::kPrinter ? device.port : 0, "", ""};
    // Copies one byte less than there is room for, so that a zero still ends a text that is too
    // long.
    interface.path.copy(entry.path, sizeof entry.path - 1);
    instanceId(device).copy(entry.instanceId, sizeof entry.instanceId - 1);
    entries.append(reinterpret_cast<const char*>(&entry), sizeof entry);
  }
  return entries;
}

bool UsbProgram::open(std::string_view wanted) {
  auto isWanted = [&](const std::string& path) {
    return path.size() == wanted.size() && strncasecmp(path.data(), wanted.data(), path.size()) == 0;
  };
  auto& interfaces = device_->description.interfaces;
  for (size_t i = 0; i < interfaces.size(); ++i) {
    // The bare path opens the whole interface: writes go to its first out pipe, reads to its last
    // in pipe. A path with a pipe's suffix sets only the direction of that pipe.
    bool isBare = isWanted(interfaces[i].path), isFound = isBare;
    for (size_t p = 0; p < interfaces[i].pipes.size(); ++p) {
      if (!isBare && !isWanted(interfaces[i].path + pipeSuffix(interfaces[i].kind, p))) continue;
      isFound = true;
      // A std::map does not move its elements, so this pointer holds while other queues are added.
      UsbQueue* queue = &device_->queues[{i, p}];
      if (interfaces[i].pipes[p].isIn())
        in_ = queue;
      else if (!out_)
        out_ = queue;
    }
    if (!isFound) continue;
    interface_ = i;
    if (interfaces[i].kind == UsbClass::kPanel) in_ = &reports_;
    return true;
  }
  return false;
}

void UsbProgram::transfer(const BusFrame& request, std::string_view bytes) {
  UsbQueue* queue = request.what == kBusRead ? in_ : out_;
  if (!queue) return answer(request, ERROR_INVALID_FUNCTION);
  // A write may wait in the queue long after this call, so it gets its own copy of the bytes.
  if (request.what == kBusRead)
    queue->read({this, handle_, request});
  else
    queue->write({this, handle_, request, std::string(bytes)});
  device_->changed.notify_all();
}

void UsbProgram::control(const BusFrame& request, std::string_view input) {
  if (interface_ == std::string::npos) return answer(request, ERROR_INVALID_FUNCTION);
  const UsbInterface& interface = device_->description.interfaces[interface_];
  auto output = interface.control ? interface.control(request.what, input)
                                  : answerControl(device_->description, interface, request.what, input);
  if (!output) return answer(request, ERROR_INVALID_FUNCTION);
  // Cut to what the program has room for: of 100 bytes with a count of 64 it gets 64, and still
  // success.
  answer(request, ERROR_SUCCESS, std::string_view(*output).substr(0, request.count));
}

void UsbProgram::answer(const BusFrame& request, DWORD code, std::string_view bytes) {
  send({request.number, code, static_cast<uint32_t>(bytes.size()), 0}, bytes);
}

}  // namespace platform
