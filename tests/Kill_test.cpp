// Programs and hosts are killed at any moment, and the printer stays everybody's.

#include <array>
#include <random>

#include "platform/computer/TestProgram.h"
#include "tests/kit/ClientStory.h"

namespace kiv {
namespace {

/// What a killed host leaves its clients with; the first when it was still starting.
bool isExpected(LONG code) {
  return code == CO_E_SERVER_EXEC_FAILURE || (code & 0xFFFF) == RPC_S_SERVER_UNAVAILABLE ||
         (code & 0xFFFF) == RPC_S_CALL_FAILED;
}

/// Longer than what the client library gathers, so that a kill also hits half a document.
const std::string& getReport() {
  static const std::string report = [] {
    std::string text;
    for (int line = 0; text.size() < 200'000; ++line) text += "line " + std::to_string(line) + "\n";
    return text + std::string("\x1B*\x82\0\0\0\0\xAC", 8);
  }();
  return report;
}

/// Prints for ever, and watches the printer; ends only when something is wrong.
TEST_PROGRAM(busy) {
  const Caller call;
  LONG id = 0, code = call.start(id);
  while (code == 0 || isExpected(code)) {
    if (code) code = call(api::KivGetClientId(), &id, nullptr);
    if (code == 0) code = call(api::KivOpenPrinter(), id, 8193);
    if (code == 0)
      code = call(
          api::KivRegisterForNotificationsPrinter(), id, 8193, 1,
          +[](DWORD, DWORD, DWORD, const BYTE*, DWORD, LONG) { return 0; });
    for (DWORD job = 1; code == 0; ++job) {
      code = call.print(id, job, getReport());
      if (code == 0) puts("printed");
      if (code == ERROR_ACCESS_DENIED) code = 0;  // the printer is another's
    }
  }
  printf("ends with %x\n", static_cast<unsigned>(code));
  return 1;
}

class KillStory : public ClientStory {
protected:
  /// Some programs print at once, and their host is killed, too. Waits for its next document each time: whoever held
  /// the printer has to let it go.
  void killAtRandom() {
    start();
    end();
    const int kills = getenv("TEST_LONG") ? 500 : 20;
    std::minstd_rand random(std::random_device{}());
    for (auto& program : programs_) program.emplace(computer().start("busy"));
    computer().setClockSpeed(30);
    for (int i = 0; i < kills; ++i) {
      Sleep(random() % 3000);
      if (random() % 4 == 0) {
        killHost();
        waitForDocument();
        continue;
      }
      auto& program = programs_[random() % programs_.size()];
      ASSERT_TRUE(program->isRunning()) << program->output();
      program.emplace(computer().start("busy"));
    }
    waitForDocument();
    computer().setClockSpeed(1);
    for (auto& program : programs_) program.reset();
  }
  /// Until one of the programs has printed something more.
  void waitForDocument() {
    std::vector<size_t> before;
    for (auto& program : programs_) before.push_back(program->output().size());
    for (int look = 0;; ++look) {
      for (size_t i = 0; i < before.size(); ++i) {
        std::string output = programs_[i]->output();
        if (output.size() > before[i] && output.ends_with("printed\n")) return;
        if (!programs_[i]->isRunning()) throw std::runtime_error(output);
      }
      if (look == 1000) throw std::runtime_error("nobody can print any more");
      Sleep(200);
    }
  }
  /// The next program gets the printer as soon as the last job of the killed ones has been ended.
  void expectToPrint() {
    ASSERT_EQ(call_.start(id_), 0);
    LONG code = ERROR_ACCESS_DENIED;
    for (int look = 0; look < 100 && code == ERROR_ACCESS_DENIED; ++look) {
      code = call_.print(id_, 1, kLetter);
      if (code) Sleep(100);
    }
    EXPECT_EQ(code, 0);
    end();
    std::vector<std::string> received = getDocuments();
    for (const std::string& document : received)
      EXPECT_TRUE(getReport().starts_with(document) || document == kLetter) << document.size();
    EXPECT_EQ(received.back(), kLetter);
  }
  /// What still runs beside this program.
  static std::multiset<std::string> getPrograms() {
    std::multiset<std::string> programs;
    for (auto& [process, program] : computer().getProcesses()) programs.insert(program);
    return programs;
  }

private:
  std::array<std::optional<platform::Program>, 4> programs_;
};

class KillStoryOn98 : public KillStory {};

TEST_F(KillStoryOn98, APrinterIsNeverStuck) {
  killAtRandom();
  expectToPrint();
  for (int look = 0; getPrograms() != std::multiset<std::string>{"allinone.exe"}; ++look) {
    ASSERT_LT(look, 200) << testing::PrintToString(getPrograms());
    Sleep(100);
  }
}

TEST_F(KillStory, AServiceIsNeverStuck) {
  killAtRandom();
  expectToPrint();
  run("VR__duze.exe -suspend");
  EXPECT_THAT(getPrograms(), testing::ElementsAre("allinone.exe"));
}

}  // namespace
}  // namespace kiv
