#pragma once
// The installation discs in the drives of a test's computer. The test program has to NEED discs, and the drives are
// lines of computer.conf: set("disc", "d").

#include <filesystem>
#include <string>
#include <vector>

#include "platform/computer/Computer.h"

namespace kiv {

inline void ejectDisc(char drive, const platform::Computer& computer = platform::Computer::own()) {
  remove_all(computer.root() / "drives" / std::string(1, drive));
}

/// In place of the disc that is there. Its programs speak English, French and German unless others are named.
inline void insertDisc(int number, char drive, const std::vector<std::string>& languages = {},
                       const platform::Computer& computer = platform::Computer::own()) {
  namespace fs = std::filesystem;
  const fs::path draft = computer.root() / "drives/disc";  // nobody finds half a disc
  copy(platform::Computer::built("discs") / std::to_string(number), draft, fs::copy_options::recursive);
  for (const fs::directory_entry& program : fs::directory_iterator(draft)) {
    if (languages.empty() || !exists(program.path() / "setup.exe")) continue;
    for (const char* language : {"english", "french", "german"}) remove_all(program.path() / language);
    for (const std::string& language : languages) {
      create_directory(program.path() / language);
      copy_file(program.path() / "setup.exe", program.path() / language / "setup.exe");
    }
  }
  ejectDisc(drive, computer);
  rename(draft, computer.root() / "drives" / std::string(1, drive));
}

}  // namespace kiv
