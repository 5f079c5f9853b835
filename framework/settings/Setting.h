#pragma once
#include "framework/settings/LocalizedSettings.h"

namespace kiv {

/// A number that administrators can set for the devices of this product. It is created with its default when
/// it is missing, and is the default when there are no settings at all.
inline DWORD readSetting(const char* name, DWORD otherwise, const char* subKey = "Settings\\",
                         KeySelector selector = kProductKey) {
  DWORD value = otherwise;
  return LocalizedSettings().getLongDefault(subKey, name, value, otherwise, selector) ? value : otherwise;
}

/// The same for a text, which is never created; empty when it is missing.
inline std::string readTextSetting(const char* name, const char* subKey = "Settings\\") {
  std::string value;
  return LocalizedSettings().getString(subKey, name, value, kProductKey) ? value : "";
}

}  // namespace kiv
