#pragma once
// Another product, for a test: the settings library of a profile with single changes, written while the test runs.
//
//   const auto options = PlayedOptions().set("IDO_PRINTSTYLE", 1).set("IDO_SUPPLIES_URL_OVERRIDE", "1").load();

#include <map>
#include <string>

#include "framework/libraries/OutsideLibrary.h"
#include "platform/computer/Computer.h"
#include "platform/modules/ResourceFile.h"
#include "setup/Product.h"

namespace kiv {

class PlayedOptions {
public:
  enum Profile { kHome, kOffice };

  explicit PlayedOptions(Profile profile = kHome) {
    const bool isOffice = profile == kOffice;
#define NUMBER(name, home, office) set("IDO_" #name, static_cast<DWORD>(isOffice ? office : home));
#define OFFICE_NUMBER(name, office) \
  if (isOffice) set("IDO_" #name, office);
#define TEXT(name, both) set("IDO_" #name, both);
#define TEXT_BY_PROFILE(name, home, office) set("IDO_" #name, isOffice ? office : home);
#define STRING(id, both) setString(id, both);
#include "ui/util/options/options.def"
#undef NUMBER
#undef OFFICE_NUMBER
#undef TEXT
#undef TEXT_BY_PROFILE
#undef STRING
  }

  PlayedOptions& set(const std::string& option, DWORD number) {
    return setData(option, std::string(reinterpret_cast<const char*>(&number), sizeof number));
  }
  PlayedOptions& set(const std::string& option, const std::string& text) {
    return setData(option, text + '\0');
  }
  /// The very bytes.
  PlayedOptions& setData(const std::string& option, const std::string& data) {
    options_[option] = data;
    return *this;
  }
  PlayedOptions& remove(const std::string& option) {
    options_.erase(option);
    return *this;
  }
  PlayedOptions& setString(WORD id, const std::string& text) {
    strings_[id] = text;
    return *this;
  }

  const std::map<std::string, std::string>& options() const {
    return options_;
  }

  /// Where the product's own lies; who has that one loaded keeps it.
  void install(const platform::Computer& computer = platform::Computer::own()) const {
    platform::ResourceFile file;
    for (auto& [name, data] : options_) file.add(RT_RCDATA, name.c_str(), data);
    for (auto& [id, text] : strings_) file.addString(id, text);
    for (const char* folder :
         {"C:\\WINDOWS\\system32\\", "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\"}) {
      std::filesystem::path place = computer.file(std::string(folder) + "vrkawvtr.dll");
      std::filesystem::create_directories(place.parent_path());
      file.write(place);
    }
  }

  /// The same, and this process uses it as long as the answer lives. A test program needs that for what is compiled
  /// into it: none of the product's files lie beside it.
  [[nodiscard]] OutsideLibrary load() const {
    install();
    return OutsideLibrary("vrkawvtr.dll");
  }

private:
  std::map<std::string, std::string> options_;
  std::map<WORD, std::string> strings_;
};

}  // namespace kiv
