#pragma once
#include <string>
#include <vector>

#include "platform/include/winreg.h"

namespace platform {

/// Where the registry keeps printers and monitors, below HKEY_LOCAL_MACHINE.
std::string printPath(const std::string& name);

/// One of those keys, to read from. In a missing one there is nothing.
class PrintKey {
public:
  explicit PrintKey(const std::string& name);
  ~PrintKey();
  PrintKey(const PrintKey&) = delete;
  PrintKey& operator=(const PrintKey&) = delete;

  std::vector<std::string> keys() const;
  /// Empty when there is none.
  std::string text(const char* value) const;

private:
  HKEY key_ = nullptr;
};

}  // namespace platform
