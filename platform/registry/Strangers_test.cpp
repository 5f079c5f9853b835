// An account without any rights may write some of the registry's files, and make names beside them. That must neither
// stop the programs of the others nor lead them into files that he may not touch.

#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "platform/computer/Squatter.h"
#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/computer/ThreadSanitizer.h"
#include "platform/registry/TestShell.h"

using platform::Computer;
using platform::Program;
namespace fs = std::filesystem;

namespace {

fs::path placeOf(const std::string& name) {
  return fs::path(getenv("WINROOT")) / "registry" / name;
}

/// Cuts off what he may write, as fast as he can.
TEST_PROGRAM(cutter) {
  becomeOrdinaryUser();
  puts("cuts");
  for (;;) {
    if (truncate(placeOf(words[1]).c_str(), 0) != 0) return 1;
    Sleep(1);
  }
}

/// Keeps them all for himself.
TEST_PROGRAM(keeper) {
  becomeOrdinaryUser();
  for (const char* file : {"open/open", "open/open-wal", "open/open-shm"})
    if (lockf(open(placeOf(file).c_str(), O_RDWR), F_TLOCK, 0) != 0) return 1;
  puts("keeps them");
  Sleep(INFINITE);
  return 0;
}

/// Locks what he may only read.
TEST_PROGRAM(locker) {
  becomeOrdinaryUser();
  platform::keepReading("registry/machine-shm", std::stoi(words[1]));
}

TEST_PROGRAM(administrator) {
  return words.size() > 1 ? TestKey("Software\\Machine").set("x", words[1]) : openKey("Software");
}

/// Puts a link in the place of a file: "linker FILE TARGET".
TEST_PROGRAM(linker) {
  becomeOrdinaryUser();
  std::error_code none;
  fs::remove(placeOf(words[1]), none);
  return symlink(words[2].c_str(), placeOf(words[1]).c_str()) != 0;
}

/// Writes into the open file with the sqlite3 shell, what its words say; or rubbish.
TEST_PROGRAM(vandal) {
  becomeOrdinaryUser();
  if (words.size() > 1)
    return !sqlite(Computer::own(), "open/open", "PRAGMA writable_schema = ON; " + words[1]).empty();
  for (const char* file : {"open/open", "open/open-wal"}) {
    const std::string rubbish(fs::file_size(placeOf(file)), 'x');
    std::fstream(placeOf(file), std::ios::in | std::ios::out) << rubbish;
  }
  return 0;
}

/// Leaves a journal beside a file, as if a change of it had been cut short. It names another file, which SQLite deletes
/// when it has taken the change back.
TEST_PROGRAM(journalist) {
  becomeOrdinaryUser();
  const fs::path file = placeOf(words[1]);
  const std::string &victim = words[2], mark = "\xD9\xD5\x05\xF9\x20\xA1\x63\xD7";
  auto number = [](size_t value) {
    std::string bytes;
    for (int shift : {24, 16, 8, 0}) bytes += static_cast<char>(value >> shift);
    return bytes;
  };
  constexpr size_t kPage = 4096, kSector = 512, kNoPage = 0x40000000 / kPage + 1;
  size_t sum = 0;
  for (char c : victim) sum += static_cast<size_t>(c);
  std::string journal =
      mark + number(0) + number(0) + number(std::stoul(words[3]) / kPage) + number(kSector) + number(kPage);
  journal.resize(kSector);
  std::ofstream(file.string() + "-journal")
      << journal << number(kNoPage) << victim << number(victim.size()) << number(sum) << mark;
  return !fs::exists(file.string() + "-journal");
}

/// Counts in a value of everybody's, and reads each number in a new look; ends with the number of what went wrong.
TEST_PROGRAM(counter) {
  Everyone everyone;
  for (int number = 1; number <= 300; ++number) {
    const std::string text = std::to_string(number);
    if (TestKey("Software\\Shared", HKEY_LOCAL_MACHINE, &everyone).set(words[1], text) != ERROR_SUCCESS)
      return 1;
    if (TestKey("Software\\Shared").get(words[1]) != text) return 2;
    if (TestKey("Software", HKEY_CURRENT_USER).set("Number", text) != ERROR_SUCCESS) return 3;
  }
  return 0;
}

class RegistryAmongStrangers : public testing::Test {
protected:
  void SetUp() override {
    if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
    ASSERT_EQ(computer_.start("counter first").wait(), 0u);
    std::ofstream(secret_) << "root's own, and longer than a counter";
  }

