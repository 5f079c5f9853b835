#include "tools/VR__vire/Dcom.h"

#include "framework/base/Exception.h"
#include "framework/base/Lowercase.h"
#include "framework/settings/LocalizedSettings.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {
namespace {

constexpr char kSettings[] = "Settings\\";

constexpr struct {
  const char* name;
  const char* note;  // the setting that is 1 when it was this program
} kSwitches[] = {{"EnableDCOM", "SetDCOM"}, {"EnableRemoteConnect", "SetRemoteConnect"}};

/// It also says who may start servers, so it is not for everybody to write.
RegistryKey openOleKey() {
  return RegistryKey::secured("Software\\Microsoft\\OLE");
}

}  // namespace

void enableDcom() {
  guard([] {
    LocalizedSettings settings;
    RegistryKey ole = openOleKey();
    for (auto [name, note] : kSwitches) {
      std::string value;
      ole.getValue(name, value);
      if (toLower(value) == "y") continue;
      ole.setValue(name, "Y");
      settings.setLong(kSettings, note, 1, kProductKey);
    }
  });
}

void restoreDcom() {
  guard([] {
    LocalizedSettings settings;
    RegistryKey ole = openOleKey();
    for (auto [name, note] : kSwitches) {
      DWORD wasSet = 0;
      if (!settings.getLongDefault(kSettings, note, wasSet, 0, kProductKey) || wasSet != 1) continue;
      ole.setValue(name, "N");
      settings.setLong(kSettings, note, 0, kProductKey);
    }
  });
}

}  // namespace kiv
