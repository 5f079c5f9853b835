#include "transports/ip/AdapterAddress.h"

#include <iphlpapi.h>
#include <nb30.h>

#include <cstring>

#include "framework/base/Exception.h"

namespace kiv {
namespace {

constexpr size_t kAddressSize = 6;

}  // namespace

AdapterAddressDll::AdapterAddressDll(const char* fileName) {
  if (guard([&] { library_.emplace(fileName); }) != ERROR_SUCCESS) library_.reset();
}

bool AdapterAddressDll::getMacAddress(Data& address) const {
  address.clear();
  bool found = false;
  if (library_) guard([&] { found = ask(*library_, address); });
  return found;
}

bool IpHelperDll::ask(const BoundDll& library, Data& address) const {
  IP_ADAPTER_INFO adapters[3] = {};
  ULONG size = sizeof adapters;
  if (library.getFunction<decltype(GetAdaptersInfo)>("GetAdaptersInfo")(adapters, &size) != NO_ERROR ||
      size == 0)
    return false;
  address.append(adapters->Address, kAddressSize);
  return true;
}

bool NetApiDll::ask(const BoundDll& library, Data& address) const {
  auto* netbios = library.getFunction<UCHAR(NCB*)>("Netbios");
  NCB reset = {};
  reset.ncb_command = NCBRESET;
  if (netbios(&reset) != 0) return false;

  UCHAR status[600] = {};
  NCB question = {};
  question.ncb_command = NCBASTAT;
  memcpy(question.ncb_callname, "*               ", sizeof question.ncb_callname);
  question.ncb_buffer = status;
  question.ncb_length = sizeof status;
  if (netbios(&question) != 0) return false;
  address.append(status, kAddressSize);
  return true;
}

}  // namespace kiv
