// The name and the PIN by which the panels of network printers know this computer.

#include "outside/script/TextFile.h"
#include "tools/VR__ihlp/HelperStory.h"

namespace kiv {
namespace {

using testing::Contains;
using testing::ContainsRegex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Matches;

// The whole text as the registry holds it, in this order of fields. The log of the panels shows
// the same text at each opening, so one function serves for both comparisons.
std::string hostInfo(const std::string& name, const std::string& pin, const std::string& codePage = "1252") {
  return "<CodePage>" + codePage + "</CodePage><PcName>" + name + "</PcName><PinNumber>" + pin +
         "</PinNumber>";
}

/// One network printer with a panel is installed.
class PinStory : public HelperStory {
protected:
  // The name has 15 characters, and the dialog is expected to offer the first 13, WORKSTATION01.
  // Everything is logged, so that the search for the PIN in the log means something.
  PinStory() {
    computer().set("name", "WORKSTATION0123");
    log("All", 0xFFFFFFFF);
    addPanel(18433, "Demo_100_1A2B3C_P1");
  }

  // Describes a panel to the simulated network and lets it be discovered. Without a printer it is
  // not among the installed ones that collectHids() enumerates, and can be reached just by naming
  // its port.
  void addPanel(DWORD handle, const std::string& port, bool hasPrinter = true) {
    addLine("C:\\vud3.txt", "<Device>CpdHid</Device><Handle>" + std::to_string(handle) +
                                "</Handle><Pid>13398</Pid><Portname>" + port +
                                "</Portname><Transport>VUD3</Transport><Vid>4779</Vid>");
    if (hasPrinter) run("spool printer add " + port + " --port " + port);
    discover();
  }

  struct Outcome {
    std::string answer;
    Lines openings;
  };
  /// The panels answer their openings with these codes, and then with 0. The system looks for one that does not answer,
  /// and opens it a second time.
  static Outcome apply(const std::string& entry, const std::string& codes = "",
                       const std::string& switches = "/name") {
    // Log and codes are made anew for each call, so that neither openings nor unused codes of an
    // earlier one count. The stream with the codes is closed before the helper starts.
    std::filesystem::remove(computer().file("C:\\vud3.log"));
    std::ofstream(computer().file("C:\\vud3.rc")) << codes;
    Lines answers = runHelper(switches, {"16 1 " + entry}, "question 12 = ");
    Outcome outcome{answers.size() == 1 ? answers[0].substr(0, answers[0].find(' ')) : "not asked once", {}};
    // The first word of a line is dropped; the rest is the name, PIN and code page that the panel
    // was told.
    for (const std::string& line : readLines("C:\\vud3.log"))
      outcome.openings.push_back(line.substr(line.find(' ') + 1));
    return outcome;
  }
  static std::string stored() { return getText(kShared + "Settings", "HostInfo"); }

