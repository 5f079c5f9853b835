#include "framework/log/CachedRegistryLong.h"

#include "framework/settings/LocalizedSettings.h"

namespace kiv {

CachedRegistryLong::CachedRegistryLong(std::string subKey, std::string name, DWORD otherwise, int selector)
    : subKey_(std::move(subKey)), name_(std::move(name)), otherwise_(otherwise), selector_(selector) {
  refresh();
}

DWORD CachedRegistryLong::get(DWORD maximumAge) {
  if (!peek(maximumAge)) refresh();
  return value_;
}

std::optional<DWORD> CachedRegistryLong::peek(DWORD maximumAge) const {
  if (GetTickCount() - readAt_ > maximumAge) return std::nullopt;  // right across the wrap of the count
  return value_;
}

void CachedRegistryLong::refresh() {
  readAt_ = GetTickCount();
  DWORD value = value_;
  LocalizedSettings().getLongDefault(subKey_, name_, value, otherwise_, selector_);
  value_ = value;
}

}  // namespace kiv
