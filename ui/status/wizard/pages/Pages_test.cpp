// The pages of the wizard that installs, in a wizard that only notes what they want of it.

#include <gmock/gmock.h>

#include "platform/computer/Desk.h"
#include "tests/kit/keepPicture.h"
#include "ui/status/resources/installation.h"
#include "ui/status/wizard/WizardEnd.h"
#include "ui/status/wizard/pages/AlignmentEntry.h"
#include "ui/status/wizard/pages/InstallDialogs.h"
#include "ui/status/wizard/pages/InstallPages.h"
#include "ui/util/options/PlayedOptions.h"
#include "ui/util/services/serveWindows.h"

namespace kiv {
namespace {

using platform::Computer;
using platform::DeskWindow;

constexpr char kTitle[] = "Install Your Printer";

/// Notes what happens, and shows all pages in a row.
class PlayedWizard : public InstallWizard {
public:
  PlayedWizard(CTSATabDlg& centre, std::string& notes) : InstallWizard(centre), notes_(notes) {
    SetWizardTitle(kTitle);
  }
  template <class Page, class... Values>
  PlayedWizard& add(Values&&... values) {
    AddPage(pages_.emplace_back(std::make_unique<Page>(std::forward<Values>(values)...)).get());
    return *this;
  }

  void exit(const WizardEnd& end) override {
    notes_ += std::string("exit") + (end.placesIcon ? " icon" : "") + (end.launchesApp ? " program" : "") +
              (end.isLastPage ? " last" : "");
    close();
  }

private:
  bool AreAppsInstalled() override { return false; }
  void InstallBundledApplications() override { notes_ += "programs, "; }
  void LaunchInstallHelperSharing() override { notes_ += "helper, "; }

  std::string& notes_;
  std::vector<std::unique_ptr<CPropertyPage>> pages_;
};

class InstallPages : public testing::Test {
protected:
  explicit InstallPages(const PlayedOptions& product = PlayedOptions()) : options_(product.load()) {
    for (auto [built, name] : {std::pair("tsar.dll", "vrkatsar.dll"), {"tsab.dll", "vrkatsab.dll"}})
      copy_file(Computer::built(std::string("modules/") + built),
                Computer::own().file(std::string(getOwnFolder()) + name),
                std::filesystem::copy_options::overwrite_existing);
  }

  /// In a centre that has no other windows.
  void run(std::function<void(CTSATabDlg&)> work) {
    end_ = desk.run([this, work] {
      CTSATabDlg centre;
      centre.CopyStatusInfo(&status);
      centre.CopyPortInfo(&port);
      work(centre);
    });
  }
  DeskWindow open(std::function<void(PlayedWizard&)> fill) {
    run([this, fill](CTSATabDlg& centre) {
      auto wizard = std::make_unique<PlayedWizard>(centre, notes);
      fill(*wizard);
      centre.run(std::move(wizard));
    });
    return desk.window(kTitle);
  }
  /// The sheet's own tab control, which nobody sees, is larger than it.
  static void expectTidy(DeskWindow& wizard, const std::string& name) {
    EXPECT_EQ(wizard.flaws(), "0 \"\" lies beyond the edge\n") << name;
    keepPicture(wizard, "install-" + name);
  }
  std::string end() {
    end_.get();
    return std::exchange(notes, "");
  }

