// The spooler as people and programs meet it, with a monitor that makes all the trouble that printers make.

#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <unistd.h>
#include <windows.h>
#include <winspool.h>

#include <algorithm>
#include <atomic>
#include <csignal>
#include <fstream>
#include <map>
#include <optional>
#include <thread>

#include "platform/computer/Crowd.h"
#include "platform/computer/FailingDisk.h"
#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/devices/usb/UsbDevice.h"
#include "platform/programs/spool/ToySpooler.h"
#include "platform/spooler/Spooler.h"

using namespace std::chrono_literals;
using platform::Computer;
using platform::contentOf;
using platform::pages;
using platform::Program;
using platform::ToySpooler;

namespace {

class Spooler : public testing::Test, protected ToySpooler {};

HANDLE openPrinter(std::string name, DWORD access = 0) {
  PRINTER_DEFAULTSA defaults{nullptr, nullptr, access};
  HANDLE printer = nullptr;
  OpenPrinterA(name.data(), &printer, access ? &defaults : nullptr);
  return printer;
}

/// Somebody presses Ctrl+C.
void interrupt(const Program& command) {
  ::kill(static_cast<pid_t>(command.id()), SIGINT);
}

/// The disk does not come to an end with the next document's record, as long as this lives.
class StuckDisk {
public:
  StuckDisk(const Computer& computer, int job)
      : record_(computer.root() / ("spool/000000000" + std::to_string(job) + ".job")) {
    mkfifo(record_.c_str(), 0600);
  }
  ~StuckDisk() { unlink(record_.c_str()); }

  /// Until the spooler is there, with its list of documents locked.
  void waitForSpooler() {
    while (!(spooler_ = platform::Descriptor(open(record_.c_str(), O_WRONLY | O_NONBLOCK | O_CLOEXEC))))
      Sleep(1);
  }

private:
  const std::string record_;
  platform::Descriptor spooler_;
};

/// "spool", with an output whose reader has gone: Ctrl+C ends both.
TEST_PROGRAM(unheard) {
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0 || dup2(ends[1], STDOUT_FILENO) < 0) return 1;
  std::vector<char*> all;
  for (const std::string& word : words) all.push_back(const_cast<char*>(word.c_str()));
  all.push_back(nullptr);
  execv(Computer::built("programs/spool.exe").c_str(), all.data());
  return 1;
}

TEST_PROGRAM(statusOf) {
  BYTE buffer[1024];
  DWORD needed;
  return GetJobA(openPrinter(words[1]), std::stoul(words[2]), 2, buffer, sizeof buffer, &needed)
             ? reinterpret_cast<JOB_INFO_2A*>(buffer)->Status
             : 0;
}

}  // namespace

