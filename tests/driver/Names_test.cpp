// All names that stand below run/ while people print, draw and look after the printer: a stranger may have had each of
// them before.

#include <winspool.h>

#include <iostream>

#include "platform/computer/ForAll.h"
#include "platform/computer/Squatter.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "tests/driver/DriverStory.h"
#include "ui/status/resources/pages.h"

namespace kiv {
namespace {

using Clock = std::chrono::steady_clock;

bool printLetter() {
  char name[] = "Office", title[] = "letter", type[] = "RAW";
  std::string letter = "Hello\f" + std::string("\x1B*\x82\0\0\0\0\xAC", 8);
  DOC_INFO_1A document{title, nullptr, type};
  HANDLE printer = nullptr;
  DWORD written;
  return OpenPrinterA(name, &printer, nullptr) &&
         StartDocPrinterA(printer, 1, reinterpret_cast<LPBYTE>(&document)) &&
         WritePrinter(printer, letter.data(), static_cast<DWORD>(letter.size()), &written) &&
         EndDocPrinter(printer) && ClosePrinter(printer);
}

/// Prints a letter and two drawn pages, and sees how the printer is.
TEST_PROGRAM(resident) {
  if (const uid_t user = std::stoul(words[1])) becomeOrdinaryUser(user);
  if (!printLetter()) return GetLastError();
  if (uint32_t code = platform::TestProgram::find("drawsTwoPages")({})) return code;
  platform::Desk desk;
  platform::Program status = platform::Computer::own().start(
      "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\vr__rlqx.exe /F=Office");
  platform::DeskWindow window = desk.window("Vorn Printer Status - Office");
  desk.until([&] { return window.text(IDC_STATUS) == "Ready"; });
  puts("all is well");
  std::cin.get();
  window.close();
  return status.wait();
}

/// Lays something under each name of the list.
TEST_PROGRAM(squatter) {
  becomeOrdinaryUser();
  std::vector<std::string> names;
  std::ifstream list(platform::Computer::own().root() / "names");
  for (std::string name; std::getline(list, name);) names.push_back(name);
  platform::squat(words[1], names);
}

class Names : public DriverStory {
protected:
  Names() { installProduct({"windows", "office"}); }

  /// What he starts himself finds its libraries; the spooler has to find its own.
  static platform::Program startResident(uid_t user) {
    const platform::LibrariesForAll libraries;
    return computer().start("resident " + std::to_string(user));
  }

  /// A day at the computer: the administrator's, and another ordinary user's.
  Clock::duration live() {
    const auto start = Clock::now();
    plugIn();
    for (uid_t user : {uid_t{0}, kAnotherUser}) {
      platform::Program resident = startResident(user);
      resident.waitForOutput("all is well", std::chrono::minutes(2));
      for (int document = 0; document < 2; ++document)
        EXPECT_EQ(waitForEnd(++jobs_), "printed") << spool("jobs");
      noteNames();
      resident.tell("");
      EXPECT_EQ(resident.wait(), 0u) << user;
    }
    return Clock::now() - start;
  }

  /// Only tests have a clock there.
  void noteNames() {
    std::error_code error;
    for (auto& entry : std::filesystem::recursive_directory_iterator(run_, error))
      if (!entry.is_directory() && entry.path() != run_ / "clock")
        names_.insert(entry.path().lexically_relative(run_));
  }

  /// All programs end, and somebody comes before they start again.
  platform::Program squat(const std::string& obstacle) {
    for (auto& [process, program] : computer().getProcesses()) computer().kill(process);
    noteNames();
    std::ofstream list(computer().root() / "names");
    for (const std::string& name : names_) {
      std::filesystem::remove_all(run_ / name);
      list << name << '\n';
    }
    list.close();
    platform::Program squatter = computer().start("squatter " + obstacle);
    squatter.waitForOutput("there");
    return squatter;
  }

  const std::filesystem::path run_ = computer().root() / "run";
  std::set<std::string> names_;
};

TEST_F(Names, OfEverythingAreTakenInVain) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  const auto before = live();
  for (const char* obstacle : platform::kObstacles) {
    SCOPED_TRACE(obstacle);
    platform::Program squatter = squat(obstacle);
    spooler_.emplace(startSpooler());
    EXPECT_LT(live(), 2 * before + std::chrono::seconds(10));
    if (HasFailure()) return;
  }
}

}  // namespace
}  // namespace kiv
