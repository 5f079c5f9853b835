// Two computers share one printer: it is plugged into the office, and the annex is set up to print on it.

#include "framework/base/Exception.h"
#include "platform/computer/TestProgram.h"
#include "tools/VR__ihlp/HelperStory.h"

namespace kiv {
namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

/// This process is in the office, which shares a printer of the product's model as "Ink".
class PeerStory : public HelperStory {
protected:
  // The order counts. The device is plugged in before a printer is added on its port, the link
  // under hosts leads the annex from the name OFFICE to this computer, and the annex has the
  // product before VR__duze.exe starts there. The annex's spooler has been running since the
  // members were built, so here its "ready" only has to be awaited.
  PeerStory() {
    device_.waitForOutput("plugged into port");
    run("spool printer add Office --port USB001 --monitor \"Vorn X100 Series Port\" --share Ink");
    create_directory_symlink(computer().root(), annex_.root() / "hosts/OFFICE");
    annex_.set("name", "ANNEX");
    installProduct({"system"}, annex_);
    annex_.install("filed_dialogs.dll", "vr__ins.dll");
    inAnnex("VR__duze.exe -resume");
    annexSpooler_.waitForOutput("ready");
  }

  /// What the program says; it has to end well.
  std::string inAnnex(const std::string& commandLine) {
    // The output is read after wait(), when the program can add nothing more. A bad exit code
    // fails the test but still hands the output back, so the caller's own comparison is reported
    // as well.
    platform::Program program = annex_.start(commandLine);
    EXPECT_EQ(program.wait(), 0u) << commandLine;
    return program.output();
  }
  /// The answer that the dialog gets.
  std::string choose(const std::string& name, const std::string& switches = "/n C:\\HAND.INI",
                     const std::string& settings = "") {
    // Choice 8 on screen 6 leads to screen 7, where 1 enters the name. What follows "question 10 =
    // " is cut at the first space, which leaves a code such as 0x1. Asked twice or not at all, the
    // text returned equals no code, so the caller's comparison fails.
    Lines answers =
        runHelper("/install " + switches, {"6 8", "7 1 " + name}, "question 10 = ", annex_, settings);
    return answers.size() == 1 ? answers[0].substr(0, answers[0].find(' ')) : "not asked once";
  }
  std::string installersFile() {
    // Binary mode keeps the \r\n that the tests compare, and "(none)" tells a missing file from an
    // empty one.
    std::ifstream file(annex_.file("C:\\hand.ini"), std::ios::binary);
    return file ? std::string(std::istreambuf_iterator<char>(file), {}) : "(none)";
  }

  // Under the printer's own model, not the one of the tools' stories.
  platform::Program spooler_ = (registerProduct(), startPrinting());
  platform::Program device_ = computer().start("allinone --pid 3456 --bytes no");
  platform::Computer annex_;
  // Members are built in the order of their declaration, so annex_ has to stand above the spooler
  // that starts on it.
  platform::Program annexSpooler_ = annex_.start("spoolsv");
};

/// This process is in the annex instead, where a person sits. The office shares "Ink", and "Other" of another model.
class AnnexStory : public HelperStory {
protected:
  // The office is complete before anything asks it: the product is installed there first, then the
  // program that shares the printers is started and its "shared" awaited. This computer's own
  // spooler was started with the members.
  AnnexStory() {
    registerProduct();
    installProduct({"system"}, office_);
    create_directory_symlink(office_.root(), computer().root() / "hosts/OFFICE");
    office_.start("sharesTwoPrinters").waitForOutput("shared");
    spooler_.waitForOutput("ready");
    showWindows();
  }

  platform::Computer office_;
  platform::Program spooler_ = computer().start("spoolsv");
};

}  // namespace

// Runs as a process on the office computer. Both devices have to be plugged in before printers are
// added on USB001 and USB002, and "shared" is printed when both printers exist.
TEST_PROGRAM(sharesTwoPrinters) {
  const platform::Program spooler = startPrinting();
  platform::Program ink = platform::Computer::own().start("allinone --pid 3456 --bytes no"),
                    other = platform::Computer::own().start("allinone --port 2 --serial CD34 --pid 0042");
  ink.waitForOutput("plugged into port");
  other.waitForOutput("plugged into port");
  run("spool printer add Office --port USB001 --monitor \"" PRODUCT_PORT_MONITOR "\" --share Ink");
  run("spool printer add Other --port USB002 --share Other");
  puts("shared");
  // The spooler and the two devices belong to locals of this function, so it must not return while
  // the story needs them.
  Sleep(INFINITE);
  return 0;
}

