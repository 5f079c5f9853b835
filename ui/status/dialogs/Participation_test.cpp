// Whether customers take part in the counting of use, and are asked again.

#include "ui/status/dialogs/DialogsFixture.h"
#include "ui/status/resources/maintenance.h"

namespace kiv {
namespace {

using platform::DeskWindow;

constexpr char kWizard[] = "Help Us Build Better Printers";
constexpr char kDate[] = "zunoinstalltime_keyname", kReminds[] = "showzunoreminder_keyname";

struct Participation : InstalledPrinter {};

// Alt+T says Yes and turns to the thanks. Closing the wizard from there must not bring up the
// question whether to ask again.
TEST_F(Participation, ThanksWhoTakesPart) {
  EXPECT_EQ(init(651).get(), 1);
  DeskWindow wizard = desk.window(kWizard);
  EXPECT_EQ(wizard.text(IDC_WELCOME_QUESTION), "Do you want to take part?");
  wizard.key("Alt+T");
  EXPECT_TRUE(wizard.isVisible(IDC_THANKS_TEXT));
  wizard.close();
  EXPECT_EQ(asked(), "8 6") << "nobody is reminded of what he has done";
  EXPECT_EQ(CDataRetriever().GetParticipationLevel(), 2);
  // A value that is not there reads as empty, so no date has been stored.
  EXPECT_EQ(remembered(kDate), "");
}

TEST_F(Participation, AsksWhoDeclinesWhetherToAskAgain) {
  // The plus turns each lambda into a plain function pointer. Without it the three would have
  // different types and could not share one list.
  for (auto decline :
       {+[](DeskWindow& wizard) { wizard.click(IDC_DECLINE); }, +[](DeskWindow& wizard) { wizard.close(); },
        +[](DeskWindow& wizard) { wizard.key("Escape"); }}) {
    // The pass before has left the level at 3, so it is set back; otherwise the check below would
    // hold without anything being stored.
    CDataRetriever().SetParticipationLevel(1);
    EXPECT_EQ(init(651).get(), 1);
    DeskWindow wizard = desk.window(kWizard);
    decline(wizard);
    // Declining brings up a second window, and its button is reached by keys. Only after that is
    // the wizard expected to be gone.
    desk.window("Office").key("Tab").key("Enter");
    rest();
    EXPECT_TRUE(wizard.isGone());
    EXPECT_EQ(CDataRetriever().GetParticipationLevel(), 3);
    EXPECT_EQ(remembered(kReminds), "1");
    EXPECT_THAT(remembered(kDate), today());
  }
  // All three ways of declining must leave the same trace, 8 8 6, which has one 8 more than that
  // of a customer who takes part.
  EXPECT_EQ(asked(), "8 8 6 8 8 6 8 8 6");
}

TEST_F(Participation, RemindsOnlyWhoWantsIt) {
  init(649).get();
  desk.window("Office").click(IDC_ZUNO_CLOSE);
  EXPECT_THAT(remembered(kDate), today());
  init(650).get();
  // The box is ticked at first, so this click clears it. That stores 0 and also removes the date
  // that the window before had kept.
  desk.window("Reminder").click(IDC_REMIND_ME).close();
  EXPECT_EQ(remembered(kReminds), "0");
  EXPECT_EQ(remembered(kDate), "");
  // Registration has a reminder and a date of its own, which the refusal above must not touch.
  // Escape leaves the box ticked and stores today.
  init(601).get();
  desk.window("Register Your Printer").key("Escape");
  EXPECT_EQ(remembered("showregistrationreminder_keyname"), "1");
  EXPECT_THAT(remembered("registrationinstalltime_keyname"), today());
  EXPECT_EQ(asked(), "8 6 8 6 8 6");
}

TEST_F(Participation, CanBeChanged) {
  CDataRetriever().SetParticipationLevel(0);
  auto open = [&] {
    EXPECT_EQ(init(653).get(), 1);
    return desk.window("Office");
  };
  DeskWindow dialog = open();
  EXPECT_EQ(dialog.text(IDC_LEVEL), "You do not take part.");
  EXPECT_FALSE(dialog.isEnabled(IDC_MARKETING));
  // Yes has to come first, because the marketing box is disabled until the customer takes part.
  dialog.click(IDC_CHOICE_YES).click(IDC_MARKETING).click(IDC_ZUNO_CLOSE);
  EXPECT_EQ(CDataRetriever().GetParticipationLevel(), 2);
  EXPECT_EQ(remembered("marketing_chekcbox_keyname"), "1");

  dialog = open();
  EXPECT_EQ(dialog.text(IDC_LEVEL), "You take part.");
  EXPECT_TRUE(dialog.isChecked(IDC_CHOICE_YES));
  EXPECT_TRUE(dialog.isChecked(IDC_MARKETING));
  // No also clears the marketing box, so that consent does not outlive taking part.
  dialog.click(IDC_CHOICE_NO);
  EXPECT_FALSE(dialog.isChecked(IDC_MARKETING));
  // Unlike in many dialogs, Escape does not discard the choice here: both the level and the
  // cleared box are stored.
  dialog.key("Escape");
  EXPECT_EQ(CDataRetriever().GetParticipationLevel(), 3);
  EXPECT_EQ(remembered("marketing_chekcbox_keyname"), "0");
  EXPECT_EQ(asked(), "8 6 8 6");
}

/// Nobody knows: the library is missing.
TEST_F(Participation, WantsAChoiceWhereNoneIsKnown) {
  std::filesystem::remove(platform::Computer::own().file("C:\\WINDOWS\\system32\\vrkapart.dll"));
  init(653).get();
  DeskWindow dialog = desk.window("Office");
  EXPECT_EQ(dialog.text(IDC_LEVEL), "You have not decided yet.");
  // Where no level can be read, neither answer is assumed, and the dialog cannot be closed by its
  // button until one is chosen.
  EXPECT_FALSE(dialog.isEnabled(IDC_ZUNO_CLOSE));
  dialog.click(IDC_CHOICE_NO);
  EXPECT_TRUE(dialog.isEnabled(IDC_ZUNO_CLOSE));
}

}  // namespace
}  // namespace kiv
