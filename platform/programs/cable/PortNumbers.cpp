#include "platform/programs/cable/PortNumbers.h"

#include "platform/registry/MachineKey.h"

namespace platform {

// 1 is the simulated printer's. 0: there is none left.
static DWORD firstBeside(const std::set<DWORD>& others) {
  for (DWORD number = 2; number < 128; ++number)
    if (!others.contains(number)) return number;
  return 0;
}

DWORD PortNumbers::take(const std::string& name, const std::string& otherName) {
  MachineKey known = MachineKey::create("SYSTEM\\CurrentControlSet\\Control\\UsbPorts");
  for (const std::string& own : {name, otherName})
    if (const DWORD number = known.number(own.c_str()); number && taken_.insert(number).second) return number;

  std::set<DWORD> others = taken_;
  bool isNameTaken = false;
  for (const std::string& other : known.values()) {
    others.insert(known.number(other.c_str()));
    isNameTaken |= other == name;
  }
  DWORD number = firstBeside(others);
  if (!number) number = firstBeside(taken_);  // that of a device which has not been here for long
  known.set((isNameTaken ? otherName : name).c_str(), number);
  taken_.insert(number);
  return number;
}

}  // namespace platform
