#include "tools/VR__vire/PplKivHolder.h"

#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {
namespace {

constexpr char kAutodial[] = "EnableAutodial";

RegistryKey openInternetSettings() {
  return RegistryKey("Software\\Microsoft\\Windows\\CurrentVersion\\Internet Settings", false,
                     HKEY_CURRENT_USER);
}

}  // namespace

PplKivHolder::~PplKivHolder() {
  if (autodial_) restoreAutodial();
}

int PplKivHolder::startSystem() {
  CriticalSectionLock hold(lock_);
  saveAndClearAutodial();
  int code = guard([this] { return client_.initialize(); });
  // No caller stops what has not started, and the client keeps its library also after a failure.
  if (code != ERROR_SUCCESS) stopSystem();
  return code;
}

int PplKivHolder::stopSystem() {
  CriticalSectionLock hold(lock_);
  int code = client_.uninitialize();
  restoreAutodial();
  return code;
}

void PplKivHolder::saveAndClearAutodial() {
  guard([this] {
    RegistryKey settings = openInternetSettings();
    DWORD value = 0;
    if (!settings.getValue(kAutodial, value)) return;
    if (!autodial_) autodial_ = value;  // a second start reads the first one's 0
    settings.setValue(kAutodial, DWORD{0});
  });
}

void PplKivHolder::restoreAutodial() {
  guard([this] {
    RegistryKey settings = openInternetSettings();
    // Anybody may stop once too often; that must not cost the user his value.
    if (autodial_ || settings.getValueType(kAutodial) == 0)
      settings.setValue(kAutodial, autodial_.value_or(0));
    autodial_.reset();
  });
}

}  // namespace kiv
