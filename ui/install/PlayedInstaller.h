#pragma once
// An installer for tests, as a program of its own: outside/inst says how it answers.
//
//   TEST_F(PlayedInstaller, AsksWhereThePrinterIs) {
//     DeskWindow dialog = open("6 8=1,0");
//     dialog.click(IDC_CONTINUE);
//     EXPECT_EQ(result(), "0x10006");
//   }

#include <gmock/gmock.h>
#include <winuser.h>

#include <optional>
#include <sstream>

#include "framework/settings/RegistryKey.h"
#include "platform/computer/Desk.h"
#include "tests/kit/keepPicture.h"
#include "ui/install/InstallDialogs.h"
#include "ui/install/resource.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {

class PlayedInstaller : public testing::Test {
protected:
  static constexpr char kSetup[] = PRODUCT_NAME " Setup", kRemoval[] = "Remove " PRODUCT_NAME;

  explicit PlayedInstaller(const PlayedOptions& product = PlayedOptions()) {
    installLibraries();
    computer().deliver("programs/inst.exe", "vr__inst.exe");
    product.install();
    setLocale("00000409");
  }

  static void installLibraries() {
    computer().deliver("modules/vrkbins.dll", "vr__ins.dll");
    computer().deliver("modules/insr.dll", "vrkbinsr.dll");
    computer().deliver("modules/insb.dll", "vrkbinsb.dll");
  }
  static platform::Computer& computer() { return platform::Computer::own(); }
  static void setLocale(const std::string& locale) {
    RegistryKey("Control Panel\\International", true, HKEY_CURRENT_USER).setValue("Locale", locale);
  }

  /// Shows a kind with these answers; its window, by its title.
  platform::DeskWindow open(const std::string& kindAndAnswers, const std::string& title = kSetup,
                            const std::string& settings = "") {
    program_.emplace(computer().start("vr__inst.exe " + kindAndAnswers, settings));
    return desk_.window(title);
  }
  /// How the dialog has ended.
  std::string result() {
    EXPECT_EQ(program_->wait(), 0u);
    const std::string output = program_->output(), sign = "result ";
    const size_t begin = output.rfind(sign) + sign.size();
    return output.substr(begin, output.find('\n', begin) - begin);
  }
  /// What it has asked until now: "9 Fax", without the answers.
  std::vector<std::string> questions() {
    std::vector<std::string> found;
    std::istringstream lines(program_->output());
    const std::string sign = "question ";
    for (std::string line; std::getline(lines, line);)
      if (line.starts_with(sign)) found.push_back(line.substr(sign.size(), line.rfind(" = ") - sign.size()));
    return found;
  }
  /// Of a picture that is a disc, which says by its colour how something stands.
  static std::string edgeColour(const platform::DeskWindow& window, int control) {
    const platform::Area area = window.area(control);
    return window.colour(area.x + 3, area.y + area.height / 2);
  }
  /// Closes a message box over the dialog, which has to say this. Both may have the same title.
  void expectMessage(const std::string& title, const std::string& text, int button = IDOK) {
    constexpr int kText = 0xFFFF;
    std::optional<platform::DeskWindow> box;
    desk_.until([&] { return (box = desk_.window(title))->has(kText); });
    EXPECT_EQ(box->message(), text);
    box->click(button);
  }

  platform::Desk desk_;
  std::optional<platform::Program> program_;
};

}  // namespace kiv
