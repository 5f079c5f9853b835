#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

#include "framework/base/Data.h"

namespace kiv {

/// What lies in a registry key, with all below it, as a file keeps it:
///
///   file = key*                        each key before those in it
///   key  = path count (name type data)*  the path from the first one, which has none itself
///   path, name, data = size byte*      numbers have 32 bits, the high byte first
class KeyFile {
public:
  /// Raises a Win32Exception when something cannot be read.
  static KeyFile read(HKEY key);
  /// Nothing when the bytes are no such file.
  static std::optional<KeyFile> parse(const Data& bytes);

  Data bytes() const;
  /// In place of all that lies in the key now; raises likewise.
  void restore(HKEY key) const;

private:
  struct Value {
    std::string name;
    DWORD type;
    std::string data;
  };
  struct Key {
    std::string path;
    std::vector<Value> values;
  };

  void add(HKEY key, const std::string& path);

  std::vector<Key> keys_;
};

}  // namespace kiv
