#pragma once
#include <algorithm>

#include "framework/settings/LocalizedSettings.h"

namespace kiv {

/// What a stranger has written must not make others wait for ever, or fill their memory.
inline DWORD limitSetting(DWORD value, DWORD otherwise) {
  constexpr DWORD kMostTimes = 10;
  return otherwise > 0 && value / kMostTimes >= otherwise ? otherwise * kMostTimes : value;
}

/// A number that people can set for the devices of this product. It is created with its default when it is missing, and
/// is the default when there are no settings at all. Everybody can write it: so it counts up to ten times its default.
inline DWORD readSetting(const char* name, DWORD otherwise, const char* subKey = "Settings\\",
                         KeySelector selector = kProductKey) {
  DWORD value = otherwise;
  return LocalizedSettings().getLongDefault(subKey, name, value, otherwise, selector)
             ? limitSetting(value, otherwise)
             : otherwise;
}

/// A switch that decides over everybody's documents: only administrators write "Runtime". It is off when it is missing.
inline bool isRuntimeSwitchOn(const char* name) {
  DWORD value = 0;
  return LocalizedSettings().getLong("Runtime\\", name, value, kProductKey) && value != 0;
}

/// The same for a text, which is never created; empty when it is missing.
inline std::string readTextSetting(const char* name, const char* subKey = "Settings\\") {
  std::string value;
  return LocalizedSettings().getString(subKey, name, value, kProductKey) ? value : "";
}

}  // namespace kiv
