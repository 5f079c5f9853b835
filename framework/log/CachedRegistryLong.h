#pragma once
#include <windows.h>

#include <atomic>
#include <optional>
#include <string>

namespace kiv {

/// A number of the product's settings, for those who ask often: kept in memory and read again when it is too
/// old. Any thread may ask.
class CachedRegistryLong {
public:
  /// Reads it, and creates it with the default when it is missing.
  CachedRegistryLong(std::string subKey, std::string name, DWORD otherwise, int selector);

  /// No older than so many milliseconds. When it cannot be read it keeps its value, 0 at first.
  DWORD get(DWORD maximumAge);
  /// What get() would answer without reading; none when it would read.
  std::optional<DWORD> peek(DWORD maximumAge) const;

private:
  void refresh();

  const std::string subKey_;
  const std::string name_;
  const DWORD otherwise_;
  const int selector_;
  std::atomic<DWORD> value_ = 0;
  std::atomic<DWORD> readAt_;
};

}  // namespace kiv
