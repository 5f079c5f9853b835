#pragma once
#include <atomic>
#include <string>

#include "framework/base/Data.h"

namespace kiv {

/// A copy of what is exchanged with a device, for those who look for a fault. It is off unless the setting of
/// its name under "Settings" is on, which is created off; and it stays off once the file cannot be written. Only
/// administrators, and whoever runs the program, can read the file.
class TraceFile {
public:
  /// C:\ followed by the device's port and the ending. The file starts empty.
  TraceFile(const char* setting, const std::string& portName, const char* ending);

  bool isOn() const { return isOn_; }
  void append(const Data& data);

private:
  bool begin();
  HANDLE open(DWORD disposition) const;
  bool write(const Data& data) const;

  const std::string path_;
  std::atomic<bool> isOn_ = false;
};

}  // namespace kiv