TEST_F(Spooler, PrintsOnAllPortsWhileTheMonitorAsksBack) {
  const std::string long_ = pages(300'000);
  std::string expected[5];
  for (int round = 0; round < 3; ++round)
    for (int printer = 1; printer <= 4; ++printer) {
      std::string job = std::to_string(round * 4 + printer), name = "P" + std::to_string(printer);
      EXPECT_EQ(print(name, job + long_), "job " + job + "\n");
      expected[printer] += "[" + job + " letter.prn|" + job + long_ + "]";
    }
  EXPECT_EQ(print("p4", "", " --wait").find("job 13\n"), 0u) << "an empty document is one too";
  for (int printer = 1; printer <= 4; ++printer) {
    print("P" + std::to_string(printer), "x", " --wait");
    EXPECT_EQ(port("TOY" + std::to_string(printer)).find(expected[printer]), 0u) << printer;
  }
  EXPECT_EQ(spool("print Q " + file("a", "")), "exit 1");
}

TEST_F(Spooler, PrintsWholeWhatWasInterruptedAndNothingTwice) {
  EXPECT_EQ(print("P1", "done", " --wait").find("job 1\n"), 0u);
  trouble("Write TOY1", ERROR_NOT_READY);
  const std::string document = pages(200'000);
  EXPECT_EQ(print("P1", document), "job 2\n");
  EXPECT_EQ(print("P1", "next"), "job 3\n");
  EXPECT_EQ(spool("hold 3"), "");
  waitFor("jobs", "printing: The device is not ready");
  kill();
  EXPECT_EQ(spool("jobs"), "exit 1");
  trouble("Write TOY1", 0);
  start();
  waitFor("jobs", "200000 of 200000         printed");
  std::string all = port("TOY1");
  EXPECT_EQ(all.find("[1 letter.prn|done][2 letter.prn|"), 0u);
  EXPECT_TRUE(all.ends_with("[2 letter.prn|" + document + "]"))
      << "the held one waits, and the first one is done";
  EXPECT_EQ(spool("release 3"), "");
  waitFor("jobs", "4 of 4                   printed");
}

TEST_F(Spooler, CancelsADocumentWhenWhoWaitsForItWantsNoMore) {
  trouble("Start TOY1", ERROR_NOT_READY);
  Program command = computer_.start("spool print P1 " + file("letter.prn", "unwanted") + " --wait");
  command.waitForOutput("The device is not ready");
  interrupt(command);
  command.waitForOutput("the document is cancelled\n");
  trouble("Start TOY1", 0);
  print("P1", "next", " --wait");
  EXPECT_EQ(port("TOY1"), "[2 letter.prn|next]");
}

TEST_F(Spooler, SaysThatAPartOfACancelledDocumentMayComeOut) {
  for (auto [what, code, reason] : {std::tuple{"Write TOY1", ERROR_NOT_READY, "5 of 10 bytes"},
                                    std::tuple{"Pace TOY1", 600'000u, "Waiting for the printer"}}) {
    trouble(what, code);
    Program command = computer_.start("spool print P1 " + file("letter.prn", "0123456789") + " --wait");
    waitFor("jobs", "printing: ");
    command.waitForOutput(reason);
    interrupt(command);
    command.waitForOutput("is cancelled; what the printer has of it may still come out");
    trouble(what, 0);
  }
}

// The spooler has it, and may print it, before the command has said its number.
TEST_F(Spooler, CancelsADocumentAlsoInTheInstantInWhichItIsQueued) {
  trouble("Start TOY1", ERROR_NOT_READY);
  for (const auto& [job, program, last] :
       {std::tuple{1, "spool", "the document is cancelled\n"}, {2, "unheard", ""}}) {
    std::optional<StuckDisk> disk(std::in_place, computer_, job);
    Program command = computer_.start(program + (" print P1 " + file("letter.prn", "unwanted")) + " --wait");
    disk->waitForSpooler();
    interrupt(command);
    disk.reset();
    EXPECT_EQ(command.wait(), 128u + SIGINT) << "or a shell would go on with its script";
    EXPECT_THAT(command.output(), testing::EndsWith(last));
    EXPECT_THAT(spool("jobs"), testing::EndsWith("cancelled\n")) << program;
  }
}

// Either the printer or the person was quicker, and the list says the same.
TEST_F(Spooler, SaysOneThingOfADocumentThatEndsWhileItIsCancelled) {
  for (DWORD pause = 0; pause < 20; pause += 2) {
    Program command = computer_.start("spool print P1 " + file("letter.prn", "x") + " --wait");
    command.waitForOutput("job ");
    Sleep(pause);
    interrupt(command);
    command.wait();
    const bool isPrinted = command.output().ends_with("printed\n");
    EXPECT_NE(isPrinted, command.output().find("the document is cancelled") != std::string::npos)
        << command.output();
    EXPECT_EQ(isPrinted, spool("jobs").ends_with("printed\n")) << command.output();
  }
}

TEST_F(Spooler, LetsWhoWaitsForADocumentGoAlsoWhenItStandsStill) {
  trouble("Start TOY1", ERROR_NOT_READY);
  Program command = computer_.start("spool print P1 " + file("letter.prn", "unwanted") + " --wait");
  command.waitForOutput("The device is not ready");
  spoolsv_->halt();
  interrupt(command);
  EXPECT_THROW(command.wait(200ms), std::runtime_error) << "it would cancel the document";
  interrupt(command);
  EXPECT_EQ(command.wait(), 128u + SIGINT);
  spoolsv_->goOn();
  waitFor("jobs", "cancelled");
}

TEST_F(Spooler, PrintsWhatAnInterruptedScriptHasLeftInTheBackground) {
  trouble("Start TOY1", ERROR_NOT_READY);
  signal(SIGINT, SIG_IGN);  // as shells do
  Program command = computer_.start("spool print P1 " + file("letter.prn", "wanted") + " --wait");
  signal(SIGINT, SIG_DFL);
  command.waitForOutput("The device is not ready");
  interrupt(command);
  trouble("Start TOY1", 0);
  waitFor("jobs", "printed");
  EXPECT_EQ(command.wait(), 0u) << command.output();
}

// What a power cut leaves of a document that the disk did not have yet is not printed as if it were all.
TEST_F(Spooler, ForgetsADocumentThatIsNotWhole) {
  trouble("Start TOY1", ERROR_NOT_READY);
  print("P1", "whole");
  print("P1", "cut short");
  kill();
  std::filesystem::resize_file(computer_.root() / "spool/0000000002.data", 3);
  trouble("Start TOY1", 0);
  start();
  print("P1", "next", " --wait");
  EXPECT_EQ(port("TOY1"), "[1 letter.prn|whole][3 letter.prn|next]");
}

TEST_F(Spooler, LeavesItToAPersonWhenTheDiskGivesOnlyAPart) {
  trouble("Start TOY1", ERROR_NOT_READY);
  print("P1", "cut short");
  std::filesystem::resize_file(computer_.root() / "spool/0000000001.data", 3);
  trouble("Start TOY1", 0);
  waitFor("jobs", "error: it cannot be made ready for the printer (The device could not be read from)");
  print("P1", "next", " --wait");
  EXPECT_EQ(port("TOY1"), "[1 letter.prn|cut][2 letter.prn|next]");
}

TEST_F(Spooler, KeepsWhatWaitsWhenThePowerFails) {
  kill();
  platform::FailingDisk disk(computer_.root() / "spool");
  if (!disk) GTEST_SKIP() << "no disk can be mounted here";
  start();
  trouble("Start TOY1", ERROR_NOT_READY);
  print("P1", "waiting");
  print("P1", "held");
  waitFor("jobs", "The device is not ready");
  for (const char* change : {"hold 1", "release 1", "hold 2"}) EXPECT_EQ(spool(change), "");
  kill();
  disk.cutPower();
  trouble("Start TOY1", 0);
  start();
  waitFor("jobs", "7 of 7                   printed");
  EXPECT_THAT(spool("jobs"), testing::EndsWith("0 of 4                   queued, held\n"));
  EXPECT_EQ(port("TOY1"), "[1 letter.prn|waiting]");
  kill();
}

// For a minute nobody can reach the printer; meanwhile everything else goes on, and nobody has to do anything.
TEST_F(Spooler, WaitsForPrintersWithoutKeepingAnybodyElseWaiting) {
  trouble("Start TOY1", ERROR_NOT_READY);
  EXPECT_EQ(print("P1", "patient"), "job 1\n");
  waitFor("jobs", "The device is not ready");
  for (const char* question : {"ports", "jobs", "monitors"}) EXPECT_NE(spool(question), "");
  EXPECT_EQ(print("P2", "quick", " --wait").find("job 2\n"), 0u);
  EXPECT_EQ(port("TOY2"), "[2 letter.prn|quick]");
  computer_.jumpClock(60s);
  waitFor("jobs", "The device is not ready");
  trouble("Start TOY1", 0);
  waitFor("jobs", "7 of 7                   printed");
  EXPECT_EQ(port("TOY1"), "[1 letter.prn|patient]");
}

// It takes large steps, since its buffers are large.
TEST_F(Spooler, DoesNotTakeASlowPrinterForOneWithoutPaper) {
  trouble("Pace TOY1", 6000);
  computer_.setClockSpeed(5);
  print("P1", pages(5 * 65536));
  while (spool("jobs").find(" 65536 of") == std::string::npos) Sleep(1);
  for (std::string jobs; !jobs.ends_with("printed\n"); jobs = spool("jobs"))
    ASSERT_EQ(jobs.find("out of paper"), std::string::npos) << jobs;
}

TEST_F(Spooler, GoesOnBehindWhatThePrinterHasTaken) {
  trouble("Write TOY1", ERROR_NOT_READY);
  const std::string document = pages(1000);
  print("P1", document);
  waitFor("jobs", "500 of 1000");
  trouble("Write TOY1", 0);
  waitFor("jobs", "1000 of 1000             printed");
  EXPECT_EQ(port("TOY1"), "[1 letter.prn|" + document + "]");
}

TEST_F(Spooler, BeginsAgainWhenTheHostBehindTheMonitorHasGone) {
  trouble("Write TOY1", RPC_S_CALL_FAILED);
  print("P1", "0123456789");
  waitFor("jobs", "The call to the server broke off");
  EXPECT_EQ(spool("hold 1"), "") << "it rests before that";
  trouble("Write TOY1", 0);
  waitFor("jobs", "queued, held");
  EXPECT_EQ(spool("release 1"), "");
  waitFor("jobs", "10 of 10                 printed");
  EXPECT_EQ(port("TOY1"), "[1 letter.prn|01234][1 letter.prn|0123456789]");
}

TEST_F(Spooler, CancelsInTheMiddleAndPrintsTheNextWhole) {
  trouble("Write TOY1", ERROR_NOT_READY);
  print("P1", "0123456789");
  print("P1", "next");
  waitFor("jobs", "5 of 10");
  trouble("Write TOY1", 0);
  for (const char* change : {"hold 1", "cancel 1"}) EXPECT_EQ(spool(change), "");
  waitFor("jobs", "4 of 4                   printed");
  EXPECT_NE(spool("jobs").find("5 of 10                  cancelled\n"), std::string::npos);
  EXPECT_EQ(port("TOY1"), "[1 letter.prn|01234][2 letter.prn|next]");
  EXPECT_EQ(spool("cancel 1"), "exit 1");
  EXPECT_EQ(spool("cancel 77"), "exit 1");
}

// It may be private, and large; and the printer may have no paper for days.
TEST_F(Spooler, KeepsNothingOfACancelledDocument) {
  const std::string document = computer_.root() / "spool/0000000001.data";
  trouble("Pace TOY1", 600'000);
  print("P1", "private");
  waitFor("jobs", "printing");
  EXPECT_EQ(spool("cancel 1"), "");
  EXPECT_FALSE(std::filesystem::exists(document));
  kill();
  std::ofstream(document) << "private";  // as the spooler leaves it that is killed just before
  start();
  EXPECT_FALSE(std::filesystem::exists(document));
}

TEST_F(Spooler, SaysThatAPausedDocumentKeepsThePort) {
  EXPECT_EQ(spool("printer add Same --port TOY1"), "");
  trouble("Write TOY1", ERROR_NOT_READY);
  print("P1", "0123456789");
  waitFor("jobs", "5 of 10");
  EXPECT_EQ(spool("hold 1"), "");
  print("Same", "next");
  print("P2", "elsewhere", " --wait");
  EXPECT_THAT(spool("jobs"),
              testing::HasSubstr("0 of 4                   queued: Waits behind a paused document\n"));
  EXPECT_EQ(computer_.start("statusOf Same 2").wait(), 0u) << "that is no error";
  trouble("Write TOY1", 0);
  EXPECT_EQ(spool("release 1"), "");
  waitFor("jobs", "4 of 4                   printed");
}

TEST_F(Spooler, DoesNothingWhenItIsNotWhatWasAsked) {
  const std::string letter = file("letter.prn", "x");
  for (const std::string& words : {"print P1 " + letter + " --wiat", "print P1 " + letter + " --type",
                                   "print P1 " + letter + " " + letter, std::string("cancel abc"),
                                   std::string("cancel 1x"), std::string("printer add P1 --prot TOY2")})
    EXPECT_EQ(spool(words), "exit 1") << words;
  EXPECT_EQ(spool("jobs"), "");
  EXPECT_THAT(spool("print P1 " + letter + " --wait --type RAW"), testing::EndsWith("printed\n"));
}

TEST_F(Spooler, KeepsTheNamesOfDocumentsFromTheTerminal) {
  trouble("Start TOY1", ERROR_NOT_READY);
  spool("print P1 " + file("\x1B[2J\x7F\xC2\x9D\xC3\xA4.prn", "x"));
  EXPECT_THAT(spool("jobs"), testing::HasSubstr(" .[2J..\xC3\xA4.prn "));
}

TEST_F(Spooler, NeverCallsPrintedWhatTheMonitorHasNotMarked) {
  trouble("Marks TOY1", 0);
  EXPECT_NE(print("P1", "doubtful", " --wait").find("exit 1"), std::string::npos);
  EXPECT_NE(spool("jobs").find("error: not marked as printed"), std::string::npos);
  trouble("Marks TOY1", 1);
  EXPECT_EQ(spool("restart 1"), "");
  waitFor("jobs", "printed");
  EXPECT_EQ(port("TOY1"), "[1 letter.prn|doubtful][1 letter.prn|doubtful]");
  EXPECT_EQ(spool("restart 1"), "exit 1") << "a printed document is not kept";
}

// Whoever waits for "printed" would wait for ever.
TEST_F(Spooler, SaysWhatItWillNeverHear) {
  constexpr char kSaid[] = "sent: the printer has it all, but its end was not heard\n";
  trouble("Marks TOY1", JOB_CONTROL_SENT_TO_PRINTER);
  Program waits = computer_.start("spool print P1 " + file("letter.prn", "sent") + " --wait");
  waits.waitForOutput("4 of 4 bytes, sent\n");
  kill();
  EXPECT_EQ(waits.wait(), 0u);
  EXPECT_THAT(waits.output(), testing::EndsWith(kSaid));
  start();
  EXPECT_THAT(spool("jobs"), testing::EndsWith(kSaid));
  EXPECT_EQ(computer_.start("statusOf P1 1").wait(), JOB_STATUS_COMPLETE | JOB_STATUS_DELETED);
  EXPECT_EQ(port("TOY1"), "[1 letter.prn|sent]");
}

// The one that is printing is not to blame; the others wait for somebody.
TEST_F(Spooler, FinishesTheDocumentOfADeletedPrinter) {
  trouble("Write TOY1", ERROR_NOT_READY);
  print("P1", "0123456789");
  print("P1", "next");
  waitFor("jobs", "5 of 10");
  EXPECT_EQ(spool("printer delete P1"), "");
  trouble("Write TOY1", 0);
  waitFor("jobs", "10 of 10                 printed");
  EXPECT_THAT(spool("jobs"),
              testing::EndsWith("queued: Its printer was deleted: add it again, or cancel the document\n"));
  EXPECT_EQ(spool("printer add P1 --port TOY2"), "");
  waitFor("jobs", "4 of 4                   printed");
  EXPECT_EQ(port("TOY1") + port("TOY2"), "[1 letter.prn|0123456789][2 letter.prn|next]");
}

TEST_PROGRAM(crowd) {
  becomeOrdinaryUser();
  const platform::Message document(static_cast<uint32_t>(platform::SpoolerRequest::kPrint),
                                   std::string_view("P1"), std::string_view("x"), std::string_view("RAW"));
  platform::crowdAround(platform::kSpooler, document.bytes());
}

/// Prints as one of them.
TEST_PROGRAM(latecomer) {
  becomeOrdinaryUser();
  platform::SpoolerCall call(platform::SpoolerRequest::kPrint, std::string_view("P1"),
                             std::string_view("late"), std::string_view("RAW"));
  call.send("late");
  return call.say(platform::Message());
}

TEST_F(Spooler, HasRoomForEverybodyBesideACrowd) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can become another user";
  platform::allowFewFiles(spoolsv_->id());
  std::vector<Program> crowd;
  for (int i = 0; i < 3; ++i) crowd.push_back(computer_.start("crowd"));
  for (Program& part : crowd) part.waitForOutput("there");
  Program late = computer_.start("latecomer");
  EXPECT_THAT(print("P2", "x", " --wait"), testing::EndsWith("printed\n"));
  EXPECT_TRUE(late.isRunning()) << "it waits for its turn";
  crowd.clear();
  EXPECT_EQ(late.wait(), 0u);
  waitFor("jobs", "4 of 4                   printed");
}

/// Says more at once than anybody has to: as its first word, or after that. Ends with 0 when nobody listens to the end.
TEST_PROGRAM(talker) {
  becomeOrdinaryUser();
  auto spooler = platform::Conversation::with(platform::kSpooler);
  if (words[1] == "document") {
    spooler.send(platform::Message(static_cast<uint32_t>(platform::SpoolerRequest::kPrint),
                                   std::string_view("P1"), std::string_view("x"), std::string_view("RAW"))
                     .bytes());
    if (!spooler.receive()) return 1;
  }
  return spooler.send(std::string(15 << 20, 'x')) ? 2 : 0;
}

/// Never comes to the end of its first word.
TEST_PROGRAM(stammerer) {
  becomeOrdinaryUser();
  auto spooler = platform::Conversation::with(platform::kSpooler);
  const uint32_t begin[] = {60'000, 1};
  if (write(spooler.file(), begin, sizeof begin) < 0) return 1;
  puts("stops");
  return spooler.receive() ? 2 : 0;
}

TEST_F(Spooler, ListensToNobodyForLong) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can become another user";
  EXPECT_EQ(computer_.start("talker request").wait(), 0u);
  EXPECT_EQ(computer_.start("talker document").wait(), 0u);
  Program stammerer = computer_.start("stammerer");
  stammerer.waitForOutput("stops");
  for (int i = 0; i < 100 && stammerer.isRunning(); ++i, Sleep(20)) computer_.jumpClock(1s);
  EXPECT_EQ(stammerer.wait(1s), 0u);
}

// A faulty printer would eat paper all night.
TEST_F(Spooler, LetsADocumentBeginAgainThreeTimes) {
  const std::string begun = "[1 letter.prn|x]";
  trouble("Marks TOY1", JOB_CONTROL_RESTART);
  print("P1", "x");
  waitFor("jobs", "error: not marked as printed");
  EXPECT_EQ(port("TOY1"), begun + begun + begun + begun);
  EXPECT_EQ(spool("restart 1"), "");
  waitFor("jobs", "error: not marked as printed");
  EXPECT_EQ(port("TOY1").size(), 8 * begun.size()) << "who has it begin again counts anew";
  trouble("Marks TOY1", JOB_CONTROL_CANCEL);
  EXPECT_EQ(spool("restart 1"), "");
  waitFor("jobs", "cancelled");
}

// Between two attempts it rests, but not for somebody who wants it now.
TEST_F(Spooler, DoesNotRestWhenAPersonRestarts) {
  trouble("Marks TOY1", JOB_CONTROL_RESTART);
  print("P1", "x");
  computer_.setClockSpeed(0);
  while (port("TOY1") != "[1 letter.prn|x]") Sleep(1);
  trouble("Marks TOY1", 1);
  EXPECT_EQ(spool("restart 1"), "");
  while (port("TOY1") != "[1 letter.prn|x][1 letter.prn|x]") Sleep(1);
  computer_.setClockSpeed(1);
  waitFor("jobs", "printed");
}

TEST_F(Spooler, PrintsToFilesAndThroughLanguageMonitors) {
  std::string out = computer_.root() / "out.prn";
  EXPECT_EQ(spool("port add \"Local Port\" " + out), "");
  EXPECT_EQ(spool("port add \"Local Port\" " + out), "exit 1");
  EXPECT_NE(spool("ports").find(out), std::string::npos);
  EXPECT_EQ(spool("printer add File --port " + out + " --monitor Toy"), "");
  for (const char* text : {"first", "second"}) {
    print("File", text, " --wait");
    EXPECT_EQ(contentOf(out), text);
  }
  EXPECT_EQ(spool("printer add File --port " + out), "");
  print("File", "without", " --wait");
  EXPECT_EQ(contentOf(out), "without");
  std::string remove = "xcv \"XcvMonitor Local Port\" DeletePort " + out;
  EXPECT_EQ(spool(remove), "exit 1") << "a printer is on it";
  EXPECT_EQ(spool("printer add File --port TOY3"), "");
  EXPECT_EQ(spool(remove), "");
  EXPECT_EQ(spool("ports").find(out), std::string::npos);
}

// Whatever moment it is: every document comes out whole, and none that was through comes again.
TEST_F(Spooler, OpensTheDialogsThatAMonitorHas) {
  for (const char* command : {"new Toy", "configure TOY1", "delete TOY1"})
    EXPECT_EQ(spool("port " + std::string(command)), "") << command;
  EXPECT_EQ(spool("port delete TOY4"), "exit 1");
  EXPECT_EQ(port("dialogs"), "new Toy\nconfigure TOY1\ndelete TOY1\ndelete TOY4\n");
  EXPECT_EQ(spool("port configure TOY9"), "exit 1") << "there is no such port";
  EXPECT_EQ(spool("port new \"Local Port\""), "exit 1") << "it has none";
}

TEST_F(Spooler, MayBeKilledAtAnyMoment) {
  const int kills = getenv("TEST_LONG") ? 60 : 10;
  const std::string content = pages(300'000);
  auto output = [&] { return port("TOY1") + port("TOY2") + port("TOY3") + port("TOY4"); };
  auto timesBegun = [&] {
    std::map<int, int> times;  // by job
    std::string all = output();
    for (size_t at = 0; (at = all.find('[', at)) != all.npos;) ++times[std::stoi(all.substr(++at, 5))];
    return times;
  };
  for (int job = 1; job <= kills; ++job) {
    print("P" + std::to_string(job % 4 + 1), content);
    Sleep(static_cast<DWORD>(job * 7 % 30));
    std::istringstream jobs(spool("jobs"));
    kill();
    auto before = timesBegun();
    start();
    auto after = timesBegun();
    for (std::string line; std::getline(jobs, line);) {
      int number = std::stoi(line);
      if (line.find(" sent") != line.npos || line.ends_with("printed")) {
        EXPECT_EQ(after[number], before[number]) << "document " << number << " comes again";
      }
    }
  }
  for (int job = 1; job <= kills; ++job)
    for (auto end = std::chrono::steady_clock::now() + 60s;
         output().find("[" + std::to_string(job) + " letter.prn|" + content + "]") == std::string::npos;)
      ASSERT_LT(std::chrono::steady_clock::now(), end) << "document " << job << " is not whole";
}

// Each would print what waits, and remove what another one just receives.
TEST_F(Spooler, IsTheOnlyOneHoweverManyStartInTheSameInstant) {
  kill();
  std::vector<Program> started;
  for (int i = 0; i < 8; ++i) started.push_back(computer_.start("spoolsv"));
  waitFor("monitors", "toymon.dll       works");
  auto countRunning = [&] { return std::ranges::count_if(started, &Program::isRunning); };
  for (auto end = std::chrono::steady_clock::now() + 10s; countRunning() > 1; Sleep(1))
    ASSERT_LT(std::chrono::steady_clock::now(), end) << countRunning() << " are at work";
}

// It has something to write down then, but the computer is being switched off.
TEST_F(Spooler, EndsWhenItIsToldAlsoWhileTheDiskIsStuck) {
  StuckDisk disk(computer_, 1);
  Program command = computer_.start("spool print P1 " + file("letter.prn", "x"));
  disk.waitForSpooler();
  const auto begin = std::chrono::steady_clock::now();
  spoolsv_->end();
  EXPECT_LT(std::chrono::steady_clock::now() - begin, 10s);
}

TEST_F(Spooler, EndsAtOnceWhenItIsToldTwice) {
  StuckDisk disk(computer_, 1);
  Program command = computer_.start("spool print P1 " + file("letter.prn", "x"));
  disk.waitForSpooler();
  for (; spoolsv_->isRunning(); Sleep(20)) ::kill(static_cast<pid_t>(spoolsv_->id()), SIGTERM);
  EXPECT_EQ(spoolsv_->wait(), 128u + SIGTERM) << "and not because it took too long";
}

TEST_F(Spooler, KeepsItsMemoryFlat) {
#ifdef HOUSE_SANITIZED
  GTEST_SKIP() << "the sanitizer keeps what the spooler gives back";
#endif
  size_t megabytes = getenv("TEST_LONG") ? 1024 : 64;
  std::string path = file("big", ""), block = pages(1 << 20);
  std::ofstream big(path, std::ios::binary);
  for (size_t i = 0; i < megabytes; ++i) big << block;
  big.close();
  EXPECT_EQ(spool("port add \"Local Port\" /dev/null"), "");
  EXPECT_EQ(spool("printer add Null --port /dev/null"), "");
  print("Null", "small", " --wait");
  auto memory = [&] {
    std::ifstream status("/proc/" + std::to_string(spoolsv_->id()) + "/status");
    for (std::string line; std::getline(status, line);)
      if (line.starts_with("VmHWM:")) return std::stol(line.substr(6));
    return 0l;
  };
  long before = memory();
  EXPECT_NE(spool("print Null " + path + " --wait").find("printed"), std::string::npos);
  EXPECT_LT(memory() - before, 16 * 1024);
}

TEST_PROGRAM(printsMany) {
  constexpr int kAtOnce = 20;
  std::atomic<int> rest = std::stoi(words[1]), failures = 0;
  const std::string page = pages(1'000'000);
  std::vector<std::thread> threads(kAtOnce);
  for (auto& thread : threads)
    thread = std::thread([&] {
      while (rest-- > 0) {
        platform::SpoolerCall call(platform::SpoolerRequest::kPrint, std::string_view("Null"),
                                   std::string_view("page"), std::string_view("RAW"));
        call.send(page);
        failures += call.say(platform::Message()) != 0;
      }
    });
  for (auto& thread : threads) thread.join();
  return static_cast<uint32_t>(failures);
}

// What is printed on many days leaves nothing behind in a program that never ends.
TEST_F(Spooler, NeedsNoMemoryForManyPages) {
#ifdef HOUSE_SANITIZED
  GTEST_SKIP() << "the sanitizer keeps what the spooler gives back";
#endif
  EXPECT_EQ(spool("port add \"Local Port\" /dev/null"), "");
  EXPECT_EQ(spool("printer add Null --port /dev/null"), "");
  print("Null", "first", " --wait");
  auto memory = [&] {
    std::ifstream sizes("/proc/" + std::to_string(spoolsv_->id()) + "/statm");
    long all = 0, present = 0, shared = 0;  // those of its program's file are no growth
    sizes >> all >> present >> shared;
    return (present - shared) * 4;
  };
  long before = memory();
  EXPECT_EQ(computer_.start("printsMany 100").wait(), 0u);
  EXPECT_THAT(print("Null", "last", " --wait"), testing::EndsWith("printed\n"));
  EXPECT_LT(memory() - before, 4096);
}

// ---- the functions, on the test's own computer ----

namespace {

Program startSpooler() {
  Program spoolsv = Computer::own().start("spoolsv");
  spoolsv.waitForOutput("ready");
  return spoolsv;
}

DWORD addMonitor(const std::string& name, const std::string& library) {
  MONITOR_INFO_2A record = {const_cast<LPSTR>(name.c_str()), nullptr, const_cast<LPSTR>(library.c_str())};
  return AddMonitorA(nullptr, 2, reinterpret_cast<LPBYTE>(&record)) ? 0 : GetLastError();
}

std::string outOf(const char* port) {
  return contentOf(Computer::own().file("C:\\" + std::string(port) + ".out"));
}

}  // namespace

TEST(Winspool, MonitorsComeAndGoWhileTheSpoolerRuns) {
  DWORD needed, count;
  EXPECT_FALSE(EnumPortsA(nullptr, 1, nullptr, 0, &needed, &count));
  EXPECT_EQ(GetLastError(), RPC_S_SERVER_UNAVAILABLE);
  EXPECT_EQ(Computer::own().start("spool printer add Away --port USB009").wait(), 0u);
  EXPECT_FALSE(openPrinter("Away,Job 1"));
  EXPECT_EQ(GetLastError(), RPC_S_SERVER_UNAVAILABLE);
  Program spoolsv = startSpooler();
  Computer::own().install("toymonitor.dll", "toymon.dll");
  EXPECT_EQ(addMonitor("Toy", "missing.dll"), ERROR_MOD_NOT_FOUND);
  EXPECT_EQ(addMonitor("Toy", "toymon.dll"), 0u);
  EXPECT_EQ(addMonitor("toy", "toymon.dll"), ERROR_PRINT_MONITOR_ALREADY_INSTALLED);

  EXPECT_FALSE(EnumPortsA(nullptr, 2, nullptr, 0, &needed, &count));
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
  std::vector<BYTE> buffer(needed);
  ASSERT_TRUE(EnumPortsA(nullptr, 2, buffer.data(), needed, &needed, &count));
  ASSERT_EQ(count, 4u);
  EXPECT_STREQ(reinterpret_cast<PORT_INFO_2A*>(buffer.data())[3].pPortName, "TOY4");
  EXPECT_STREQ(reinterpret_cast<PORT_INFO_2A*>(buffer.data())[3].pMonitorName, "Toy");

  char name[] = "Toy";
  EXPECT_FALSE(AddPortA(nullptr, nullptr, name)) << "the new table has commands in its place";
  EXPECT_TRUE(DeleteMonitorA(nullptr, nullptr, name));
  EXPECT_EQ(outOf("shutdown"), "x");
  EXPECT_FALSE(DeleteMonitorA(nullptr, nullptr, name));
  EXPECT_EQ(GetLastError(), ERROR_UNKNOWN_PRINT_MONITOR);
  EXPECT_TRUE(EnumPortsA(nullptr, 2, buffer.data(), needed, &needed, &count));
  EXPECT_EQ(count, 0u);
}

TEST(WinspoolOnNt4, MonitorsHaveTheOldTable) {
  Program spoolsv = startSpooler();
  Computer::own().install("toymonitor_old.dll", "toyold.dll");
  ASSERT_EQ(addMonitor("Old", "toyold.dll"), 0u);
  char name[] = "Old";
  EXPECT_TRUE(AddPortA(nullptr, nullptr, name));
  EXPECT_EQ(outOf("added"), "Old");
  EXPECT_EQ(Computer::own().start("spool printer add P --port TOY2").wait(), 0u);
  EXPECT_EQ(Computer::own().start("spool print P /proc/self/comm --wait").wait(), 0u);
  EXPECT_EQ(outOf("TOY2"), "[1 comm|spool.exe\n]");
}

TEST(Winspool, CommandsReachTheMonitorAsTheyAre) {
  Program spoolsv = startSpooler();
  Computer::own().install("toymonitor.dll", "toymon.dll");
  ASSERT_EQ(addMonitor("Toy", "toymon.dll"), 0u);
  EXPECT_FALSE(openPrinter(",XcvMonitor Nobody"));
  EXPECT_EQ(GetLastError(), ERROR_UNKNOWN_PRINT_MONITOR);
  EXPECT_FALSE(openPrinter(",XcvPort TOY9"));
  EXPECT_FALSE(openPrinter("\\\\elsewhere\\,XcvMonitor Toy"));
  for (const char* object : {",XcvMonitor Toy", ",XcvPort TOY1"}) {
    HANDLE handle = openPrinter(object, SERVER_ACCESS_ADMINISTER);
    ASSERT_TRUE(handle) << object;
    BYTE input[] = "ab", output[4] = "";
    DWORD needed = 0, status = 77;
    EXPECT_TRUE(XcvDataW(handle, u"Echo", input, 2, output, 2, &needed, &status));
    EXPECT_EQ(status, ERROR_INSUFFICIENT_BUFFER);
    EXPECT_EQ(needed, 3u);
    EXPECT_TRUE(XcvDataW(handle, u"Echo", input, 2, output, 3, &needed, &status));
    EXPECT_EQ(status, ERROR_SUCCESS);
    EXPECT_STREQ(reinterpret_cast<char*>(output), "1ab");
    EXPECT_TRUE(XcvDataW(handle, u"echo", input, 2, output, 3, &needed, &status));
    EXPECT_EQ(status, ERROR_INVALID_PARAMETER);
    EXPECT_TRUE(ClosePrinter(handle));
  }
  while (outOf("closed") != "xx") Sleep(1);
}

TEST(Winspool, JobsAreReadAndMarkedThroughTheirPrinter) {
  Program spoolsv = startSpooler();
  EXPECT_EQ(Computer::own().start("spool printer add Away --port USB009").wait(), 0u);
  EXPECT_EQ(Computer::own().start("spool printer add Other --port USB008").wait(), 0u);
  EXPECT_EQ(Computer::own().start("spool print Away /proc/self/comm").wait(), 0u);
  EXPECT_FALSE(openPrinter("Nobody"));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_PRINTER_NAME);
  HANDLE printer = openPrinter("away"), other = openPrinter("Other", PRINTER_ACCESS_USE);
  BYTE buffer[1024];
  DWORD needed;
  ASSERT_TRUE(GetJobA(printer, 1, 2, buffer, sizeof buffer, &needed)) << GetLastError();
  auto* job = reinterpret_cast<JOB_INFO_2A*>(buffer);
  EXPECT_STREQ(job->pPrinterName, "Away");
  EXPECT_STREQ(job->pDocument, "comm");
  EXPECT_EQ(std::string(job->pMachineName).find("\\\\"), 0u);
  EXPECT_EQ(job->Size, 10u);
  EXPECT_FALSE(GetJobA(printer, 1, 2, buffer, 100, &needed));
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
  EXPECT_FALSE(GetJobA(other, 1, 2, buffer, sizeof buffer, &needed));
  EXPECT_FALSE(SetJobA(other, 1, 0, nullptr, JOB_CONTROL_CANCEL));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER);
  EXPECT_TRUE(SetJobA(printer, 1, 0, nullptr, JOB_CONTROL_CANCEL));
  ClosePrinter(printer);
  EXPECT_FALSE(GetJobA(printer, 1, 2, buffer, sizeof buffer, &needed));
  ClosePrinter(other);
}

TEST_PROGRAM(stranger) {
  becomeOrdinaryUser();
  HANDLE printer = openPrinter("Away");
  EXPECT_FALSE(SetJobA(printer, 1, 0, nullptr, JOB_CONTROL_CANCEL));
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
  EXPECT_FALSE(SetJobA(printer, 1, 0, nullptr, JOB_CONTROL_SENT_TO_PRINTER));
  EXPECT_FALSE(openPrinter(",XcvMonitor Local Port", SERVER_ACCESS_ADMINISTER));
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
  return testing::Test::HasFailure();
}

TEST(Winspool, OnlyOwnersAndAdministratorsDecideAboutADocument) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can become another user";
  Program spoolsv = startSpooler();
  EXPECT_EQ(Computer::own().start("spool printer add Away --port USB009").wait(), 0u);
  EXPECT_EQ(Computer::own().start("spool print Away /proc/self/comm").wait(), 0u);
  EXPECT_EQ(Computer::own().start("stranger").wait(), 0u);
}

TEST(LocalPort, PrintsRawOnUsbAndAgainWhenTheCableWasPulled) {
  const platform::UsbDescription printer{
      .vendor = 1,
      .product = 2,
      .serialNumber = "",
      .port = 3,
      .interfaces = {{.kind = platform::UsbClass::kPrinter, .path = "\\\\?\\prn3", .text = "MFG:Vorn;"}}};
  platform::UsbDevice device;
  Program spoolsv = startSpooler();
  EXPECT_EQ(Computer::own().start("spool printer add Usb --port USB003").wait(), 0u);
  Program print = Computer::own().start("spool print Usb /proc/self/comm --wait");
  print.waitForOutput("The device is not ready");
  // Time flies: between its tries the spooler rests for seconds.
  auto next = [&](size_t most) {
    std::optional<platform::UsbData> data;
    while (!(data = device.take({0, 0}, 100ms, most))) Computer::own().jumpClock(1s);
    return data->bytes;
  };
  device.plug(printer);
  EXPECT_EQ(next(5), "spool");
  device.unplug();
  print.waitForOutput("The call to the server broke off");
  device.plug(printer);
  EXPECT_EQ(next(100), "spool.exe\n");
  EXPECT_EQ(print.wait(), 0u);
}
