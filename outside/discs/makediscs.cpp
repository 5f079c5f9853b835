// makediscs SETUP FOLDER      a tool of the build: FOLDER/1 and FOLDER/2 become the installation discs of the product
//                             for the home, as its options describe them. SETUP is the program that installs all
//                             others

#include <array>
#include <filesystem>
#include <fstream>
#include <map>
#include <string>
#include <vector>

#include "setup/Product.h"

namespace fs = std::filesystem;

static const std::map<std::string, std::string> kOptions = {
#define NUMBER(name, home, office)
#define OFFICE_NUMBER(name, office)
#define TEXT(name, both) {#name, both},
#define TEXT_BY_PROFILE(name, home, office) {#name, home},
#define STRING(id, both)
#include "ui/util/options/options.def"
};

static void write(const fs::path& file, const std::string& text = "") {
  create_directories(file.parent_path());
  std::ofstream(file, std::ios::binary) << text;
}

static void addProgram(const fs::path& disc, const std::string& option, const fs::path& setup) {
  std::string folder = kOptions.at(option + "_PATH");
  folder.pop_back();  // the backslash
  std::vector<std::string> places = {"", "english", "french", "german"};
  if (option == "BUNDLED_APP2")
    for (const char* language : {"_DIRECTORY_FOR_CHINESE", "_DIRECTORY_FOR_KOREAN"})
      places.push_back(kOptions.at(option + language));
  for (const std::string& place : places) {
    create_directories(disc / folder / place);
    copy_file(setup, disc / folder / place / "setup.exe");
  }
}

int main(int count, char** words) {
  if (count != 3) return 2;
  const fs::path setup = words[1], discs = words[2];
  remove_all(discs);
  const std::array<std::string, 2> marks = {kOptions.at("CD1_FILENAME"), kOptions.at("CD2_FILENAME")};
  for (const std::string& mark : marks) write(discs / (mark == marks[0] ? "1" : "2") / mark);
  const fs::path first = discs / "1";
  for (char number = '0'; number <= '5'; ++number) {
    const std::string option = std::string("APP") + number, bundled = "BUNDLED_" + option;
    // The first disc says what there is on both.
    create_directories(first / kOptions.at(bundled + "_DIRNAME"));
    addProgram(discs / (kOptions.at(option + "_CD") == marks[0] ? "1" : "2"), bundled, setup);
  }
  write(first / "pubs" / kOptions.at("PHONENUMBER_INIFILE_NAME"),
        "[Supplies]\r\n0x0409=1-800-555-0100\r\n0x0407=0180 555\r\n");
  write(first / "pubs" / kOptions.at("ZUNO_XML_FILE_NAME"), "<programme/>\r\n");
  write(first / "pubs/english" / kOptions.at("OWN_USERGUIDE_NAME"), "The guide to the " PRODUCT_NAME ".\r\n");
}
