// vrkapart.dll keeps for each user whether he takes part in the counting of use: 2 if he does, 3 if not.

#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"
#include "setup/Product.h"

using namespace kiv;

namespace {

constexpr DWORD kDoesNot = 3;

RegistryKey openUserKey() {
  return RegistryKey::secured(PRODUCT_REGISTRY "\\Participation", HKEY_CURRENT_USER);
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" __declspec(dllexport) int QueryParticipationLevel() {
  DWORD level = kDoesNot;
  guard([&] { openUserKey().getValue("Level", level); });
  return static_cast<int>(level);
}

extern "C" __declspec(dllexport) int SetParticipationLevel(int level) {
  return guard([=] { openUserKey().setValue("Level", static_cast<DWORD>(level)); }) == ERROR_SUCCESS;
}
