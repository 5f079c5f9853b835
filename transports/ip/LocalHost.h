#pragma once
#include <windows.h>

#include <vector>

namespace kiv {

/// This computer's addresses, numbered from 0. They are looked up for every question, for they change.
/// Nothing here fails otherwise than by answering false or 0.
class LocalHost {
public:
  WORD getAddressCount() const { return static_cast<WORD>(getAddresses().size()); }
  bool getAddress(WORD index, DWORD& address) const;
  /// That of the interface with this address; 0 when it is down.
  bool getNetmask(WORD index, DWORD& mask) const;
  bool getSubnet(WORD index, DWORD& subnet) const;
  bool getBroadcast(WORD index, DWORD& broadcast) const;
  bool isLocalAddress(DWORD address) const;
  /// Which bits of an address are the host's, when the address lies in the same class A, B or C network as
  /// one of the own ones. 0 when there is none.
  DWORD getHostMaskFor(DWORD address) const;

private:
  std::vector<DWORD> getAddresses() const;
};

}  // namespace kiv
