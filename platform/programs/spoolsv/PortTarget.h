#pragma once
#include <memory>
#include <string>
#include <vector>

#include "platform/include/winbase.h"

namespace platform {

/// Where a local port's document goes, from its first byte to its last.
class PortTarget {
public:
  virtual ~PortTarget() = default;
  /// Answers a code, and in `done` what was taken all the same. 1726 when the document has to come again from its
  /// first byte.
  virtual DWORD write(const void* data, DWORD size, DWORD& done) = 0;
};

// Null with the last error.
std::unique_ptr<PortTarget> openFileTarget(const std::string& port);
std::unique_ptr<PortTarget> openUsbTarget(const std::string& port);

/// Where the file of a port lies in Linux. Its name is a Windows path or, beginning with "/", one of Linux. Empty for
/// what can be no file.
std::string placeOfFilePort(const std::string& port);

/// "USB" and three digits.
bool isUsbPort(const std::string& port);
/// Those whose printer is present.
std::vector<std::string> usbPorts();

}  // namespace platform
