#include <gtest/gtest.h>

#include <cstdlib>
#include <list>
#include <optional>
#include <random>

#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/registry/TestShell.h"

using platform::Computer;
using platform::Program;

namespace {

// The number, as often as it says: half of such a text shows.
std::string textOf(unsigned number) {
  std::string text;
  for (unsigned i = 0; i <= number % 50; ++i) text += std::to_string(number) + ' ';
  return text;
}

unsigned numberIn(const std::string& text) {
  return text.empty() ? 0 : static_cast<unsigned>(std::stoul(text));
}

// "writer PATH VALUE": raises the value again and again and tells each that has been written. It ends only
// when something is wrong.
TEST_PROGRAM(writer) {
  if (words.size() > 3) becomeOrdinaryUser();
  TestKey key(words[1]);
  const std::string& name = words[2];
  for (unsigned number = numberIn(key.get(name)) + 1;; ++number) {
    if (key.set(name, textOf(number)) != ERROR_SUCCESS) return 1;
    if (key.get(name) != textOf(number)) return 2;
    printf("%u\n", number);
    TestKey(name, key).set("x", "y");
    if (RegDeleteKeyA(key, name.c_str()) != ERROR_SUCCESS) return 3;
    if (number % 20 == 0 && RegFlushKey(key) != ERROR_SUCCESS) return 4;
  }
}

void deleteTree(const std::string& path) {
  if (openKey(path) == ERROR_FILE_NOT_FOUND) return;
  for (const std::string& name : TestKey(path).keys()) deleteTree(path + '\\' + name);
  RegDeleteKeyA(HKEY_LOCAL_MACHINE, path.c_str());
}

// Installs a product again and again: a key of the machine, one below it for everyone, and then all of it.
TEST_PROGRAM(installer) {
  for (;;) {
    deleteTree("Software\\Product");
    if (openKey("Software\\Product") != ERROR_FILE_NOT_FOUND) return 1;
    Everyone everyone;
    TestKey product("Software\\Product");
    product.set("model", "X100");
    TestKey("Shared\\PrinterStore", product, &everyone).set("8193", "device");
    if (openToEveryone(product) != ERROR_SUCCESS || product.get("model") != "X100") return 2;
    if (TestKey("Software\\Product\\Shared\\PrinterStore").get("8193") != "device") return 3;
    puts("installed");
  }
}

class Writer {
public:
  Writer(const std::string& path, const std::string& value, bool isOrdinary)
      : key_(path), value_(value), line_("writer " + path + " " + value + (isOrdinary ? " ordinary" : "")) {
    start();
  }

  void start() { program_.emplace(Computer::own().start(line_)); }

  /// Kills it in the middle of its work. What it has told must be there.
  void kill() {
    program_->waitForOutput("\n");
    ASSERT_TRUE(program_->isRunning()) << line_ << " ended with " << program_->wait() << program_->output();
    program_->kill();
    std::string told = program_->output();
    ASSERT_EQ(told.find_first_not_of("0123456789\n"), told.npos) << line_ << ":\n" << told;
    told.resize(told.rfind('\n'));
    unsigned last = numberIn(told.substr(told.rfind('\n') + 1)), found = numberIn(key_.get(value_));
    ASSERT_TRUE(found == last || found == last + 1) << line_ << " wrote " << last << ", there is " << found;
    ASSERT_EQ(key_.get(value_), textOf(found));
  }

private:
  TestKey key_;
  std::string value_;
  std::string line_;
  std::optional<Program> program_;
};

}  // namespace

TEST(Registry, LosesNothingWhenWritersAreKilled) {
  const int rounds = std::getenv("TEST_LONG") ? 1000 : 40;
  const bool isRoot = geteuid() == 0;
  Everyone everyone;
  TestKey shared("Software\\Shared", HKEY_LOCAL_MACHINE, &everyone);

  std::list<Writer> writers;
  for (int i = 0; i < 8; ++i)
    writers.emplace_back(i < 6 ? "Software\\Shared" : "Software\\Machine", "value" + std::to_string(i),
                         isRoot && i < 3);
  std::minstd_rand random(std::random_device{}());
  for (int round = 0; round < rounds && !HasFatalFailure(); ++round) {
    auto writer = std::next(writers.begin(), random() % writers.size());
    writer->kill();
    writer->start();
  }
  for (Writer& writer : writers) writer.kill();
  for (const char* file : {"machine", "open/open"})
    EXPECT_EQ(sqlite(Computer::own(), file, "PRAGMA integrity_check; PRAGMA foreign_key_check"), "ok\n")
        << file;
}

TEST(Registry, AnInstallationThatWasKilledCanBeDoneAgain) {
  const int rounds = std::getenv("TEST_LONG") ? 500 : 30;
  std::minstd_rand random(std::random_device{}());
  for (int round = 0; round < rounds; ++round) {
    Program installer = Computer::own().start("installer");
    installer.waitForOutput("installed\n");
    Sleep(random() % 5);
    ASSERT_TRUE(installer.isRunning()) << "it ended with " << installer.wait();
    installer.kill();
  }
}

// Each killed writer was the last to have the file open, so the next one begins its log anew: a moment in
// which SQLite refuses those who may only read.
TEST(Registry, UsersReadWhileWritersAreKilled) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can start a program as another user";
  Computer other;
  ASSERT_EQ(other.start("regedit /e C:\\all.reg HKEY_LOCAL_MACHINE").wait(), 0);
  for (int round = 0; round < 10; ++round) {
    Program writer = other.start("writer Software\\Machine value");
    std::list<Program> users;
    for (int i = 0; i < 4; ++i) users.push_back(other.start("user read Software"));
    for (Program& user : users) ASSERT_EQ(user.wait(), ERROR_SUCCESS);
    writer.kill();
  }
}
