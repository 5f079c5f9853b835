#pragma once
#include <string>
#include <vector>

#include "platform/base/Inner.h"
#include "platform/include/winreg.h"

namespace platform {

/// A key below HKEY_LOCAL_MACHINE or another root, as the layer's other areas keep their settings in it. In a missing
/// one there is nothing.
class PLATFORM_INNER MachineKey {
public:
  explicit MachineKey(const std::string& path, HKEY root = HKEY_LOCAL_MACHINE);
  /// Makes it when missing; code() tells how that went.
  static MachineKey create(const std::string& path, HKEY root = HKEY_LOCAL_MACHINE);
  ~MachineKey();
  MachineKey(MachineKey&& other) noexcept;
  MachineKey& operator=(const MachineKey&) = delete;

  bool exists() const { return key_ != nullptr; }
  /// Of the first call that went wrong, the opening included.
  DWORD code() const { return code_; }

  std::vector<std::string> keys() const;
  std::vector<std::string> values() const;
  /// Empty when there is none.
  std::string text(const char* value) const;
  /// The bytes of a value of that type; REG_MULTI_SZ has several texts, each with its end.
  std::string bytes(const char* value, DWORD wantedType) const;
  /// Of any type; answers a code.
  DWORD read(const char* value, DWORD& type, std::string& data) const;
  DWORD number(const char* value, DWORD otherwise = 0) const;

  MachineKey& set(const char* value, const std::string& text);
  MachineKey& set(const char* value, DWORD number);
  MachineKey& set(const char* value, DWORD type, const std::string& bytes);
  MachineKey& remove(const char* value);

private:
  MachineKey() = default;
  void write(const char* value, DWORD type, const void* data, size_t size);

  HKEY key_ = nullptr;
  DWORD code_ = ERROR_SUCCESS;
};

/// Deletes the key with all that is in it; answers a code.
PLATFORM_INNER DWORD deleteMachineKey(const std::string& path);

}  // namespace platform
