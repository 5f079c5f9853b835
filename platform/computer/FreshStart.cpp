#include "platform/computer/FreshStart.h"

#include <windows.h>

#include <fstream>
#include <map>
#include <optional>
#include <string>
#include <system_error>
#include <utility>
#include <vector>

#include "platform/computer/Computer.h"

namespace platform {
namespace {

namespace fs = std::filesystem;

// ---- files --------------------------------------------------------------------------------------------------

/// With what is in them; folders have nothing. Those above stand before those below.
using Files = std::map<fs::path, std::optional<std::string>>;

std::string contentOf(const fs::path& file) {
  std::ifstream stream(file, std::ios::binary);
  return std::string(std::istreambuf_iterator<char>(stream), {});
}

/// All but what the running system keeps there.
Files readFiles() {
  Files files;
  const fs::path root = Computer::own().root();
  for (fs::recursive_directory_iterator next(root), end; next != end; ++next) {
    if (next->path() == root / "run" || next->path() == root / "registry")
      next.disable_recursion_pending();
    else
      files[next->path()] = next->is_regular_file() ? std::optional(contentOf(next->path())) : std::nullopt;
  }
  return files;
}

void restoreFiles(const Files& first) {
  for (const auto& [path, content] : readFiles())
    if (!first.contains(path)) fs::remove_all(path);
  for (const auto& [path, content] : first) {
    if (!content) {
      fs::create_directory(path);
    } else if (!fs::exists(path) || contentOf(path) != *content) {
      fs::remove(path);  // who still has it open or loaded keeps the old one
      std::ofstream(path, std::ios::binary) << *content;
    }
  }
}

// ---- registry -----------------------------------------------------------------------------------------------

void check(LONG code) {
  if (code != ERROR_SUCCESS) throw std::system_error(code, std::system_category(), "registry");
}

class OpenKey {
public:
  OpenKey(HKEY from, const std::string& name) {
    check(RegCreateKeyExA(from, name.c_str(), 0, nullptr, 0, KEY_ALL_ACCESS, nullptr, &key_, nullptr));
  }
  ~OpenKey() { RegCloseKey(key_); }
  OpenKey(const OpenKey&) = delete;
  operator HKEY() const { return key_; }

private:
  HKEY key_ = nullptr;
};

struct Key {
  using Value = std::pair<DWORD, std::string>;
  std::map<std::string, Value> values;
  std::map<std::string, Key> keys;

  static Key read(HKEY from);
  void restore(HKEY to) const;
};

Key Key::read(HKEY from) {
  constexpr DWORD kLongestName = 16384;
  std::string name(kLongestName, '\0');
  Key found;
  for (DWORD i = 0, length = kLongestName, type = 0, size = 0;; ++i, length = kLongestName) {
    if (RegEnumValueA(from, i, name.data(), &length, nullptr, &type, nullptr, &size) != ERROR_SUCCESS) break;
    std::string data(size, '\0');
    check(
        RegQueryValueExA(from, name.c_str(), nullptr, nullptr, reinterpret_cast<BYTE*>(data.data()), &size));
    found.values[name.c_str()] = {type, data};
  }
  for (DWORD i = 0; RegEnumKeyA(from, i, name.data(), kLongestName) == ERROR_SUCCESS; ++i)
    found.keys[name.c_str()] = read(OpenKey(from, name.c_str()));
  return found;
}

/// In place of all that lies there.
void Key::restore(HKEY to) const {
  const Key now = read(to);
  for (const auto& [name, value] : now.values)
    if (!values.contains(name)) check(RegDeleteValueA(to, name.c_str()));
  for (const auto& [name, value] : values) {
    const auto& [type, data] = value;
    if (auto same = now.values.find(name); same != now.values.end() && same->second == value) continue;
    check(RegSetValueExA(to, name.c_str(), 0, type, reinterpret_cast<const BYTE*>(data.data()),
                         static_cast<DWORD>(data.size())));
  }
  for (const auto& [name, key] : now.keys) {
    if (keys.contains(name)) continue;
    Key().restore(OpenKey(to, name));
    check(RegDeleteKeyA(to, name.c_str()));
  }
  for (const auto& [name, key] : keys) key.restore(OpenKey(to, name));
}

}  // namespace

// Restored when the next test begins, not when one ends: most processes run a single one.
FreshStart::FreshStart() {
  Computer& computer = Computer::own();
  static const auto programs = computer.getProcesses();
  // A new registry makes folders, too.
  static const Key machine = Key::read(HKEY_LOCAL_MACHINE), user = Key::read(HKEY_CURRENT_USER);
  static const Files files = readFiles();
  static bool isFirst = true;
  if (std::exchange(isFirst, false)) return;
  for (const auto& [process, program] : computer.getProcesses())
    if (!programs.contains(process)) Computer::kill(process);
  restoreFiles(files);
  machine.restore(HKEY_LOCAL_MACHINE);
  user.restore(HKEY_CURRENT_USER);
  computer.setClockSpeed(1);
}

}  // namespace platform
