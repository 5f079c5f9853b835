// vrkapart.dll keeps for each user whether he takes part in the counting of use: 2 if he does, 3 if not.

#include <windows.h>

#include "setup/Product.h"

namespace {

constexpr int kDoesNot = 3;

/// Open for the length of a call.
class UserKey {
public:
  UserKey() { RegCreateKeyA(HKEY_CURRENT_USER, PRODUCT_REGISTRY "\\Participation", &key_); }
  ~UserKey() {
    if (key_) RegCloseKey(key_);
  }
  UserKey(const UserKey&) = delete;
  operator HKEY() const { return key_; }

private:
  HKEY key_ = nullptr;
};

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" __declspec(dllexport) int QueryParticipationLevel() {
  int level = kDoesNot;
  DWORD size = sizeof level;
  RegQueryValueExA(UserKey(), "Level", nullptr, nullptr, reinterpret_cast<BYTE*>(&level), &size);
  return level;
}

extern "C" __declspec(dllexport) int SetParticipationLevel(int level) {
  return RegSetValueExA(UserKey(), "Level", 0, REG_DWORD, reinterpret_cast<const BYTE*>(&level),
                        sizeof level) == ERROR_SUCCESS;
}
