#pragma once
#include <windows.h>

#include "framework/libraries/OutsideLibrary.h"

namespace kiv {

// What the configuration library answers.
constexpr int ERROR_CONFIG_SUCCESS = 0;
constexpr int ERROR_CONFIG_UNDEFINED_ITEM = -1;
constexpr int ERROR_CONFIG_OUT_OF_RANGE = -2;
constexpr int ERROR_CONFIG_INSUFFICIENT_BUFFER_SIZE = -3;

/// The computer's own configuration, by numbered items. It comes with the printer's driver and may be missing.
class ConfigLibrary {
public:
  ConfigLibrary() = default;
  explicit ConfigLibrary(const char* file)
      : library_(file), getConfigData_(library_.find<GetConfigData>("GetConfigData")) {}

  explicit operator bool() const { return getConfigData_ != nullptr; }
  /// Says the size that the item needs (-3) when there is no buffer or a smaller one. Items with several values have an
  /// index. A missing library knows no item.
  int ask(DWORD item, DWORD index, void* buffer, DWORD& size) const {
    return getConfigData_ ? getConfigData_(0, item, index, buffer, &size) : ERROR_CONFIG_UNDEFINED_ITEM;
  }

private:
  using GetConfigData = int(DWORD, DWORD item, DWORD index, void* buffer, DWORD* size);

  OutsideLibrary library_;
  GetConfigData* getConfigData_ = nullptr;
};

}  // namespace kiv
