#pragma once
#include <string>
#include <vector>

#include "framework/base/Data.h"

namespace kiv {

/// An open registry key. Every failure raises a Win32Exception with the registry's code; what does not exist
/// is no failure when it is read or deleted. Used by one thread.
class RegistryKey {
public:
  /// Opens the key with full access, or only to read when this user may not write it. One that it has to create, with
  /// the whole path to it, is open to everyone.
  explicit RegistryKey(const std::string& path, bool create = false, HKEY root = HKEY_LOCAL_MACHINE);
  /// Opens or creates a key that only those may write who may write the one above it: for what decides which
  /// programs run.
  static RegistryKey secured(const std::string& path, HKEY root = HKEY_LOCAL_MACHINE);
  /// Takes over a key that is open already, a device's for example.
  explicit RegistryKey(HKEY opened) : key_(opened) {}
  ~RegistryKey();
  RegistryKey(const RegistryKey&) = delete;
  RegistryKey& operator=(const RegistryKey&) = delete;

  /// False when there is no such value, and the out value is as it was; a value of another type raises.
  bool getValue(const std::string& name, DWORD& value);
  bool getValue(const std::string& name, std::string& value);
  /// Appends the bytes.
  bool getValue(const std::string& name, Data& value);
  /// REG_SZ and the like; 0 when there is no such value.
  DWORD getValueType(const std::string& name);

  void setValue(const std::string& name, DWORD value);
  void setValue(const std::string& name, const std::string& value);
  void setValue(const std::string& name, const Data& value);
  void deleteValue(const std::string& name);

  /// Append the names, the values' in the order of their creation.
  void getChildrenNames(std::vector<std::string>& names, size_t atMost);
  void getValueNames(std::vector<std::string>& names);

  void flush();
  HKEY getHandle() const { return key_; }
  /// Closes the key and takes over another.
  void setHandle(HKEY key);

  /// Deletes a key with everything below it; only the key "SOFTWARE" itself stays. Answers 2 when there is
  /// none.
  static LONG recurseDeleteKey(const std::string& path, HKEY root = HKEY_LOCAL_MACHINE);

private:
  void createKey(const std::string& path, HKEY root, bool everyone);

  HKEY key_ = nullptr;
};

/// Whether the key can be opened, if only to read.
bool registryKeyExists(const std::string& path, HKEY root);

}  // namespace kiv
