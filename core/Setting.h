#pragma once
#include "framework/LocalizedSettings.h"

namespace kiv {

/// A number that administrators can set for the devices of this product. It is created with its default when
/// it is missing, and is the default when there are no settings at all.
inline DWORD readSetting(const char* name, DWORD otherwise) {
  DWORD value = otherwise;
  return LocalizedSettings().getLongDefault("Settings\\", name, value, otherwise, kProductKey) ? value
                                                                                               : otherwise;
}

}  // namespace kiv
