#pragma once
#include <fstream>

#include "tests/kit/Disc.h"
#include "ui/status/dialogs/DialogsFixture.h"
#include "ui/status/resources/installation.h"

namespace kiv {

/// It comes when a program has ended.
inline void waitForPage(platform::Desk& desk, const platform::DeskWindow& wizard, const std::string& title) {
  desk.until([&] { return wizard.has(IDC_INSTALL_TITLE) && wizard.text(IDC_INSTALL_TITLE) == title; });
}

/// A computer on which the printer's driver has just been installed, with the first disc in D:. All programs are played
/// by one that notes how it was called.
class InstallFixture : public InstalledPrinter {
protected:
  static constexpr char kWizard[] = "Install Your Printer";
  static constexpr char kPrograms[] = "C:\\Program Files\\Vorn X100 Series\\";
  static constexpr char kDesktop[] = "C:\\Documents and Settings\\All Users\\Desktop\\";
  static constexpr char kHold[] = "C:\\hold.txt";

  explicit InstallFixture(const PlayedOptions& product = PlayedOptions()) : InstalledPrinter(product) {
    using platform::Computer;
    Computer::own().set("disc", "d");
    insertDisc(1, 'd');
    Computer::own().deliver("programs/setup.exe", "VR__ihlp.exe");
    for (const char* program : {"vrkaaio.exe", "vrkapad.exe"})
      Computer::own().deliver("programs/setup.exe",
                              std::string("../../Program Files/Vorn X100 Series/") + program);
    TestKey("msfaxinstall_reg_path").set("msfaxinstall_reg_key", std::string(4, 0), REG_DWORD);
    ink.iLogCartID1 = 0x50, ink.iLogCartID2 = 0x71;
  }

  static bool exists(const std::string& file) {
    return std::filesystem::exists(platform::Computer::own().file(file));
  }
  static void write(const std::string& file, const std::string& text = "") {
    const auto path = platform::Computer::own().file(file);
    create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << text;
  }
  /// The preload file of the computer's maker.
  static void preload(const std::string& lines) { write("C:\\WINDOWS\\system32\\vrkaplc.ini", lines); }

  /// How the programs were called, one after the other, as soon as there are so many.
  std::vector<std::string> installed(size_t count) {
    std::vector<std::string> lines;
    desk.until([&] {
      lines.clear();
      std::istringstream text(platform::Computer::own().read("C:\\installed.txt"));
      for (std::string line; std::getline(text, line) && line.ends_with('\r');) {
        line.pop_back();
        lines.push_back(line);
      }
      return lines.size() >= count;
    });
    return lines;
  }
};

}  // namespace kiv
