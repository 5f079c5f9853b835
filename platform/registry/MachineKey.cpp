/*
 * Opens or makes one registry key, reads and changes its values through the handle that the object
 * owns, and deletes whole trees of keys. The first failure in opening, setting or removing stays
 * in code_ and turns later changes into nothing, so a chain of set() calls needs one look at
 * code() at its end. Reading neither heeds nor changes code_.
 */
#include "platform/registry/MachineKey.h"

#include <utility>

namespace platform {

// key_ is declared before code_, so it is null already when this call fills it; in the other order
// its initialiser would wipe out the handle.
MachineKey::MachineKey(const std::string& path, HKEY root)
    : code_(RegOpenKeyExA(root, path.c_str(), 0, KEY_READ, &key_)) {}

MachineKey MachineKey::create(const std::string& path, HKEY root) {
  MachineKey made;
  made.code_ = RegCreateKeyExA(root, path.c_str(), 0, nullptr, REG_OPTION_NON_VOLATILE, KEY_ALL_ACCESS,
                               nullptr, &made.key_, nullptr);
  return made;
}

MachineKey::~MachineKey() {
  if (key_) RegCloseKey(key_);
}

MachineKey::MachineKey(MachineKey&& other) noexcept
    : key_(std::exchange(other.key_, nullptr)), code_(other.code_) {}

std::vector<std::string> MachineKey::keys() const {
  std::vector<std::string> found;
  char name[256];
  while (RegEnumKeyA(key_, static_cast<DWORD>(found.size()), name, sizeof name) == ERROR_SUCCESS)
    found.emplace_back(name);
  return found;
}

std::vector<std::string> MachineKey::values() const {
  std::vector<std::string> found;
  for (std::string name(16384, '\0');;) {
    // The call takes the room in size and leaves the name's length there, so it is set anew each
    // round.
    auto size = static_cast<DWORD>(name.size());
    auto index = static_cast<DWORD>(found.size());
    if (RegEnumValueA(key_, index, name.data(), &size, nullptr, nullptr, nullptr, nullptr) != ERROR_SUCCESS)
      return found;
    found.emplace_back(name, 0, size);
  }
}

std::string MachineKey::text(const char* value) const {
  // Cut at the first zero: set() stores "abc" with its end as 4 bytes, and 3 come back.
  return bytes(value, REG_SZ).c_str();
}

std::string MachineKey::bytes(const char* value, DWORD wantedType) const {
  DWORD type;
  std::string data;
  return read(value, type, data) == ERROR_SUCCESS && type == wantedType ? data : "";
}

DWORD MachineKey::read(const char* value, DWORD& type, std::string& data) const {
  DWORD size = 0;
  LONG code;
  do {
    // The first round has no room: a value of 10 bytes answers ERROR_MORE_DATA and its size, and
    // the second round reads it.
    data.resize(size);
    code = RegQueryValueExA(key_, value, nullptr, &type, reinterpret_cast<BYTE*>(data.data()), &size);
  } while ((code == ERROR_SUCCESS || code == ERROR_MORE_DATA) &&
           size > data.size());  // it may have grown meanwhile
  data.resize(code == ERROR_SUCCESS ? size : 0);
  return static_cast<DWORD>(code);
}

DWORD MachineKey::number(const char* value, DWORD otherwise) const {
  DWORD number, type, size = sizeof number;
  LONG code = RegQueryValueExA(key_, value, nullptr, &type, reinterpret_cast<BYTE*>(&number), &size);
  return code == ERROR_SUCCESS && type == REG_DWORD ? number : otherwise;
}

MachineKey& MachineKey::set(const char* value, const std::string& text) {
  write(value, REG_SZ, text.c_str(), text.size() + 1);
  return *this;
}

MachineKey& MachineKey::set(const char* value, DWORD number) {
  write(value, REG_DWORD, &number, sizeof number);
  return *this;
}

MachineKey& MachineKey::set(const char* value, DWORD type, const std::string& bytes) {
  write(value, type, bytes.data(), bytes.size());
  return *this;
}

MachineKey& MachineKey::remove(const char* value) {
  if (code_ == ERROR_SUCCESS) code_ = RegDeleteValueA(key_, value);
  return *this;
}

void MachineKey::write(const char* value, DWORD type, const void* data, size_t size) {
  if (code_ == ERROR_SUCCESS)
    code_ = RegSetValueExA(key_, value, 0, type, static_cast<const BYTE*>(data), static_cast<DWORD>(size));
}

DWORD deleteMachineKey(const std::string& path) {
  // Sub keys go first, for RegDeleteKeyA refuses a key that has some. The names are gathered
  // beforehand, as deleting would shift the indexes.
  for (const std::string& name : MachineKey(path).keys())
    if (DWORD code = deleteMachineKey(path + '\\' + name)) return code;
  return RegDeleteKeyA(HKEY_LOCAL_MACHINE, path.c_str());
}

}  // namespace platform
