#pragma once
#include <condition_variable>
#include <map>
#include <mutex>
#include <set>

#include "platform/devices/usb/UsbDevice.h"

namespace platform {

class UsbListener;
class UsbProgram;

/// All of a device, shared with its sockets: the USB thread may just be using them when the device goes.
struct UsbState {
  std::mutex lock;                  // guards all below
  std::condition_variable changed;  // requests, a released pipe or a pulled plug
  UsbDescription description;
  std::map<UsbPipeName, UsbQueue> queues;
  std::shared_ptr<UsbListener> listener;  // null while it is not plugged in
  std::set<std::shared_ptr<UsbProgram>> programs;
  uint32_t handles = 0;  // that have ever been opened
};

}  // namespace platform
