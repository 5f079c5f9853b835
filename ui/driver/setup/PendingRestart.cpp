#include "ui/driver/setup/PendingRestart.h"

#include <algorithm>
#include <string>
#include <vector>

#include "framework/base/Lowercase.h"
#include "framework/settings/RegistryKey.h"
#include "ui/driver/Product.h"

namespace kiv {
namespace {

/// The files named in a list of texts, by their bare names. An empty text has a meaning of its own in such a list, and
/// more may stand behind it: a file that is to be deleted has no second name.
std::vector<std::string> readFileNames(const std::string& path, const char* value) {
  std::vector<std::string> names;
  if (!registryKeyExists(path, HKEY_LOCAL_MACHINE)) return names;
  const RegistryKey key(path);
  std::string all;
  LONG code = ERROR_MORE_DATA;
  for (DWORD size = 0; code == ERROR_MORE_DATA || size > all.size();) {
    all.resize(size);
    code = RegQueryValueExA(key.getHandle(), value, nullptr, nullptr, reinterpret_cast<LPBYTE>(all.data()),
                            &size);
    if (code != ERROR_SUCCESS && code != ERROR_MORE_DATA) return names;
  }
  for (size_t at = 0; at < all.size();) {
    const std::string text = toLower(all.substr(at, all.find('\0', at) - at));
    if (!text.empty()) names.push_back(text.substr(text.rfind('\\') + 1));
    at += text.size() + 1;
  }
  return names;
}

}  // namespace

bool isRestartPending() {
  const std::string control = "SYSTEM\\CurrentControlSet\\Control\\";
  const auto own =
      readFileNames(control + "Print\\Environments\\Windows NT x86\\Drivers\\Version-3\\" + getProductName(),
                    "Dependent Files");
  return std::ranges::any_of(
      readFileNames(control + "Session Manager", "PendingFileRenameOperations"),
      [&](const std::string& name) { return std::ranges::find(own, name) != own.end(); });
}

}  // namespace kiv
