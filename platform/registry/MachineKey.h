#pragma once
#include <string>
#include <vector>

#include "platform/base/Inner.h"
#include "platform/include/winreg.h"

namespace platform {

/// A key below HKEY_LOCAL_MACHINE, as the layer's other areas keep their settings in it. In a missing one there
/// is nothing.
class PLATFORM_INNER MachineKey {
public:
  explicit MachineKey(const std::string& path);
  /// Makes it when missing; code() tells how that went.
  static MachineKey create(const std::string& path);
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
  /// Several texts, each with its end.
  std::string texts(const char* value) const { return read(value, REG_MULTI_SZ); }
  DWORD number(const char* value, DWORD otherwise = 0) const;

  MachineKey& set(const char* value, const std::string& text);
  MachineKey& set(const char* value, DWORD number);
  MachineKey& setTexts(const char* value, const std::string& texts);
  MachineKey& remove(const char* value);

private:
  MachineKey() = default;
  std::string read(const char* value, DWORD wantedType) const;
  void write(const char* value, DWORD type, const void* data, size_t size);

  HKEY key_ = nullptr;
  DWORD code_ = ERROR_SUCCESS;
};

/// Deletes the key with all that is in it; answers a code.
PLATFORM_INNER DWORD deleteMachineKey(const std::string& path);

}  // namespace platform
