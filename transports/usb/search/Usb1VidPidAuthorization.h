#pragma once
#include <functional>
#include <set>
#include <utility>

#include "transports/usb/search/Usb1Authorization.h"

namespace kiv {

/// Serves the devices that the product's settings list, all when they list none. The lists are the same for
/// every family:
///
///   USB1\Vids          any name = "<Vid>12AB</Vid>"                    whatever its product id
///   USB1\VidPidPairs   any name = "<Vid>0x12ab</Vid><Pid>0042</Pid>"
class Usb1VidPidAuthorization : public Usb1Authorization {
public:
  /// Reads the lists.
  Usb1VidPidAuthorization() { readLists(); }

  using Usb1Authorization::doUpdate;
  void doUpdate() override { readLists(); }

protected:
  /// Why a device is served.
  enum Reason { kRefused, kNoLists, kVid, kPair };
  Reason findReason(const UsbDevice& device) const;
  /// For the log.
  static const char* textOf(Reason reason);
  bool hasPairs() const { return !pairs_.empty(); }
  bool hasPair(const UsbDevice& device) const { return pairs_.contains({device.getVid(), device.getPid()}); }

private:
  void readLists();

  std::set<DWORD> vids_;
  std::set<std::pair<DWORD, DWORD>> pairs_;
};

}  // namespace kiv