  /// The answer to the first question and the record behind it: the texts have zeros up to the next field.
  static std::string filled(const std::string& name, const std::string& pin) {
    // The name fills 260 bytes, a PIN of four digits and its zeros 8, and the code page 4. 1252 is
    // 0x04E4, lowest byte first: E4 04 00 00.
    std::string record = name + std::string(260 - name.size(), '\0') + pin + std::string(4, '\0') +
                         std::string("\xE4\x04\0\0", 4);
    return "question 13 = 0x1 " + showBytes(record.data(), record.size());
  }
};

}  // namespace

TEST_F(PinStory, NameAndPinReachThePrinter) {
  const std::string kAnna = hostInfo("ANNA", "0471");
  Outcome first = apply("ANNA 0471 1252");
  EXPECT_THAT(readLines("C:\\ins.log"), Contains(filled("WORKSTATION01", "0000")));
  EXPECT_EQ(first.answer, "0x1");
  // validatePcName() stores and tries the name while the old PIN still stands, hence ANNA with
  // 0000. After the PIN is stored the panel is opened again and learns both.
  EXPECT_THAT(first.openings, ElementsAre(hostInfo("ANNA", "0000"), kAnna));
  EXPECT_EQ(stored(), kAnna);

  // Each case starts from ANNA and has to leave her stored. BOB with code 52 is tried, taken back,
  // and the panel told ANNA again. With 1460 twice no panel is reached, so the name is taken back
  // without a further opening. "A<B" cannot be stored, an empty name counts as a cancel, and eight
  // digits are refused before anything is written. "1<34" fails after the name has passed, hence
  // one opening.
  const struct {
    const char *entry, *codes, *answer;
    Lines openings;
  } kRefused[] = {
      {"BOB 0471 1252", "52", "0x0", {hostInfo("BOB", "0471"), kAnna}},
      {"A<B 0471 1252", "", "0x10001", {}},
      {"- - 1252", "", "0x0", {}},
      {"BOB 1234 1252", "1460 1460", "0x10001", Lines(2, hostInfo("BOB", "0471"))},
      {"BOB 12345678 1252", "", "0x10001", {}},
      {"ANNA 1<34 1252", "", "0x10001", {kAnna}},
  };
  for (const auto& [entry, codes, answer, openings] : kRefused) {
    Outcome outcome = apply(entry, codes);
    EXPECT_EQ(outcome.answer, answer) << entry;
    EXPECT_EQ(outcome.openings, openings) << entry;
    EXPECT_EQ(stored(), kAnna) << entry;
  }

  // In no form, and although the host and the client library tell all they do. No number of a process begins with 0.
  EXPECT_FALSE(Matches(ContainsRegex("\\b0471\\b|30343731|30 34 37 31"))(readFile("C:\\vr__.log")));
  // Shows that the log did cover the access to the PIN, without which the missing digits would
  // prove nothing.
  EXPECT_THAT(readLog(), Contains(HasSubstr("PinNumber")));
  EXPECT_THAT(readLog(), Contains("-validatePcName() name=BOB rc=52"));
  EXPECT_THAT(readLog(), Contains("InstallGui::pinNumberScreen() INS_PIN_ENTRY result=0x1"));
}

TEST_F(PinStory, TheWindowTakesThemToo) {
  constexpr char kTitle[] = "Name and PIN";
  showWindows();
  // One code for one opening: the first name is refused, the second accepted.
  addLine("C:\\vud3.rc", "52");
  platform::Desk desk;
  platform::Program helper = computer().start("VR__ihlp.exe /name");
  platform::DeskWindow dialog = desk.window(kTitle);
  EXPECT_EQ(dialog.text(IDC_NAME), "WORKSTATION01");
  EXPECT_FALSE(dialog.isChecked(IDC_USE_PIN));
  EXPECT_FALSE(dialog.isEnabled(IDC_PIN));
  EXPECT_TRUE(dialog.isEnabled(IDC_PIN_CONTINUE));
  dialog.type(IDC_NAME, "bob").click(IDC_USE_PIN).type(IDC_PIN, "0471").click(IDC_PIN_CONTINUE);
  // The message box has the dialog's title, so the wait is for a window with an OK button.
  desk.until([&] { return desk.window(kTitle).has(IDOK); });
  desk.window(kTitle).click(IDOK);  // a panel knows another computer by that name
  // The dialog is still open and has kept the PIN; a new name is enough.
  dialog.type(IDC_NAME, "anna").click(IDC_PIN_CONTINUE);
  EXPECT_EQ(helper.wait(), 0u);
  EXPECT_EQ(stored(), hostInfo("ANNA", "0471"));

  platform::Program second = computer().start("VR__ihlp.exe /name");
  desk.window(kTitle).key("Alt+P").type("0815").key("Alt+N").type("eve").key("Alt+C");
  EXPECT_EQ(second.wait(), 0u);
  EXPECT_EQ(stored(), hostInfo("EVE", "0815")) << "by the keyboard alone";

  setLocale("00000411");
  platform::Program third = computer().start("VR__ihlp.exe /name");
  dialog = desk.window(kTitle);
  EXPECT_EQ(dialog.text(IDC_NAME), "") << "the panels lack its letters";
  dialog.key("Escape");
  EXPECT_EQ(third.wait(), 0u);
  EXPECT_EQ(stored(), hostInfo("EVE", "0815")) << "who only looks changes nothing";
  // The word boundaries keep the same digits inside a longer number from counting as the PIN.
  EXPECT_FALSE(Matches(ContainsRegex("\\b(0471|0815)\\b"))(readFile("C:\\vr__.log")));
}

TEST_F(PinStory, OnePanelThatKnowsTheNameTakesItFromAll) {
  addPanel(18434, "Other_P1");
  addPanel(18435, "Third_P1");
  // The first panel uses up two codes, the second answers 0, the third uses up two more. One
  // success decides, since a panel that is merely silent does not change the verdict.
  EXPECT_EQ(apply("ANNA 0000 1252", "1460 1460 0 1460 1460").answer, "0x1")
      << "one that can be reached is enough";
  Outcome outcome = apply("BOB 0000 1252", "0 52");
  EXPECT_EQ(outcome.answer, "0x0");
  const std::string kBob = hostInfo("BOB", "0000"), kAnna = hostInfo("ANNA", "0000");
  // The first panel takes BOB and the second refuses him, so the third is not asked. Then the old
  // name is stored and told to all three, as the first had already learned the new one.
  EXPECT_THAT(outcome.openings, ElementsAre(kBob, kBob, kAnna, kAnna, kAnna));
}

// Four letters are compared, in any case. "Demolished_P1" begins like "Demo_100" and replaces it:
// one panel. "Demi_P1" differs in the fourth letter and is added: two. "Demo_unknown" also drops
// the installed one but has no panel itself: none. Each panel is opened twice, for the name and
// for the PIN.
TEST_F(PinStory, ThePortBeingInstalledStandsForAllThatBeginLikeIt) {
  addPanel(18434, "DEMOLISHED_P1", false);
  addPanel(18435, "Demi_P1", false);
  for (auto [switches, panels] : {std::pair{"/name", 1u},
                                  {"/name /port", 1u},
                                  {"/install /name /port Demi_P1", 2u},
                                  {"/name /port Demolished_P1", 1u},
                                  {"/name /port Demo_unknown", 0u}})
    EXPECT_EQ(apply("ANNA 0000 1252", "", switches).openings.size(), 2 * panels) << switches;
}

TEST_F(PinStory, WhatDoesNotFitIsCutAndWhatCannotBeReadIsNotShown) {
  // As long as the name's field, which leaves no room for a closing zero. All 260 letters are
  // stored, while 65001 is cut to its first four digits.
  const std::string kLongest(260, 'N');
  EXPECT_EQ(apply(kLongest + " 0815 65001").answer, "0x1");
  EXPECT_EQ(stored(), hostInfo(kLongest, "0815", "6500"));
  // Restores the code page that filled() expects. On the way back into the record one letter gives
  // way to the closing zero, so 259 are shown.
  RegistryKey(kShared + "Settings").setValue("HostInfo", hostInfo(kLongest, "0815"));
  apply("- - 0");
  EXPECT_THAT(readLines("C:\\ins.log"), Contains(filled(kLongest.substr(1), "0815")));

  // Five digits exceed the four that are read, which gives error 122. fillPinRecord() fills the
  // record after all three values have been read, so neither name nor PIN may appear in it.
  RegistryKey(kShared + "Settings").setValue("HostInfo", hostInfo("ANNA", "0815", "65001"));
  EXPECT_THAT(runHelper("/name", {"16 0 - - 0"}, "question 13 = "),
              ElementsAre(testing::StartsWith("0x0 00 00 ")));
  EXPECT_THAT(readLog(), Contains("CBpin() KivGetHostInfo(codePage) error=122"));
}

}  // namespace kiv