  INKINFO ink{};
  ALIGNINFO align{};
  STATUSERROR alert{};
  STATUSINFO status{1, &alert, 0, 0, &ink, &align};
  PORTINFO port{PORTINFO::kUsb, 1, "AB12", 0};
  std::string notes;
  platform::Desk desk;

private:
  const OutsideLibrary options_;
  std::future<void> end_;
};

TEST_F(InstallPages, LeadFromTheFirstToTheLast) {
  DeskWindow wizard = open([](PlayedWizard& wizard) {
    wizard.add<CInstallBackendPage1>().add<CInstallBackendAutoAlignPage2>().add<CInstallBackendPage4>();
    wizard.add<CInstallBackendPage5Connect>().add<CInstallBackendPage3>();
  });
  for (auto [name, button] : {std::pair("start", IDC_CONTINUE),
                              {"alignment", IDC_CONTINUE},
                              {"support", IDC_CONTINUE},
                              {"registration", IDC_TAKE_PART},
                              {"end", IDC_CONTINUE}}) {
    expectTidy(wizard, name);
    wizard.click(button);
  }
  EXPECT_EQ(end(), "helper, exit icon program last");
}

TEST_F(InstallPages, MarkTheirStepAlsoFromTheRight) {
  for (const auto& [texts, step] : {std::pair("tsar.dll", IDC_STEP_4), {"tsar_hebrew.dll", IDC_STEP_2}}) {
    copy_file(Computer::built(std::string("modules/") + texts),
              Computer::own().file(std::string(getOwnFolder()) + "vrkatsar.dll"),
              std::filesystem::copy_options::overwrite_existing);
    DeskWindow wizard = open([](PlayedWizard& wizard) { wizard.add<CInstallBackendPage4>(); });
    EXPECT_EQ(wizard.text(step), "Support");
    constexpr char kYellow[] = "FFCC00";
    EXPECT_EQ(wizard.colour(wizard.area(step).x + 5, wizard.area(IDC_STEP_MARK).y + 1), kYellow) << texts;
    expectTidy(wizard, std::string("steps-") + texts);
    wizard.click(IDC_EXIT);
    end();
  }
}

TEST_F(InstallPages, AskTwiceBeforeNobodyRegisters) {
  DeskWindow wizard = open([](PlayedWizard& wizard) {
    wizard.registrationWizard = true;
    wizard.add<CInstallBackendPage5>().add<CAreYouSure>().add<CInstallBackendPage3>();
  });
  expectTidy(wizard, "registration-only");
  wizard.key("Alt+N");
  expectTidy(wizard, "are-you-sure");
  wizard.key("Alt+K").click(IDC_CONTINUE);  // back, and registered
  EXPECT_FALSE(wizard.isVisible(IDC_PLACE_ICON));
  wizard.key("Enter");
  EXPECT_EQ(end(), "exit icon last");
}

TEST_F(InstallPages, AskNothingOfWhoNeedNotAlign) {
  auto show = [this](const char* name, auto fill) {
    DeskWindow wizard = open(fill);
    expectTidy(wizard, name);
    wizard.click(IDC_CONTINUE).click(IDC_EXIT);
    EXPECT_EQ(end(), "helper, exit icon program") << name;
  };
  show("align-later", [](PlayedWizard& wizard) {
    wizard.add<CInstallBackendPage2>().add<CInstallBackendPage1>().add<CInstallBackendPage4>();
  });
  show("align-nothing", [](PlayedWizard& wizard) {
    wizard.add<CInstallBackendCartPage2>().add<CInstallBackendPage1>().add<CInstallBackendPage4>();
  });
}

struct TwoStepPages : InstallPages {
  TwoStepPages() : InstallPages(PlayedOptions().set("IDO_VORN_2STEP_INSTALLWIZARD_OPTION", 1)) {}
};

TEST_F(TwoStepPages, NeedNoListOfSteps) {
  DeskWindow wizard = open([this](PlayedWizard& wizard) {
    wizard.skipDialog = wizard.hasPrograms = true;
    wizard.add<CInstallBackendPage1>().add<CInstallBackendPhotoCartPage2>(align);
    wizard.add<CInstallBackendCongratsPage>();
  });
  EXPECT_FALSE(wizard.isVisible(IDC_STEP_1));
  wizard.click(IDC_CONTINUE);
  expectTidy(wizard, "two-steps");
  wizard.click(IDC_CONTINUE);
  expectTidy(wizard, "congratulations");
  wizard.click(IDC_CONTINUE);
  EXPECT_EQ(end(), "programs, helper, exit last");
}

TEST_F(InstallPages, HaveTheirQuestions) {
  const struct {
    const char *title, *name;
    std::function<int(CTSATabDlg&)> ask;
    int button;
  } kQuestions[] = {
      {"Faxes", "fax", CFaxConfirmation::Ask, IDC_CONTINUE},
      {"Installation Disc", "disc",
       [](CTSATabDlg& centre) {
         INT_PTR answer = 0;
         centre.run(std::make_unique<CDConfirmation>(centre), &answer);
         return answer == IDOK;
       },
       IDC_DISC_IS_IN},
  };
  for (const auto& question : kQuestions)
    for (bool isAnswered : {true, false}) {
      int answer = -1;
      run([&](CTSATabDlg& centre) { answer = question.ask(centre); });
      DeskWindow dialog = desk.window(question.title);
      EXPECT_EQ(dialog.flaws(), "");
      keepPicture(dialog, std::string("install-") + question.name);
      isAnswered ? dialog.click(question.button) : dialog.key("Escape");
      end();
      EXPECT_EQ(answer, isAnswered) << question.title;
    }
}

TEST_F(InstallPages, SayWhyNoFaxCanBeSent) {
  const std::pair<DWORD, const char*> kReasons[] = {{1, "No modem was found."},
                                                    {2, "The fax service of Windows is missing."},
                                                    {7, "The fax program could not"}};
  for (const auto& [type, reason] : kReasons)
    for (const char* wayOut : {"Enter", "Escape", "Alt+F4"}) {
      run([type = type](CTSATabDlg& centre) { centre.run(std::make_unique<FaxErrorDlg>(centre, type)); });
      DeskWindow dialog = desk.window("Faxes");
      EXPECT_EQ(dialog.flaws(), "");
      EXPECT_THAT(dialog.text(IDC_INSTALL_TEXT), testing::StartsWith(reason));
      keepPicture(dialog, "install-fax-error-" + std::to_string(type));
      dialog.key(wayOut);
      end();
      EXPECT_TRUE(dialog.isGone()) << wayOut;
    }
}

TEST_F(InstallPages, SayWhatIsInstalledUntilItIs) {
  const HANDLE isInstalled = CreateEventA(nullptr, TRUE, FALSE, nullptr);
  run([&](CTSATabDlg& centre) {
    CInstallApp note;
    EXPECT_TRUE(note.show(1, centre));
    serveWindows(INFINITE, isInstalled);
  });
  DeskWindow note = desk.window("Installing");
  EXPECT_EQ(note.flaws(), "");
  EXPECT_EQ(note.text(IDC_INSTALL_TEXT), "The fax program is being installed.");
  keepPicture(note, "install-program");
  note.key("Escape").key("Alt+F4");
  EXPECT_FALSE(note.isGone());
  SetEvent(isInstalled);
  end();
  EXPECT_TRUE(note.isGone());
  CloseHandle(isInstalled);
}

}  // namespace
}  // namespace kiv
