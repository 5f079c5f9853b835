// What people do with the sqlite3 shell, and what it does by itself.

#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <thread>

#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/registry/TestShell.h"

using namespace std::string_literals;
using platform::Computer;

// The values come back in the order they were set, because the view sorts by path and then by
// entries.id. "Software" reads SOFTWARE, the name the key got when the file was made.
TEST(RegistryShell, ShowsValuesReadable) {
  TestKey key("Software\\B\xFCro");
  key.set("Port", "USB001\0"s);
  // Lowest byte first: 34 12 00 00 is 0x1234, which the view shows as 4660.
  key.set("Ger\xE4t", "\x34\x12\0\0"s, REG_DWORD);
  key.set("Ports", "1\0two\0\0"s, REG_MULTI_SZ);
  key.set("", "\1\xFF", REG_BINARY);
  // LIKE ignores the case of ASCII letters, so 'b' finds the B.
  EXPECT_EQ(sqlite(Computer::own(), "machine", "SELECT * FROM reg WHERE path LIKE '%b\u00FCro'"),
            "HKEY_LOCAL_MACHINE\\SOFTWARE\\B\u00FCro|Port|REG_SZ|USB001\n"
            "HKEY_LOCAL_MACHINE\\SOFTWARE\\B\u00FCro|Ger\u00E4t|REG_DWORD|4660\n"
            "HKEY_LOCAL_MACHINE\\SOFTWARE\\B\u00FCro|Ports|REG_MULTI_SZ|1\ntwo\n\n"
            "HKEY_LOCAL_MACHINE\\SOFTWARE\\B\u00FCro||REG_BINARY|01FF\n");
}

// The shell's changes bypass Store::Change::commit, so no counter rises. The triggers mark the
// keys, and this process has to look for itself.
TEST(RegistryShell, ItsChangesAreFound) {
  TestKey key("Software\\Hand\\Logger");
  key.set("startLog", "\0\0\0\0"s, REG_DWORD);
  key.set("old", "x");
  EXPECT_EQ(sqlite(Computer::own(), "machine",
                   "UPDATE entries SET data = 1 WHERE name = 'startLog';"
                   "DELETE FROM entries WHERE name = 'old';"
                   "INSERT INTO entries (key, name, type, data)"
                   "  SELECT id, 'Level', 1, 'all' FROM keys WHERE name = 'Logger';"
                   "INSERT INTO keys (parent, name) SELECT id, 'Below' FROM keys WHERE name = 'Logger'"),
            "");
  while (openKey("Software\\Hand\\Logger\\Below") != ERROR_SUCCESS) Sleep(50);
  // The loop waited for what the last statement adds. Each statement commits on its own, so the
  // three before it have arrived too.
  EXPECT_EQ(key.get("startLog"), "\1\0\0\0"s);
  EXPECT_EQ(key.get("Level"), "all\0"s);
  EXPECT_EQ(key.get("old"), "");
}

// Whoever keeps a file locked stops no reader, and others only for 10 s.
TEST(RegistryShell, ReadersGoOnWhileAFileIsLocked) {
  // 13 s outlasts the 10 s that a writer waits, 1 s does not.
  const bool tooLong = std::getenv("TEST_LONG");
  TestKey key("Software\\Locked");
  key.set("value", "old");
  TestShell shell(Computer::own(), "machine",
                  tooLong ? "'BEGIN IMMEDIATE' '.shell echo locked; sleep 13'"
                          : "'BEGIN IMMEDIATE' '.shell echo locked; sleep 1'");
  // The shell prints this only after BEGIN IMMEDIATE, so the writer below is sure to meet the
  // lock.
  ASSERT_EQ(shell.line(), "locked\n");

  std::atomic<bool> written = false;
  std::thread writer([&] {
    EXPECT_EQ(key.set("value", "new"), tooLong ? ERROR_REGISTRY_IO_FAILED : ERROR_SUCCESS);
    written = true;
  });
  int reads = 0;
  for (; !written; ++reads) EXPECT_EQ(openKey("Software\\Locked"), ERROR_SUCCESS);
  writer.join();
  // If reads waited for the lock, a few would fill the whole time.
  EXPECT_GT(reads, 1000);
  EXPECT_EQ(key.get("value"), tooLong ? "old" : "new");
}

// Prints "Software\Remembered\value" each time it is told to.
TEST_PROGRAM(reader) {
  becomeOrdinaryUser();
  HKEY key;
  if (LONG code = RegOpenKeyExA(HKEY_LOCAL_MACHINE, "Software\\Remembered", 0, KEY_READ, &key)) return code;
  // One answer for each character, so an empty line asks once; the end of the input ends the
  // program.
  while (getchar() != EOF) {
    char text[16] = "";
    // The call overwrites the size, so each round sets it again.
    DWORD size = sizeof text;
    RegQueryValueExA(key, "value", nullptr, nullptr, reinterpret_cast<BYTE*>(text), &size);
    puts(text);
  }
  return 0;
}

TEST(RegistryShell, TakesTheLogAwayAndUsersReadOn) {
  // The reader must not be able to write "machine": only then does Store::load take the file
  // without a log as still.
  if (geteuid() != 0) GTEST_SKIP() << "only root can start a program as another user";
  Computer other;
  auto import = [&](const std::string& value) {
    other.importRegistry("REGEDIT4\n[HKEY_LOCAL_MACHINE\\Software\\Remembered]\n\"value\"=\"" + value +
                         "\"\n");
  };
  import("first");
  EXPECT_EQ(sqlite(other, "machine", "SELECT count(*) FROM reg WHERE name = 'value'"), "1\n");
  // With the log still there, the first read would not test that case.
  ASSERT_FALSE(exists(other.root() / "registry/machine-wal"));

  auto reader = other.start("reader");
  reader.tell("");
  reader.waitForOutput("first\n");
  import("second");
  // The second import has begun a new log, so the reader must now turn from the still file to an
  // ordinary connection.
  reader.tell("");
  reader.waitForOutput("second\n");
}
