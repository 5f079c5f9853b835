#pragma once
#include <cstdint>
#include <string>

#include "driver/settings/CountLock.h"

namespace kiv {

/// The file in which the driver counts how its printers are used, in a section for each model and port: "Vorn X100
/// Series, USB001". All programs count there, so whoever has the object has the file alone: only for as long as it
/// takes.
class CounterFile {
public:
  /// By its name in the Windows folder.
  explicit CounterFile(const std::string& name);

  /// Texts with a zero behind each.
  std::string getSections() const;
  /// Empty when it is missing.
  std::string get(const std::string& section, const char* key) const;
  /// Raises a Win32Exception.
  void set(const std::string& section, const char* key, const std::string& value) const;
  void add(const std::string& section, const char* key, uint64_t count) const;

private:
  const std::string path_;
  const CountLock lock_{"VornCounterFile"};
};

}  // namespace kiv
