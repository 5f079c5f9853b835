#include "transports/vud3/connections/Vud3HostInfo.h"

#include <charconv>
#include <random>

#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/bytes/ByteWriter.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/ip/AdapterAddress.h"

namespace kiv {
namespace {

constexpr char kSettings[] = "Settings\\", kHostInfo[] = "HostInfo", kUniqueId[] = "UniqueId";
constexpr size_t kIdSize = 6;

std::string getOwnName() {
  char name[MAX_COMPUTERNAME_LENGTH + 1] = "";
  DWORD size = sizeof name;
  GetComputerNameA(name, &size);
  return name;
}

Data makeHostId() {
  Data address;
  if (NetApiDll().getMacAddress(address) || IpHelperDll().getMacAddress(address)) return address;
  std::random_device random;
  return ByteWriter().big32(random()).big16(static_cast<WORD>(random())).data();
}

Data readUniqueId() {
  LocalizedSettings settings;
  Data id;
  settings.getBinary(kSettings, kUniqueId, id, kSharedKey);
  if (id.size() >= kIdSize) return id;
  const Data own = makeHostId();
  id.clear();
  settings.getBinaryDefault(kSettings, kUniqueId, id, own, kSharedKey);
  return id.size() >= kIdSize ? id : own;
}

}  // namespace

Vud3HostRegistration readHostInfo() {
  Vud3HostRegistration host{getOwnName(), "0000", 0, {}};
  std::string initial, text, codePage;
  if (setStringProperty(initial, property::kPcName, host.pcName) ||
      setStringProperty(initial, property::kPinNumber, host.pin))
    log(category::kVud3Transport, kLogError,
        "Vud3HidReportListener::getRegistrationInformation() cannot set hostinfo string");
  LocalizedSettings().getStringDefault(kSettings, kHostInfo, text, initial, kSharedKey);
  getStringProperty(text, property::kPinNumber, host.pin);
  getStringProperty(text, property::kPcName, host.pcName);
  getStringProperty(text, property::kCodePage, codePage);
  std::from_chars(codePage.data(), codePage.data() + codePage.size(), host.codePage);
  host.uniqueId = readUniqueId();
  return host;
}

bool isHostInfoChanged(const Vud3HostRegistration& known) {
  std::string text, name, pin;
  return LocalizedSettings().getString(kSettings, kHostInfo, text, kSharedKey) &&
         getStringProperty(text, property::kPinNumber, pin) == ERROR_SUCCESS &&
         getStringProperty(text, property::kPcName, name) == ERROR_SUCCESS &&
         (pin != known.pin || name != known.pcName);
}

}  // namespace kiv
