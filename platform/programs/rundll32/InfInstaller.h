#pragma once
// Does what a section of an INF file says:
//
//   [Remove]
//   DelFiles=Links             each a name; one that is not there is no failure
//   CopyFiles=Tools,@a.txt     each a name and, if it has another one, its name beside the INF file
//   DelReg=Mark                each ROOT,KEY[,VALUE]; without a value the whole key goes
//   AddReg=Mark                each ROOT,KEY[,VALUE[,TYPE[,DATA]]]: a text, or with type 0x10001 a number
//   [DestinationDirs]
//   Links=16407,"Vorn 580"     where files go: 10 the Windows directory, 11 the system directory, else 16384 and the
//   DefaultDestDir=11          number of a shell folder; and a folder in it
//
// Whatever else stands there is for others. Roots are HKLM and HKCR.

#include "platform/inf/InfFile.h"

class InfInstaller {
public:
  /// Throws InfError.
  explicit InfInstaller(const std::string& path);

  /// Stops at the first step that fails, and throws std::runtime_error.
  void run(const std::string& section);

private:
  std::string folderFor(const std::string& list) const;
  void copyFile(const std::string& folder, const std::string& name, const std::string& source) const;
  void copyFiles(const std::string& list) const;
  void deleteFiles(const std::string& list) const;
  void addEntries(const std::string& list) const;
  void deleteEntries(const std::string& list) const;

  std::string source_;  // the folder of the INF file
  platform::InfFile file_;
};