// Prints the port that the installation has recorded, without a line break, so that the output can
// be compared and reused as it is. When the key or value is missing, guard() takes the error and
// "(none)" remains; the exit code is 0 either way, as inAnnex() demands.
TEST_PROGRAM(installToPort) {
  std::string port = "(none)";
  guard([&] { RegistryKey("Software\\VornInkJet\\CustomInstall\\vr__").getValue("InstallToPort", port); });
  fputs(port.c_str(), stdout);
  return 0;
}

TEST_F(PeerStory, TheAnnexPrintsOnThePrinterOfTheOffice) {
  runHelper("/sharing", {"31 0x10004", "32 0x10006"});
  ASSERT_EQ(choose("\\\\Office\\Ink"), "0x1");
  const std::string port = inAnnex("installToPort");
  EXPECT_EQ(port, "\\\\Office\\Ink");
  EXPECT_EQ(installersFile(), "[PORTS]\r\n1=\\\\Office\\Ink\r\n");
  // A second AddPort may fail, but addLocalPort() merely notes that, and the answer remains 0x1.
  EXPECT_EQ(choose("\\\\Office\\Ink"), "0x1") << "the port is there already";

  inAnnex("spool printer add Far --port " + port + " --monitor \"Vorn X100 Series Port\"");
  std::string document(3'000'000, '\0');
  // The letters vary along the document, so that moved bytes show and not just a wrong length. For
  // i = 10 it is 100 / 7 = 14, the letter 'o'.
  for (size_t i = 0; i < document.size(); ++i) document[i] = static_cast<char>('a' + i * i / 7 % 26);
  const std::string path = annex_.root() / "photo.prn";
  // The stream is a temporary: it is flushed and closed at the end of this statement, before the
  // spooler opens the file.
  std::ofstream(path, std::ios::binary) << document;
  EXPECT_THAT(inAnnex("spool print Far " + path + " --wait"), EndsWith("printed\n"));
  // A plain comparison, because EXPECT_EQ would print three million bytes when it fails. The list
  // of jobs is shown instead.
  EXPECT_TRUE(getDocuments() == Lines{document}) << spool("jobs");
}

