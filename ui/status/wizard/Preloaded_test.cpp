// An installation without a disc, on a computer whose maker has put the programs there.

#include "ui/status/wizard/InstallFixture.h"

namespace kiv {
namespace {

using platform::Computer;
using platform::DeskWindow;
using testing::ElementsAre;

constexpr char kHelper[] = "C:\\WINDOWS\\system32\\VR__ihlp.exe|/sharing";
constexpr char kPreloaded[] = "C:\\My Preload\\setup.exe";

// Sets up a computer whose preload file names one program, surrounded by others that must not run.
// The tests go through the wizard by its buttons and then compare the complete list of what was
// started.
class Preloaded : public InstallFixture {
protected:
  Preloaded() {
    ejectDisc('d');
    preload("[sectionname]\r\napp1keyname=" + std::string(kPreloaded) + "\r\n");
    putProgram(kPreloaded);
    // Everybody may put these there.
    write("C:\\vrkacd1.id");
    // This folder and the setup.exe next to it look like a program of the disc, while C:\My.exe
    // and C:\Program.exe wait for a path that is cut at its first space.
    write("C:\\app1\\english\\readme.txt");
    for (const char* program : {"C:\\app1\\setup.exe", "C:\\My.exe", "C:\\Program.exe"}) putProgram(program);
  }

  static void putProgram(const std::string& file) {
    const auto path = Computer::own().file(file);
    create_directories(path.parent_path());
    copy_file(Computer::built("programs/setup.exe"), path);
  }
  DeskWindow openLanguagePage() {
    EXPECT_EQ(init(400).get(), 1);
    DeskWindow wizard = desk.window(kWizard);
    wizard.click(IDC_CONTINUE).click(IDC_CONTINUE);
    waitForPage(desk, wizard, "Choose the programs");
    return wizard;
  }
  /// Goes on to the last page and out of it. Answers what has been started, without the product's own two programs.
  std::vector<std::string> finish(DeskWindow& wizard, size_t count) {
    wizard.clickNow(IDC_CONTINUE);
    waitForPage(desk, wizard, "Help is near");
    wizard.click(IDC_CONTINUE).click(IDC_TAKE_PART).click(IDC_CONTINUE);
    // The product's own two programs are waited for as well and then taken out, so count is the
    // number of lines a test expects to keep.
    std::vector<std::string> lines = installed(count + 2);
    std::erase_if(lines, [](const std::string& line) { return line.starts_with(kPrograms); });
    return lines;
  }
};

}  // namespace

TEST_F(Preloaded, InstallsWhatTheMakerNamesAndNothingElse) {
  DeskWindow wizard = openLanguagePage();
  for (int control : {IDC_APP1_LABEL, IDC_APP1_LANGUAGE, IDC_APP2_LABEL, IDC_APP2_LANGUAGE, IDC_APP3_LABEL,
                      IDC_APP3_LANGUAGE, IDC_APP4_LABEL, IDC_APP4_LANGUAGE})
    EXPECT_FALSE(wizard.isVisible(control)) << control;
  EXPECT_TRUE(wizard.isChecked(IDC_USE_APP1));
  EXPECT_TRUE(wizard.isEnabled(IDC_CONTINUE));
  // ElementsAre checks order and completeness, so a decoy that ran would fail the test.
  EXPECT_THAT(finish(wizard, 2), ElementsAre(kHelper, kPreloaded));
}

TEST_F(Preloaded, LeavesOutWhatIsNotWanted) {
  DeskWindow wizard = openLanguagePage();
  // The box is ticked when the page opens, so one click clears it.
  wizard.click(IDC_USE_APP1);
  EXPECT_THAT(finish(wizard, 1), ElementsAre(kHelper));
}

TEST_F(Preloaded, GoesOnWithoutAProgramThatIsMissing) {
  // C:\My.exe is still there and must not stand in for the missing "C:\My Preload\setup.exe".
  remove_all(Computer::own().file("C:\\My Preload"));
  DeskWindow wizard = openLanguagePage();
  EXPECT_THAT(finish(wizard, 1), ElementsAre(kHelper));
}

}  // namespace kiv
