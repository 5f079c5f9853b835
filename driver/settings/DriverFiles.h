#pragma once
#include <windows.h>

#include <string>

namespace kiv {

/// The files that come with the driver lie beside it, and their names begin like its own.
struct DriverFiles {
  static const DriverFiles& own();

  /// path("NOTE.HLP")
  std::string path(const char* rest) const { return folder + prefix + rest; }

  std::string folder;  // ends in "\"
  std::string prefix;  // of four letters
  HMODULE module;      // the library that asks
};

}  // namespace kiv
