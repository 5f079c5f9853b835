#pragma once
#include <optional>

#include "framework/base/Data.h"
#include "framework/libraries/BasicDll.h"

namespace kiv {

/// A library of the system that knows the hardware address of this computer's network adapter, bound as long
/// as the object lives. Some systems have one of them, some both.
class AdapterAddressDll {
public:
  virtual ~AdapterAddressDll() = default;
  /// The six bytes; false and empty when there is no such library or it has no answer.
  bool getMacAddress(Data& address) const;

protected:
  explicit AdapterAddressDll(const char* fileName);

private:
  virtual bool ask(const BoundDll& library, Data& address) const = 0;

  std::optional<BasicDll<>> library_;
};

/// Gives up when there are more than three adapters.
class IpHelperDll : public AdapterAddressDll {
public:
  IpHelperDll() : AdapterAddressDll("iphlpapi.dll") {}

private:
  bool ask(const BoundDll& library, Data& address) const override;
};

class NetApiDll : public AdapterAddressDll {
public:
  NetApiDll() : AdapterAddressDll("NetApi32") {}

private:
  bool ask(const BoundDll& library, Data& address) const override;
};

}  // namespace kiv