TEST_F(AnnexStory, ThePrinterIsChosenInTheWindows) {
  platform::Desk desk;
  platform::Program helper = computer().start("VR__ihlp.exe /install");
  // The choice that is preselected on the network screen leads to the one for shared printers.
  // Both have the same title, so the second window is looked up after the click.
  desk.window(kSetup).click(IDC_CONTINUE);
  platform::DeskWindow dialog = desk.window(kSetup);
  auto choose = [&](const char* office, const char* share) {
    dialog.type(IDC_COMPUTER, office).type(IDC_SHARE, share).click(IDC_CONTINUE);
  };
  const std::string kNoComputer = "The other computer cannot be reached. Check its name, and try again.",
                    kNoPrinter = "There is no shared printer of this name. Check the name, and try again.",
                    kOtherModel = "The shared printer is another model. Choose a " PRODUCT_NAME ".";
  const struct {
    const char *office, *share;
    std::string message;
  } kMistakes[] = {{"", "Ink", kNoComputer},
                   {"OFFICE", "", kNoPrinter},
                   {"NOWHERE", "Ink", kNoComputer},
                   {"OFFICE", "None", kNoPrinter},
                   {"OFFICE", "Other", kOtherModel}};
  // A mistake leaves the dialog open, so the same one takes all five. The message box bears its
  // title too, and is closed before the next names are typed.
  for (const auto& [office, share, message] : kMistakes) {
    choose(office, share);
    platform::DeskWindow box = desk.window(kSetup);
    EXPECT_EQ(box.message(), message);
    box.click(IDOK);
  }
  // A computer typed with its leading backslashes gives the same form of port as one typed without
  // them.
  choose("\\\\OFFICE", "Ink");
  EXPECT_EQ(helper.wait(), 0u);
  const std::string port = getText(kCustomInstall, "InstallToPort");
  EXPECT_EQ(port, "\\\\OFFICE\\Ink");
  // Six entries were made, five mistakes and the right one. Two had an empty field and were
  // refused before asking, which leaves 6 - 2 = 4.
  EXPECT_EQ(countLines("KivEnumSpecificPrinter() portName="), 4) << "an empty name is no question";

  run("spool printer add Far --port " + port + " --monitor \"" PRODUCT_PORT_MONITOR "\"");
  const std::string document(300'000, 'a');
  std::ofstream(computer().root() / "photo.prn", std::ios::binary) << document;
  EXPECT_THAT(spool("print Far " + (computer().root() / "photo.prn").string() + " --wait"),
              EndsWith("printed\n"));
  EXPECT_TRUE(office_.read("C:\\allinone\\AB12\\document-1.prn") == document);
}

TEST_F(PeerStory, WhatIsNotThePrinterIsRefusedAndLeavesNoTrace) {
  platform::Program other = computer().start("allinone --port 2 --serial CD34 --pid 0042");
  other.waitForOutput("plugged into port");
  run("spool printer add Other --port USB002 --share \"Other Model\"");
  // Nor is one of the annex's own, whose port could be added as a file.
  platform::Program own = annex_.start("allinone --pid 3456");
  own.waitForOutput("plugged into port");
  inAnnex("spool printer add Own --port USB001 --share Ink");
  // Taken after the annex has its own "Ink" on USB001 and before the first refusal, to be compared
  // at the end.
  const std::string ports = inAnnex("spool ports");

  // getComputerOf() finds no computer in four of these: USB001 lacks the leading backslashes,
  // "\\\Ink" has nothing between them and the next one, "\\Office" has no third, and the last name
  // holds a control character. Had they been put to the annex itself, its own "Ink" might have
  // matched.
  const struct {
    const char *name, *settings, *answer;
  } kCases[] = {{"\\\\Nowhere\\Ink", "", "0x400"},
                {"\\\\Office\\Nothing", "", "0x800"},
                {"\\\\Office\\Ink", "network=none", "0x1000"},
                {"\\\\Office\\Other Model", "", "0x2000"},
                {"USB001", "", "0x400"},
                {"\\\\\\Ink", "", "0x400"},
                {"\\\\Office", "", "0x400"},
                {"\\\\..\\Ink", "", "0x400"},
                {"\\\\Office\\Ink\x1A", "", "0x400"}};
  for (const auto& [name, settings, answer] : kCases)
    EXPECT_EQ(choose(name, "/n C:\\HAND.INI", settings), answer) << name;
  // chooseSharedPrinter() records the port, writes the file and adds the local port after the
  // model has matched, so a refusal must leave all three as they were.
  EXPECT_EQ(inAnnex("installToPort"), "(none)");
  EXPECT_EQ(installersFile(), "(none)");
  EXPECT_EQ(inAnnex("spool ports"), ports);
}

TEST_F(PeerStory, AnOfficeThatDoesNotAnswerHasNotSaidThatThereIsNoPrinter) {
  killHost();
  // Without its file the killed program cannot be started again. The answer has to be 0x400, as
  // 0x800 is kept for a computer that has itself said that it knows no such port.
  std::filesystem::remove(computer().file("C:\\WINDOWS\\system32\\VR__duze.exe"));
  EXPECT_EQ(choose("\\\\Office\\Ink"), "0x400");
}

TEST_F(PeerStory, ThePrinterIsChosenAlsoWhereNoPortIsAdded) {
  // Version 4 is outside the range from 5 to 7 in which a local port is added, and /n without a
  // name leaves no installer's file to write.
  EXPECT_EQ(choose("\\\\Office\\Ink", "/n", "version=4.0"), "0x1");
  EXPECT_THAT(inAnnex("spool ports"), Not(HasSubstr("Ink"))) << "older systems have no such ports";
  // Without a spooler the annex cannot add the port either, and the choice must still be accepted
  // and recorded in the spelling that was typed.
  annexSpooler_.kill();
  EXPECT_EQ(choose("\\\\OFFICE\\INK", ""), "0x1");
  EXPECT_EQ(inAnnex("installToPort"), "\\\\OFFICE\\INK");
  EXPECT_EQ(installersFile(), "(none)");
}

}  // namespace kiv
