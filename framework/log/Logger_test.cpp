#include "framework/log/Logger.h"

#include <gmock/gmock.h>

#include <deque>
#include <fstream>
#include <map>
#include <sstream>

#include "framework/log/BasicLogger.h"
#include "framework/threads/Thread.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/ProductFixture.h"

namespace kiv {
namespace {

using platform::Computer;
using testing::ElementsAre;

class LoggerTest : public ProductFixture {
protected:
  LoggerTest() {
    set("startLog", 1);
    set("Clocktime_In_Header", 0);
    BasicLogger::createInstance();
  }
  ~LoggerTest() override {
    BasicLogger::destroyInstance();
    std::filesystem::remove(file_);
  }

  void set(const char* name, DWORD value) { RegistryKey(key(), true).setValue(name, value); }
  DWORD get(const char* name) {
    DWORD value = 0xDEAD;
    RegistryKey(key()).getValue(name, value);
    return value;
  }
  std::string read() {
    std::ifstream file(file_, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
  }
  /// What stands behind the category column.
  std::vector<std::string> lines() {
    std::vector<std::string> found;
    std::istringstream text(read());
    for (std::string line; std::getline(text, line);) found.push_back(line.substr(26, line.size() - 27));
    return found;
  }

private:
  static std::string key() { return kProduct + "Logger"; }

  const std::filesystem::path file_ = Computer::own().file("C:\\vr__.log");
};

TEST_F(LoggerTest, TracesAModuleIntoItsProductsLog) {
  FARPROC openPrinter = GetProcAddress(module_, "TracerOpenPrinter");
  ASSERT_TRUE(openPrinter && openPrinter() == 0);
  EXPECT_EQ(read(), "Server" + std::string(20, ' ') + "+KivOpenPrinter(12345) clientId=7\r\n" +             //
                        "Server" + std::string(21, ' ') + "KivOpenPrinter(12345) clientId=7 state=1\r\n" +  //
                        "Server" + std::string(20, ' ') + "-KivOpenPrinter(12345) clientId=7 rc=6\r\n");
  EXPECT_EQ(get("All"), 0xFFFFFFFF);
  EXPECT_EQ(get("Server"), 0u);
  EXPECT_EQ(get("Proc_Id_In_Header"), 0u);
  EXPECT_EQ(get("Thread_Id_In_Header"), 0u);
}

TEST_F(LoggerTest, WritesTheLevelsThatAreOn) {
  struct {
    DWORD startLog, all, server;
    std::vector<std::string> written;
  } cases[] = {{0, 0xFFFFFFFF, 0xFFFFFFFF, {"1"}},
               {1, 0, 4, {"1", "4"}},
               {1, 2, 8, {"1", "2", "8"}},
               {1, 0xFFFFFFFF, 0, {"1", "2", "4", "8"}}};
  for (auto& each : cases) {
    set("startLog", each.startLog);
    set("All", each.all);
    set("Server", each.server);
    Computer::own().jumpClock(std::chrono::milliseconds(10001));  // the master switch is read so often
    BasicLogger::getInstance().deleteLogFile();
    for (DWORD level : {1, 2, 4, 8}) log(category::kServer, level, [&] { return StringBuilder() << level; });
    EXPECT_EQ(lines(), each.written);
  }
}

TEST_F(LoggerTest, WritesDetailsOfAScopeThatIsNotTraced) {
  set("All", 0);
  set("Server", kLogDetail);
  {
    TraceScope trace(category::kServer, [] { return "read()"; });
    trace.log([] { return " 5 bytes"; });
    log(category::kServer, kLogDetail, "inside");
  }
  EXPECT_THAT(lines(), ElementsAre("read() 5 bytes", "inside"));
}

TEST_F(LoggerTest, IndentsEachThreadByItsOwnScopes) {
  {
    TraceScope outer(category::kServer, "outer");
    TraceScope inner(category::kServer, "inner");
    Thread([](ThreadRun&) -> DWORD {
      log(category::kServer, kLogError, "elsewhere");
      return 0;
    }).startAndWait();
    inner.result(5);
  }
  EXPECT_THAT(lines(), ElementsAre("+outer", " +inner", "elsewhere", " -inner rc=5", "-outer"));
}

TEST_F(LoggerTest, HeadsALineAsItsSwitchesSay) {
  for (const char* part : {"Clocktime_In_Header", "Proc_Id_In_Header", "Thread_Id_In_Header"}) set(part, 1);
  log(category::kServer, kLogError, "text");
  EXPECT_THAT(read(),
              testing::MatchesRegex("[0-9]{4}/[0-9]{2}/[0-9]{2}-[0-9]{2}:[0-9]{2}:[0-9]{2}\\.[0-9]{3} "
                                    "pid=[0-9a-f]{4,} tid=[0-9a-f]{4,} Server +text\r\n"));
}

/// A key's name, for example, may have been chosen by anybody.
TEST_F(LoggerTest, MakesOneLineOfAnyText) {
  log(category::kServer, kLogError, "key=a\r\nServer b\x7F\x1B\xE9");
  EXPECT_THAT(lines(), ElementsAre("key=a..Server b..\xE9"));
}

TEST_F(LoggerTest, LeavesTheLastErrorAlone) {
  SetLastError(ERROR_IO_PENDING);
  log(category::kServer, kLogError, "text");
  log(category::kSpecial, kLogDetail, "creates a switch");
  EXPECT_EQ(GetLastError(), ERROR_IO_PENDING);
}

TEST_F(LoggerTest, NeitherWritesNorReadsForAProductThatIsGone) {
  {
    TraceScope trace(category::kServer, "uninstall");
    RegistryKey::recurseDeleteKey(kProduct);
    log(category::kServer, kLogError, [] {
      ADD_FAILURE() << "a text is built for a line that is off";
      return "";
    });
    TraceScope(category::kServer, "inside");
  }
  EXPECT_FALSE(registryKeyExists(kProduct, HKEY_LOCAL_MACHINE));
}

TEST_F(LoggerTest, LetsLateThreadsFinishTheirLine) {
  std::atomic<bool> over = false;
  Thread late([&](ThreadRun&) -> DWORD {
    while (!over) log(category::kServer, kLogError, "still here");
    return 0;
  });
  late.start();
  for (int i = 0; i < 200; ++i) {
    BasicLogger::destroyInstance();
    BasicLogger::createInstance();
  }
  over = true;
}

// Writes 500 numbered lines from each of 8 threads.
TEST_PROGRAM(writer) {
  Localize::createInstance(LoadLibraryA("VR__dude.dll"));
  BasicLogger::createInstance();
  std::deque<Thread> threads;
  for (int t = 0; t < 8; ++t) {
    threads.emplace_back([&, t](ThreadRun&) -> DWORD {
      for (int n = 0; n < 500; ++n) {
        if (t == 0 && n == 250) puts("half");
        log(category::kServer, kLogError, [&] { return StringBuilder(words[1]) << " " << t << " " << n; });
      }
      return 0;
    });
    threads.back().start();
  }
  for (Thread& thread : threads) thread.join(INFINITE);
  return 0;
}

TEST_F(LoggerTest, LosesNothingWhenAWriterIsKilled) {
  for (int round = std::getenv("TEST_LONG") ? 50 : 1; round > 0; --round) {
    BasicLogger::getInstance().deleteLogFile();
    std::vector<platform::Program> writers;
    for (const char* name : {"victim", "a", "b", "c"})
      writers.push_back(Computer::own().start(std::string("writer ") + name));
    writers[0].waitForOutput("half");
    writers[0].kill();
    for (int i = 1; i < 4; ++i) EXPECT_EQ(writers[i].wait(std::chrono::minutes(2)), 0u);

    std::map<std::string, int> found;
    for (const std::string& line : lines()) ++found[line];
    for (const char* name : {"a", "b", "c"})
      for (int thread = 0; thread < 8; ++thread)
        for (int n = 0; n < 500; ++n)
          ASSERT_EQ(found[(StringBuilder(name) << " " << thread << " " << n).str()], 1)
              << name << thread << n;
  }
}

// Logging cannot be switched on again in this process, so this comes last.
TEST_F(LoggerTest, StaysOffOnceDisabledButForPlainLoggers) {
  {
    TraceScope trace(category::kServer, "scope");
    BasicLogger::disable();
    log(category::kServer, kLogError, "late");
  }
  BasicLogger plain("vr__.log");
  plain.setCategoryWidth(2);
  plain.log(category::kServer, kLogError, "told anyway");
  EXPECT_THAT(read(), testing::MatchesRegex("Server +\\+scope\r\n[0-9/:.-]+ Server told anyway\r\n"));
}

}  // namespace
}  // namespace kiv
