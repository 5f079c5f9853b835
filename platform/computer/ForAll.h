#pragma once
#include <cstdlib>
#include <filesystem>
#include <string>

#include "platform/computer/Computer.h"

namespace platform {

/// Other users may be kept out of the folder where this was built. As long as there is one of these, the programs that
/// start find their libraries on the computer.
class LibrariesForAll {
public:
  LibrariesForAll() {
    const std::filesystem::path place = Computer::own().file("C:\\WINDOWS\\system32");
    for (auto& library : std::filesystem::directory_iterator(Computer::built("lib")))
      copy(library.path(), place / library.path().filename());
    setenv("LD_LIBRARY_PATH", place.c_str(), true);
  }
  ~LibrariesForAll() { unsetenv("LD_LIBRARY_PATH"); }
  LibrariesForAll(const LibrariesForAll&) = delete;

  /// This test program, under a name by which others may start it.
  void install(const std::string& windowsPath) const {
    copy(std::filesystem::read_symlink("/proc/self/exe"), Computer::own().file(windowsPath));
  }

private:
  static void copy(const std::filesystem::path& from, const std::filesystem::path& to) {
    std::filesystem::remove(to);
    std::filesystem::copy_file(from, to);
  }
};

}  // namespace platform
