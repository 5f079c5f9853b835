// What people do in the dialogs, and what the installer hears of it.

#include "platform/computer/TestKey.h"
#include "ui/install/PlayedInstaller.h"

namespace kiv {
namespace {

using platform::DeskWindow;
using testing::ElementsAre;
using testing::IsEmpty;

// Each text is expected on two ways: from the dialog itself when a field is empty, and after the
// caller's answer.
constexpr char kNoSuchComputer[] = "The other computer cannot be reached. Check its name, and try again.",
               kNoSuchPrinter[] = "There is no shared printer of this name. Check the name, and try again.";

/// An office has none of what can be left out.
struct OfficeInstaller : PlayedInstaller {
  OfficeInstaller() : PlayedInstaller(PlayedOptions(PlayedOptions::kOffice)) {}
};

}  // namespace

// ---- lists --------------------------------------------------------------------------------------------------

TEST_F(PlayedInstaller, ListsWhatItIsTold) {
  // The first number picks the dialog; 7=a,b gives the answers to question 7 in turn.
  DeskWindow dialog = open("10 7=a,b", kRemoval);
  EXPECT_THAT(dialog.rows(IDC_LINES), ElementsAre("a", "b"));
  keepPicture(dialog, "install-list");
  dialog.key("Enter");
  EXPECT_EQ(result(), "0x1");
  // There is one question more than there are rows: 7 0 asks for the first, 7 1 for the next, and
  // the last finds nothing left.
  EXPECT_THAT(questions(), ElementsAre("7 0", "7 1", "7 1"));
}

TEST_F(PlayedInstaller, TellsWhatWasChecked) {
  DeskWindow dialog = open("11 6=Fax,Scan,Print", kRemoval);
  EXPECT_EQ(dialog.flaws(), "");
  // Nothing is checked yet, so the dialog must complain and stay open for the clicks that follow.
  dialog.click(IDC_CONFIRM);
  expectMessage("Nothing Is Checked", "Check at least one item of the list.");
  dialog.click(IDC_CHECK_ALL);
  keepPicture(dialog, "install-11");
  dialog.click(IDC_CONFIRM);
  EXPECT_EQ(result(), "0x1");
  // Three items take four questions 6, the last of which ends the list. The checked names then go
  // out one at a time in the order of the list, after two reports without a name.
  EXPECT_THAT(questions(),
              ElementsAre("6 0", "6 1", "6 1", "6 1", "9 (none)", "9 (none)", "9 Fax", "9 Scan", "9 Print"));
  // Enter gives the same 0x1 as the Confirm button, so only the missing question 9 shows that no
  // item was reported.
  open("11 6=Fax", kRemoval).key("Enter");
  EXPECT_EQ(result(), "0x1");
  EXPECT_THAT(questions(), ElementsAre("6 0", "6 1")) << "Enter confirms nothing";
  open("11 6=Fax", kRemoval).key("Escape");
  EXPECT_EQ(result(), "0x0");
}

TEST_F(PlayedInstaller, TakesADoubleClickForAChoice) {
  // Two short items leave the middle of the list empty, so this double click hits no item, and no
  // name is sent.
  open("11 6=Fax,Scan", kRemoval).doubleClick(IDC_ITEMS);
  EXPECT_EQ(result(), "0x1") << "beside all items";
  EXPECT_EQ(questions().back(), "9 (none)");

  // In the middle of the list lies one of them.
  const std::string name = "a program with a name that is wide enough ";
  // The first item stands without a comma, so the loop starts at 1 and adds seven more. The quotes
  // below keep names with blanks together as one argument.
  std::string items = name + "0";
  for (int i = 1; i < 8; ++i) items += "," + name + std::to_string(i);
  open("11 \"6=" + items + "\"", kRemoval).doubleClick(IDC_ITEMS);
  EXPECT_EQ(result(), "0x1");
  // Only the beginning is compared, because which of the eight rows lies in the middle depends on
  // their height.
  EXPECT_THAT(questions().back(), testing::StartsWith("9 " + name));
}

// ---- where the printer is -----------------------------------------------------------------------------------

TEST_F(PlayedInstaller, LeadsToTheNetworkOrToAnotherComputer) {
  DeskWindow dialog = open("6");
  EXPECT_TRUE(dialog.isChecked(IDC_PEER_PATH));
  EXPECT_TRUE(dialog.isChecked(IDC_FIREWALL));
  EXPECT_FALSE(dialog.isChecked(IDC_NET_PATH));
  dialog.key("Enter");
  EXPECT_FALSE(dialog.isGone()) << "nobody goes on by accident";
  // The firewall box starts checked, so this click clears it and the result is 0x10003. The next
  // run leaves it checked and gets 0x10002.
  dialog.click(IDC_NET_PATH).click(IDC_FIREWALL).click(IDC_CONTINUE);
  EXPECT_EQ(result(), "0x10003");
  open("6").key("Alt+N").key("Alt+C");
  EXPECT_EQ(result(), "0x10002");
  open("6").click(IDC_BACK);
  EXPECT_EQ(result(), "0x80");

  // Version 5.0 is Windows 2000: both firewall controls are hidden, and the same way through the
  // dialog gives 0x10.
  DeskWindow older = open("6", kSetup, "version=5.0");
  EXPECT_FALSE(older.isVisible(IDC_FIREWALL));
  EXPECT_FALSE(older.isVisible(IDC_FIREWALL_TEXT));
  older.click(IDC_NET_PATH).click(IDC_CONTINUE);
  EXPECT_EQ(result(), "0x10");
}

TEST_F(OfficeInstaller, AsksForTheNetworkCableFirst) {
  // The notice stands between Continue and the result: OK goes on to the code that the network
  // path gives with the firewall box checked, and Cancel ends with 0x0.
  for (const auto& [button, expected] : {std::pair{IDOK, "0x10002"}, {IDCANCEL, "0x0"}}) {
    open("6").click(IDC_NET_PATH).click(IDC_CONTINUE);
    DeskWindow notice = desk_.window();
    // An assertion rather than an expectation, so that the test does not go on to click in a
    // window that is not the notice.
    ASSERT_TRUE(notice.has(IDC_NOTICE));
    notice.click(button);
    EXPECT_EQ(result(), expected);
  }
}

TEST_F(PlayedInstaller, FindsASharedPrinter) {
  // The answers to question 10, one for each attempt that reaches the caller: four known refusals,
  // then 7, which has no message of its own and falls back to the one about the computer, and
  // finally 1 for accepted.
  DeskWindow dialog = open("7 10=0x400,0x800,0x1000,0x2000,7,1");
  EXPECT_EQ(dialog.flaws(), "");
  keepPicture(dialog, "install-7");
  auto attempt = [&](const char* computer, const char* share) {
    dialog.type(IDC_COMPUTER, computer).type(IDC_SHARE, share).click(IDC_CONTINUE);
  };
  // The two attempts with an empty field are settled inside the dialog and use up none of the six
  // answers.
  attempt("", "Ink");
  expectMessage(kSetup, kNoSuchComputer);
  attempt("OFFICE", "");
  expectMessage(kSetup, kNoSuchPrinter);
  for (const char* text :
       {kNoSuchComputer, kNoSuchPrinter, "This computer has no network. Connect it, and try again.",
        "The shared printer is another model. Choose a " PRODUCT_NAME ".", kNoSuchComputer}) {
    attempt("OFFICE", "Ink");
    expectMessage(kSetup, text);
  }
  // Backslashes typed with the names must make no difference to what the caller is asked.
  attempt("\\\\OFFICE", "\\Ink");
  EXPECT_EQ(result(), "0x1");
  std::vector<std::string> asked = questions();
  // Polling mixes its own questions into the record at times that vary, so only those of the share
  // check are kept.
  std::erase_if(asked, [](const std::string& question) { return !question.starts_with("10"); });
  // Five refused attempts and the accepted one make six, all with the same path.
  EXPECT_EQ(asked, std::vector<std::string>(6, "10 \\\\OFFICE\\Ink"));
}

TEST_F(OfficeInstaller, WaitsForTheCableUnlessThereIsAnotherWay) {
  DeskWindow dialog = open("5");
  EXPECT_EQ(dialog.flaws(), "");
  keepPicture(dialog, "install-5-choices");
  EXPECT_FALSE(dialog.isEnabled(IDC_CONTINUE));
  // Going to the second way and back must disable Continue again, so the button has to follow each
  // change and not just the first.
  dialog.click(IDC_SECOND_WAY).click(IDC_FIRST_WAY);
  EXPECT_FALSE(dialog.isEnabled(IDC_CONTINUE));
  dialog.click(IDC_SECOND_WAY).click(IDC_CONTINUE);
  EXPECT_EQ(result(), "0x10");

  // With these answers there is nothing to wait for: the second way is hidden, Continue works at
  // once, and the result is 0x20 instead of 0x10.
  dialog = open("5 1=0 11=1");
  EXPECT_FALSE(dialog.isVisible(IDC_SECOND_WAY));
  EXPECT_FALSE(dialog.isVisible(IDC_NOT_READY));
  dialog.click(IDC_CONTINUE);
  EXPECT_EQ(result(), "0x20");
}

// ---- help ---------------------------------------------------------------------------------------------------

TEST_F(PlayedInstaller, HasHelpBehindEachLink) {
  computer().deliver("programs/winhlp32.exe", "../winhlp32.exe");
  computer().deliver("files/vrkbtsa.hlp", "vrkbtsa.hlp");
  const std::string help = computer().read("C:\\WINDOWS\\system32\\vrkbtsa.hlp");
  std::string expected;
  // The expected text grows with each call and is compared as a whole, so a help call that is
  // missing, doubled or wrong keeps the wait from being met. The topic must also exist in the help
  // file itself, not just be asked for.
  auto expectHelp = [&](const std::string& topic, const std::string& folder) {
    EXPECT_THAT(help, testing::HasSubstr(" [" + topic + "]\r\n"));
    expected += "1 " + topic + " C:\\WINDOWS\\system32\\" + folder + "vrkbtsa.hlp\r\n";
    desk_.until([&] { return computer().read("C:\\help.txt") == expected; });
  };
  // The first link of each dialog has a second duty: its topic is also the one that F1 must open.
  const struct {
    const char* kind;
    std::vector<std::pair<int, std::string>> links;
  } kDialogs[] = {{"5", {{IDC_CONNECT_HELP, "82"}}},
                  {"6", {{IDC_PEER_HELP, "223"}, {IDC_NET_HELP, "999"}}},
                  {"7", {{IDC_COMPUTER_HELP, "223"}, {IDC_SHARE_HELP, "223"}}},
                  {"17",
                   {{IDC_CHECK_LINKS, "224"},
                    {IDC_CHECK_LINKS + 1, "225"},
                    {IDC_CHECK_LINKS + 2, "225"},
                    {IDC_CHECK_LINKS + 3, "225"}}}};
  for (const auto& [kind, links] : kDialogs) {
    DeskWindow dialog = open(kind);
    for (const auto& [link, topic] : links) {
      const platform::Area place = dialog.area(link);
      // The point lies two heights in from the left edge and halfway down: on a link 20 high, 40
      // to the right and 10 below its corner.
      dialog.clickAt(place.x + 2 * place.height, place.y + place.height / 2);  // on its text
      expectHelp(topic, "");
    }
    dialog.key("F1");
    expectHelp(links.front().second, "");
    dialog.key("Escape");
    result();
  }
  // From Windows 2000 on, the help file of this dialog is sought below the system folder, along a
  // path that the product names. Version 4.0 takes the other branch of OnHelp(), to the program's
  // own folder.
  open("16", "Name and PIN").click(IDC_PIN_HELP);
  expectHelp("1501", "spool\\drivers\\w32x86\\3\\");
  open("16", "Name and PIN", "version=4.0").key("Alt+H");
  expectHelp("1501", "");
}

// ---- polling ------------------------------------------------------------------------------------------------

TEST_F(PlayedInstaller, StandsAsideWhileItsCallerIsBusy) {
  // Question 2 asks whether to stop, question 8 whether the caller is busy. The run is 2 and 8
  // with 0, 2 with 0, 8 with 1, which brings up the wait window, 8 with 1 and then 0 from that
  // window, and 2 with 1, which brings up the message.
  DeskWindow dialog = open("6 2=0,0,1 8=0,1,1,0");
  program_->waitForOutput("question 8 = 0x1\n");
  // A stopped clock holds back the timer of the wait window, which would otherwise close it while
  // the test is still looking.
  computer().setClockSpeed(0);  // until the test has seen what goes after two seconds
  DeskWindow wait = desk_.window(PRODUCT_NAME);
  EXPECT_EQ(wait.flaws(), "");
  keepPicture(wait, "install-20");
  // Neither key may close the wait window. The list of questions below confirms it, since all four
  // answers to question 8 are used.
  wait.key("Escape").key("Enter");
  EXPECT_TRUE(dialog.isGone()) << "it is hidden";
  computer().setClockSpeed(1);
  expectMessage("Stop the Installation", "Do you want to stop the installation?", IDNO);
  EXPECT_THAT(questions(), ElementsAre("2", "8", "2", "8", "8", "8", "2"));
  dialog.click(IDC_CONTINUE);
  // After No the dialog is back in use, and Continue returns its preset choice.
  EXPECT_EQ(result(), "0x10006");

  open("7 2=1");
  expectMessage("Stop the Installation", "Do you want to stop the installation?", IDYES);
  EXPECT_EQ(result(), "0x100");
  // These two runs end by themselves, with no click or key from the test. The first gets 1 as the
  // answer about stopping and ends with the same 0x100 as the confirmed stop above.
  program_.emplace(computer().start("vr__inst.exe 5 2=1"));
  EXPECT_EQ(result(), "0x100") << "without a question";
  // The wait window alone: busy at the first tick, no longer at the second, so exactly two
  // questions are asked.
  program_.emplace(computer().start("vr__inst.exe 20 8=1,0"));
  EXPECT_EQ(result(), "0x0");
  EXPECT_THAT(questions(), ElementsAre("8", "8"));
}

// ---- programs -----------------------------------------------------------------------------------------------

TEST_F(PlayedInstaller, RemembersTheChosenPrograms) {
  auto stored = [] {
    return TestKey("Software\\VornInkJet\\CustomInstall\\vrkb").get("InstallSoftwareFlag");
  };
  DeskWindow dialog = open("14");
  EXPECT_FALSE(dialog.isEnabled(IDC_SOFTWARE));
  EXPECT_TRUE(dialog.isEnabled(IDC_SOFTWARE + 1));
  // Item n stands for bit n of the stored flag. All but item 1 are checked, which makes 0xFF
  // without 0x02, that is 0xFD.
  for (int item = 0; item < 8; ++item) EXPECT_EQ(dialog.isChecked(IDC_SOFTWARE + item), item != 1) << item;
  dialog.click(IDC_CONTINUE);
  EXPECT_EQ(result(), "0x10000");
  // The length is given because the zero bytes would end a plain string literal after its first
  // character.
  EXPECT_EQ(stored(), std::string("\xFD\0\0\0", 4));

  dialog = open("14 11=1");
  EXPECT_TRUE(dialog.isEnabled(IDC_SOFTWARE));
  EXPECT_FALSE(dialog.isChecked(IDC_SOFTWARE + 1));
  // Checking item 1 adds the bit that was missing: 0xFD becomes 0xFF.
  dialog.click(IDC_SOFTWARE + 1).click(IDC_CONTINUE);
  EXPECT_EQ(result(), "0x10010");
  EXPECT_EQ(stored(), std::string("\xFF\0\0\0", 4));

  dialog = open("14 11=1");
  // Item 1 depends on item 0: clearing item 0 also clears and disables item 1, so two bits go and
  // 0xFF becomes 0xFC.
  dialog.click(IDC_SOFTWARE);
  EXPECT_FALSE(dialog.isChecked(IDC_SOFTWARE + 1));
  EXPECT_FALSE(dialog.isEnabled(IDC_SOFTWARE + 1));
  dialog.click(IDC_CONTINUE);
  EXPECT_EQ(result(), "0x1");
  EXPECT_EQ(stored(), std::string("\xFC\0\0\0", 4));
}

/// The wizard that follows knows the programs by these numbers.
TEST_F(PlayedInstaller, CallsTheProgramsWhatTheyAre) {
  // The bits are those of items 2 to 5. The click goes by the visible name, so a text on the wrong
  // box would clear the wrong bit.
  for (const auto& [name, bit] : {std::pair("Text recognition", 0x04),
                                  {"Card maker", 0x08},
                                  {"Photo program", 0x10},
                                  {"User's guide", 0x20}}) {
    DeskWindow dialog = open("14");
    dialog.click(name).click(IDC_CONTINUE);
    result();
    TestKey key("Software\\VornInkJet\\CustomInstall\\vrkb");
    // The mask undoes the sign of char, which would turn 0xFD into -3. For the first program, 0xFD
    // without 0x04 leaves 0xF9.
    EXPECT_EQ(key.get("InstallSoftwareFlag")[0] & 0xFF, 0xFD & ~bit) << name;
    // The choice is remembered between runs; zeros take it away, so that in the next round only
    // that round's own bit is missing.
    key.set("InstallSoftwareFlag", std::string(4, '\0'), REG_BINARY);
  }
}

TEST_F(OfficeInstaller, OffersNoProgramThatItLacks) {
  DeskWindow dialog = open("14");
  // Items 2 to 7 are gone, while item 1 stays in view.
  for (int item = 2; item < 8; ++item) EXPECT_FALSE(dialog.isVisible(IDC_SOFTWARE + item)) << item;
  EXPECT_TRUE(dialog.isVisible(IDC_SOFTWARE + 1));
  dialog.click(IDC_BACK);
  EXPECT_EQ(result(), "0x80");
}

// ---- system check -------------------------------------------------------------------------------------------

TEST_F(PlayedInstaller, HasRoomForTheLongestNameOfWindows) {
  // A record is written as value, recommended, minimum, required and text. Here 0 is less than the
  // required 1, so Windows is unfit.
  DeskWindow dialog = open("17 \"14=0/3/2/1/Windows 98 Second Edition\"");
  EXPECT_EQ(dialog.text(IDC_CHECK_LINES), "Windows 98 Second Edition is not supported");
  EXPECT_EQ(dialog.flaws(), "");
  keepPicture(dialog, "install-17-unfit");
  dialog.key("Escape");
  result();
}

TEST_F(PlayedInstaller, ComparesTheComputerWithWhatIsNeeded) {
  const std::string kRest = " 14=3/3/2/1/XP 16=400/800/500/300 ";
  // Windows is fine with 3 of 3. Memory has 512 of the recommended 1024 but more than the minimum
  // of 256. The processor's 400 lies between the required 300 and the minimum of 500, and the disk
  // just meets the required 100. So the worst grade is below the minimum, which still lets the
  // user continue.
  DeskWindow dialog = open("17 15=512/1024/256/128 17=100/300/200/100" + kRest);
  keepPicture(dialog, "install-17-slow");
  // Both helpers refer to the variable, not to one window, so they go on working after dialog is
  // assigned anew.
  auto line = [&](int check) { return dialog.text(IDC_CHECK_LINES + check); };
  auto picture = [&](int check) { return edgeColour(dialog, IDC_CHECK_PICTURES + check); };
  EXPECT_THAT((std::vector{picture(0), picture(1), picture(2), picture(3)}),
              ElementsAre("339933", "CC9900", "CC6600", "CC6600"));
  EXPECT_EQ(line(0), "XP");
  EXPECT_EQ(line(1), "512 MB, 1024 MB");
  EXPECT_EQ(line(2), "400 MHz, 800 MHz");
  EXPECT_EQ(line(3), "100 MB, 300 MB");
  EXPECT_EQ(dialog.text(IDC_CHECK_SUMMARY), "The printer's programs will run, but slowly.");
  dialog.click(IDC_CONTINUE);
  EXPECT_EQ(result(), "0x1");

  // One megabyte less on the disk, 99 against a required 100, is enough to make the whole computer
  // unfit, although memory is now fine.
  dialog = open("17 15=2048/1024/256/128 17=99/300/200/100" + kRest);
  EXPECT_EQ(line(1), "2.0 GB");
  EXPECT_EQ(dialog.text(IDC_CHECK_SUMMARY), "The printer's programs cannot run on this computer.");
  EXPECT_EQ(picture(3), "CC3333");
  EXPECT_FALSE(dialog.isEnabled(IDC_CONTINUE));
  dialog.click(IDC_CANCEL);
  EXPECT_EQ(result(), "0x0");

  // 1023 is one short of a gigabyte and stays in megabytes. No record is given for Windows, so its
  // name is empty and shown as unknown.
  dialog = open("17 15=1023/1000/256/128");
  EXPECT_EQ(line(0), "Unknown");
  EXPECT_EQ(line(1), "1023 MB");
  dialog.key("Escape");
  result();
}

// ---- name and PIN -------------------------------------------------------------------------------------------

TEST_F(PlayedInstaller, TakesANameAndAPin) {
  constexpr char kCaption[] = "Name and PIN", kInvalidPin[] = "Type four digits as the PIN. 0000 is none.";
  // The answers to the three attempts that pass the dialog's own checks: 0 refuses the name,
  // 0x10001 says that it was not applied, and 1 accepts it.
  DeskWindow dialog = open("16 12=0,0x10001,1", kCaption);
  EXPECT_EQ(dialog.flaws(), "");
  EXPECT_FALSE(dialog.isEnabled(IDC_PIN_CONTINUE));
  EXPECT_FALSE(dialog.isEnabled(IDC_PIN));
  EXPECT_FALSE(dialog.isVisible(IDC_CONTINUE));
  dialog.type(IDC_NAME, "anna").click(IDC_USE_PIN);
  EXPECT_EQ(dialog.text(IDC_NAME), "ANNA");
  // One PIN is too short, one contains letters, and one is the value reserved for none.
  for (const char* pin : {"12", "1a2b", "0000"}) {
    dialog.type(IDC_PIN, pin).click(IDC_PIN_CONTINUE);
    expectMessage(kCaption, kInvalidPin);
    EXPECT_TRUE(dialog.hasFocus(IDC_PIN)) << pin;
  }
  // Question 13, which fetches the stored record, is still the only one: a PIN that is not valid
  // never gets as far as the caller.
  EXPECT_THAT(questions(), ElementsAre("13"));
  dialog.type("4711");
  keepPicture(dialog, "install-16");
  computer().setClockSpeed(0);  // so long the printers take
  dialog.clickNow(IDC_PIN_CONTINUE);
  // apply() takes the focus away before it starts its thread, so a focus in neither place shows
  // that the attempt is under way.
  desk_.until([&] { return !dialog.hasFocus(IDC_PIN_CONTINUE) && !dialog.hasFocus(IDC_PIN); });
  EXPECT_EQ(dialog.text(IDC_NAME), "ANNA") << "the window answers";
  // Escape during the attempt must be ignored; otherwise the message about the name would never
  // come.
  dialog.key("Escape");
  computer().setClockSpeed(1);
  expectMessage(kCaption,
                "This name cannot be used: it is empty, or another computer has it. Type another one.");
  EXPECT_TRUE(dialog.hasFocus(IDC_NAME));
  dialog.click(IDC_PIN_CONTINUE);
  expectMessage(kCaption,
                "The printer did not take the name. Check that it is on and connected, and try again.");
  dialog.click(IDC_PIN_CONTINUE);
  EXPECT_EQ(result(), "0x1");
  EXPECT_EQ(questions().back(), "12 ANNA, code page 1252");
  // The PIN must not appear in what the program writes out.
  EXPECT_EQ(program_->output().find("4711"), std::string::npos);
}

TEST_F(PlayedInstaller, TakesANumberWhereThePanelLacksTheLetters) {
  setLocale("00000411");
  DeskWindow dialog = open("16 12=1", "Name and PIN");
  EXPECT_EQ(dialog.flaws(), "");
  EXPECT_TRUE(dialog.isVisible(IDC_DIGITS_ALONE));
  keepPicture(dialog, "install-16-number");
  // The field drops the letters and keeps 1234, one digit short of the five that Continue needs;
  // the 5 typed next completes them.
  dialog.type(IDC_NAME, "a12b34");
  EXPECT_EQ(dialog.text(IDC_NAME), "1234");
  EXPECT_FALSE(dialog.isEnabled(IDC_PIN_CONTINUE));
  dialog.type("5");
  EXPECT_TRUE(dialog.isEnabled(IDC_PIN_CONTINUE));
  dialog.key("Escape");
  EXPECT_EQ(result(), "0x0");
  EXPECT_THAT(questions(), ElementsAre("13")) << "there was nothing to hand back";
}

TEST_F(PlayedInstaller, HandsBackWhatWasStored) {
  constexpr char kCaption[] = "Name and PIN";
  // A record is stored, but Continue was never pressed, so Escape has nothing to take back and
  // question 12 is not asked.
  open("16 13=1", kCaption).type(IDC_NAME, "BOB").key("Escape");
  EXPECT_EQ(result(), "0x0");
  EXPECT_THAT(questions(), ElementsAre("13")) << "nobody has heard of the new name";

  DeskWindow dialog = open("16 13=1 12=0x10001", kCaption);
  dialog.type(IDC_NAME, "BOB").click(IDC_PIN_CONTINUE);
  // The message has the same caption as the dialog, so its OK button is what tells that it has
  // come up.
  desk_.until([&] { return desk_.window(kCaption).has(IDOK); });
  desk_.window(kCaption).key("Enter");
  dialog.key("Escape");
  EXPECT_EQ(result(), "0x0");
  // The second question 12 carries the stored record, whose name is empty here, and comes when the
  // window is already hidden.
  EXPECT_THAT(questions(), ElementsAre("13", "12 BOB, code page 1252", "12 , code page 0, out of sight"));
}

// ---- smaller choices ----------------------------------------------------------------------------------------

TEST_F(PlayedInstaller, AnswersWithTheOtherChoice) {
  // The clicks leave the preset choice, so a dialog that ignored them would give another code. In
  // dialog 32 the click on the firewall box clears it, which makes 0x10007 the code for declining.
  const struct {
    const char *kind, *title;
    std::vector<int> clicks;
    const char* expected;
  } kCases[] = {
      {"4", kSetup, {IDC_PRINTER_ALONE, IDC_CONTINUE}, "0x6"},
      {"8", kSetup, {IDC_SECOND_CHOICE, IDC_CONTINUE}, "0x0"},
      {"9", kRemoval, {IDNO}, "0x0"},
      {"12", kRemoval, {IDC_SECOND_CHOICE, IDOK}, "0x0"},
      {"13", kSetup, {IDC_OTHER_OPTION, IDC_CONTINUE}, "0x8000"},
      {"31", kSetup, {IDC_SHARE_YES, IDC_CONTINUE}, "0x10004"},
      {"32", kSetup, {IDC_OPEN_FIREWALL, IDC_CONTINUE}, "0x10007"},
      {"32", kSetup, {IDC_BACK}, "0x80"},
  };
  for (const auto& [kind, title, clicks, expected] : kCases) {
    DeskWindow dialog = open(kind, title);
    for (int control : clicks) dialog.click(control);
    EXPECT_EQ(result(), expected) << kind;
  }
}

}  // namespace kiv