  void expectSecret() {
    EXPECT_EQ(computer_.read("C:\\WINDOWS\\secret"), "root's own, and longer than a counter");
  }

  Computer computer_;
  const std::string secret_ = computer_.file("C:\\WINDOWS\\secret");
};

TEST_F(RegistryAmongStrangers, GoesOnWhileItsFilesAreCutOff) {
  for (const char* file : {"open/open-shm", "changes"}) {
    if (kHasThreadSanitizer && file == std::string("changes")) break;
    Program cutter = computer_.start(std::string("cutter ") + file);
    cutter.waitForOutput("cuts");
    Program one = computer_.start("counter one"), other = computer_.start("counter other");
    EXPECT_EQ(one.wait(), 0u) << file;
    EXPECT_EQ(other.wait(), 0u) << file;
    EXPECT_TRUE(cutter.isRunning());
  }
  EXPECT_EQ(sqlite(computer_, "open/open", "PRAGMA integrity_check; SELECT data FROM entries ORDER BY name"),
            "ok\n300\n300\n300\n");
}

/// What only administrators write is read all the same. The first program waits for a moment, and the others do not.
TEST_F(RegistryAmongStrangers, IsReadWhileTheyKeepTheOpenFileLocked) {
  Program keeper = computer_.start("keeper");
  keeper.waitForOutput("keeps them");
  constexpr DWORD kPrograms = 10, kPatience = 2000;
  const DWORD start = GetTickCount();
  for (DWORD i = 0; i < kPrograms; ++i)
    EXPECT_EQ(computer_.start("user read Software\\Microsoft\\Windows").wait(), 0u);
  EXPECT_LT(GetTickCount() - start, kPrograms * kPatience);
}

/// Neither does that keep the next program from making the log's index, nor the first change from a new log.
TEST_F(RegistryAmongStrangers, IsChangedWhileTheyLockItForReading) {
  for (const std::string bytes : {"128", "0"}) {
    ASSERT_EQ(sqlite(computer_, "machine", "PRAGMA integrity_check"), "ok\n");  // and takes the log away
    ASSERT_EQ(computer_.start("administrator").wait(), 0u);
    Program locker = computer_.start("locker " + bytes);
    locker.waitForOutput("there");
    const DWORD start = GetTickCount();
    for (const char* word : {"one", "two"})
      EXPECT_EQ(computer_.start(std::string("administrator ") + word).wait(), 0u) << bytes << word;
    EXPECT_EQ(computer_.start("user read Software\\Machine").wait(), 0u) << bytes;
    EXPECT_LT(GetTickCount() - start, 8000u) << "nobody waits for him";
  }
}

TEST_F(RegistryAmongStrangers, OpensNothingThroughTheirLinks) {
  for (const char* file : {"changes", "open-shm", "open-wal", "open"}) {
    const std::string target = file == std::string("open") ? "../machine" : secret_;
    ASSERT_EQ(computer_.start("linker open/" + std::string(file) + " " + target).wait(), 0u);
    EXPECT_EQ(computer_.start("counter again").wait(), 0u) << file;
    expectSecret();
  }
  EXPECT_EQ(sqlite(computer_, "machine", "SELECT name FROM keys WHERE name LIKE '%Shared'"), "Shared\n")
      << "nothing of what belongs into the open file";
}

/// Everybody can take the open file and its log away, or empty them. Programs that run go on with what there is then.
TEST_F(RegistryAmongStrangers, GoesOnWithWhatTheyHaveLeft) {
  Everyone everyone;
  const fs::path folder = Computer::own().root() / "registry/open";
  for (const char* name : {"open", "open-wal"})
    for (bool isDeleted : {true, false}) {
      TestKey("Software\\Other", HKEY_LOCAL_MACHINE, &everyone).set("x", "other");
      TestKey("Software\\Shared", HKEY_LOCAL_MACHINE, &everyone).set("x", "shared");
      isDeleted ? void(fs::remove(folder / name)) : fs::resize_file(folder / name, 0);
      EXPECT_EQ(Computer::own().start("counter x").wait(), 0u) << name << isDeleted;
      Sleep(1100);
      EXPECT_EQ(TestKey("Software\\Shared").get("x"), "300") << name << isDeleted;
      EXPECT_EQ(TestKey("Software\\Shared").set("x", "301"), ERROR_SUCCESS) << name << isDeleted;
      EXPECT_EQ(Computer::own().start("user set Software\\Other").wait(), 0u) << "it is still everybody's";
      if (name == std::string("open")) {
        EXPECT_EQ(TestKey("Software\\Other").get("x"), "");
      }
    }
  EXPECT_EQ(sqlite(Computer::own(), "open/open", "PRAGMA integrity_check"), "ok\n");
}

/// Each would keep all programs for ever, or their settings from being kept, also after a boot.
TEST_F(RegistryAmongStrangers, RunsNothingThatStandsInTheOpenFile) {
  const std::string slow = "(instr(hex(zeroblob(4000000)), hex(zeroblob(2000000)) || 'x'))";
  const std::string kScripts[] = {
      "",  // rubbish
      "ALTER TABLE keys RENAME TO old; CREATE VIEW keys AS WITH RECURSIVE e(x) AS"
      "  (SELECT 1 UNION ALL SELECT 1 FROM e) SELECT x id, x parent, x name, x opened, x changed FROM e",
      "WITH RECURSIVE e(x) AS (SELECT 1 UNION ALL SELECT x + 1 FROM e LIMIT 1000)"
      "  INSERT INTO keys (parent, name) SELECT 1, x FROM e;"
      "CREATE TRIGGER mine BEFORE INSERT ON entries BEGIN"
      "  SELECT count(*) FROM keys a, keys b, keys c, keys d WHERE a.id + b.id + c.id + d.id = 0; END",
      "CREATE INDEX mine ON entries " + slow + " WHERE name = 'value3'",
      "ALTER TABLE keys RENAME COLUMN changed TO was; ALTER TABLE keys ADD COLUMN changed AS " + slow,
      "INSERT INTO entries (id, key, name, type, data) VALUES (9223372036854775807, 1, '', 1, '')",
      "UPDATE keys SET changed = 9223372036854775807",
      "DELETE FROM entries; ALTER TABLE entries ADD COLUMN mine DEFAULT 0 CHECK (mine > 0)",
  };
  for (int i = 0; const std::string& script : kScripts) {
    ASSERT_EQ(computer_.start("vandal" + (script.empty() ? "" : " \"" + script + '"')).wait(), 0u) << script;
    EXPECT_EQ(computer_.start("user read Software\\Microsoft\\Windows").wait(), 0u) << script;
    EXPECT_EQ(computer_.start("counter value" + std::to_string(i++)).wait(), 0u) << script;
  }
}

TEST_F(RegistryAmongStrangers, BelievesNoneOfTheirJournals) {
  for (const char* file : {"open/open", "users/user-0"}) {
    const std::string size = std::to_string(fs::file_size(computer_.root() / "registry" / file));
    ASSERT_EQ(computer_.start(std::string("journalist ") + file + " " + secret_ + " " + size).wait(), 0u);
    EXPECT_EQ(computer_.start("counter again").wait(), 0u);
    expectSecret();
  }
}

/// His desktop and his menus would lie with them.
TEST_F(RegistryAmongStrangers, HasNoKeysForAUserWhoseFolderTheyHaveMade) {
  const fs::path folder = computer_.file("C:\\Documents and Settings\\nobody");
  fs::create_directory(folder);
  ASSERT_EQ(chown(folder.c_str(), kOrdinaryUser - 1, 0), 0);
  EXPECT_EQ(computer_.start("own ann").wait(), ERROR_ACCESS_DENIED);
  fs::remove(folder);
  EXPECT_EQ(computer_.start("own ann").wait(), ERROR_SUCCESS);
}

TEST_F(RegistryAmongStrangers, DoesWithoutCountersUntilAnAdministratorHasMadeThem) {
  const fs::path counters = computer_.root() / "registry/changes";
  fs::remove(counters);
  EXPECT_EQ(computer_.start("user set Software\\Shared").wait(), 0u);
  EXPECT_FALSE(fs::exists(counters));
  EXPECT_EQ(computer_.start("counter again").wait(), 0u);
  EXPECT_EQ(fs::status(counters).permissions(), fs::perms(0666));
}

}  // namespace
