#pragma once
#include <gtest/gtest.h>
#include <windows.h>

#include <string>
#include <vector>

/// An open key whose calls fail the test when they do not answer what is expected.
class TestKey {
public:
  explicit TestKey(const std::string& path, HKEY from = HKEY_LOCAL_MACHINE,
                   SECURITY_ATTRIBUTES* access = {}) {
    EXPECT_EQ(RegCreateKeyExA(from, path.c_str(), 0, nullptr, REG_OPTION_NON_VOLATILE, KEY_ALL_ACCESS, access,
                              &key_, nullptr),
              ERROR_SUCCESS)
        << path;
  }
  ~TestKey() { EXPECT_EQ(RegCloseKey(key_), ERROR_SUCCESS); }
  TestKey(const TestKey&) = delete;
  operator HKEY() const { return key_; }

  LONG set(const std::string& name, const std::string& data, DWORD type = REG_SZ) {
    return RegSetValueExA(key_, name.c_str(), 0, type, reinterpret_cast<const BYTE*>(data.data()),
                          static_cast<DWORD>(data.size()));
  }
  /// Empty when there is none.
  std::string get(const std::string& name) const {
    std::string data(4096, '\0');
    auto size = static_cast<DWORD>(data.size());
    LONG code =
        RegQueryValueExA(key_, name.c_str(), nullptr, nullptr, reinterpret_cast<BYTE*>(data.data()), &size);
    data.resize(code == ERROR_SUCCESS ? size : 0);
    return data;
  }

  std::vector<std::string> keys() const {
    return names([this](DWORD index, char* name, DWORD* size) {
      return RegEnumKeyExA(key_, index, name, size, nullptr, nullptr, nullptr, nullptr);
    });
  }
  std::vector<std::string> values() const {
    return names([this](DWORD index, char* name, DWORD* size) {
      return RegEnumValueA(key_, index, name, size, nullptr, nullptr, nullptr, nullptr);
    });
  }

private:
  template <class Enumerate>
  static std::vector<std::string> names(Enumerate enumerate) {
    std::vector<std::string> found;
    for (;;) {
      char name[256];
      DWORD size = sizeof name;
      LONG code = enumerate(static_cast<DWORD>(found.size()), name, &size);
      if (code != ERROR_SUCCESS) {
        EXPECT_EQ(code, ERROR_NO_MORE_ITEMS);
        return found;
      }
      found.emplace_back(name, size);
    }
  }

  HKEY key_ = nullptr;
};

inline LONG openKey(const std::string& path, HKEY from = HKEY_LOCAL_MACHINE, REGSAM access = KEY_ALL_ACCESS) {
  HKEY key = nullptr;
  LONG code = RegOpenKeyExA(from, path.c_str(), 0, access, &key);
  if (code == ERROR_SUCCESS) RegCloseKey(key);
  return code;
}
