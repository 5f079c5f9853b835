#pragma once
#include <set>
#include <string>

#include "platform/include/windef.h"

namespace platform {

/// The ports of the devices that are plugged in. Printers are known by them: a device keeps its number for ever, or its
/// documents would go to another one.
class PortNumbers {
public:
  /// With two names that say which one it is: of two devices that call themselves the same, the second one has another.
  DWORD take(const std::string& name, const std::string& otherName);
  void giveBack(DWORD number) { taken_.erase(number); }

private:
  std::set<DWORD> taken_;
};

}  // namespace platform
