#pragma once
#include <cstring>
#include <span>

#include "ui/util/options/SystemConfigDLL.h"

namespace kiv {

/// One answer of a configuration library: a text, or else a number.
struct ConfigItem {
  DWORD item;
  DWORD index;
  DWORD number;
  const char* text = nullptr;

  const void* data() const { return text ? static_cast<const void*>(text) : &number; }
  DWORD size() const { return text ? static_cast<DWORD>(strlen(text) + 1) : DWORD{sizeof number}; }
};

/// What the library's export does with its items.
inline int answerConfigData(std::span<const ConfigItem> items, DWORD item, DWORD index, void* buffer,
                            DWORD* size) {
  for (const ConfigItem& known : items) {
    if (known.item != item || known.index != index) continue;
    const bool fits = buffer && *size >= known.size();
    *size = known.size();
    if (!fits) return ERROR_CONFIG_INSUFFICIENT_BUFFER_SIZE;
    memcpy(buffer, known.data(), known.size());
    return ERROR_CONFIG_SUCCESS;
  }
  return ERROR_CONFIG_UNDEFINED_ITEM;
}

}  // namespace kiv
