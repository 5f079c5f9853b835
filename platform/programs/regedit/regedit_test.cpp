/*
 * Runs regedit as a program of its own on the test computer and judges it from outside: by its
 * exit code, the file it writes and what the registry holds afterwards. Most cases go through
 * import(), which stores a text as a file and has regedit take it in.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "platform/computer/Computer.h"
#include "platform/computer/TestKey.h"

using namespace std::string_literals;
using platform::Computer;
using testing::ElementsAre;

namespace {

std::string contentOf(const std::string& windowsPath) {
  return Computer::own().read(windowsPath);
}

// Gives regedit's exit code. The stream is a temporary that closes at the end of its statement, so
// the file is complete before regedit starts.
uint32_t import(const std::string& text) {
  std::ofstream(Computer::own().file("C:\\WINDOWS\\system32\\vr__.loc"), std::ios::binary) << text;
  return Computer::own().start("regedit /s /i C:\\WINDOWS\\system32\\vr__.loc").wait();
}

// Has to match the export byte for byte. Lines contains a line feed (0a) and so cannot stand in
// quotes; Long has 27 bytes, 25 on the first line and two on the next.
constexpr char kExported[] =
    "REGEDIT4\r\n"
    "\r\n"
    "[HKEY_LOCAL_MACHINE\\Software\\Vorn]\r\n"
    "@=\"without a name\"\r\n"
    "\"Ger\xE4t \\\"1\\\"\"=\"C:\\\\WINDOWS\"\r\n"
    "\"Id\"=dword:12ab3456\r\n"
    "\"Lines\"=hex(1):61,0a,62,00\r\n"
    "\"Long\"=hex:00,01,02,03,04,05,06,07,08,09,0a,0b,0c,0d,0e,0f,10,11,12,13,14,15,16,17,18,\\\r\n"
    "  19,1a\r\n"
    "\"Ports\"=hex(7):35,00,00\r\n"
    "\r\n"
    "[HKEY_LOCAL_MACHINE\\Software\\Vorn\\Empty]\r\n";

}  // namespace

TEST(Regedit, ExportsWhatItHasImported) {
  ASSERT_EQ(import(kExported), 0);
  EXPECT_EQ(Computer::own().start("regedit /e C:\\out.reg HKEY_LOCAL_MACHINE\\Software\\Vorn").wait(), 0);
  EXPECT_EQ(contentOf("C:\\out.reg"), kExported);

  TestKey key("Software\\Vorn");
  // The name is asked for in other capitals, \xC4 for \xE4 among them, and must still be found.
  EXPECT_EQ(key.get("ger\xC4t \"1\""), "C:\\WINDOWS\0"s);
  EXPECT_EQ(key.get("Id"), "\x56\x34\xAB\x12");
  // Without the s, the literal would end at its first zero.
  EXPECT_EQ(key.get("Ports"), "5\0\0"s);
}

TEST(Regedit, TakesWhatPeopleWrite) {
  TestKey old("Software\\Old\\Below");
  TestKey key("Software\\Hand");
  key.set("gone", "x");
  // Covers bare \n, blanks around names, comments after keys and values, a backslash at the end of
  // a path, deletions of what does not exist, and a last line without an end.
  ASSERT_EQ(import("REGEDIT4\n"
                   "; the product's own settings\n"
                   "[HKEY_LOCAL_MACHINE\\software\\hand\\] ; it has them already\n"
                   "  \"gone\" = -\n"
                   "\"never there\"=-\n"
                   "\"Port\"=dword:1f ; in the hall\n"
                   "\"None\"=hex:\n"
                   "\"Text\"=\"a;b]\"\n"
                   "[-HKEY_LOCAL_MACHINE\\Software\\Old]\n"
                   "[-HKEY_LOCAL_MACHINE\\Software\\Never\\There]"),
            0);
  EXPECT_THAT(key.values(), ElementsAre("Port", "None", "Text"));
  EXPECT_EQ(key.get("Port"), "\x1F\0\0\0"s);
  EXPECT_EQ(key.get("Text"), "a;b]\0"s);
  // Old had a key below it, so this also shows that deleting goes all the way down.
  EXPECT_EQ(openKey("Software\\Old"), ERROR_FILE_NOT_FOUND);
}

TEST(Regedit, TakesNothingFromACorruptFile) {
  // A correct beginning that would create the key Good. Each bad line comes after it, and the key
  // must still be missing at the end.
  const std::string good = "REGEDIT4\n[HKEY_LOCAL_MACHINE\\Software\\Good]\n\"a\"=\"b\"\n";
  for (const char* bad :
       {"\"a\"=\"no end", "\"a\"=\"C:\\temp\"", "\"a\"", "\"a\"=dword:", "\"a\"=dword:123456789",
        "\"a\"=hex:1,2,", "\"a\"=hex:123", "\"a\"=hex(7:00", "\"a\"=hex:01,\\", "\"a\"=5", "a=\"b\"",
        "[HKEY_LOCAL_MACHINE\\Software", "[HKEY_NOWHERE\\Software]", "[-HKEY_LOCAL_MACHINE\\]",
        "[-HKEY_CLASSES_ROOT\\a]\n\"a\"=\"b\""})
    EXPECT_EQ(import(good + bad), 1) << bad;
  // These stand without the good part, because their mistake is in the header or in a value before
  // any key.
  for (const char* bad :
       {"", "REGEDIT5\n", "[HKEY_LOCAL_MACHINE\\Software\\Good]\n", "REGEDIT4\n\"a\"=\"b\""})
    EXPECT_EQ(import(bad), 1) << bad;
  EXPECT_EQ(openKey("Software\\Good"), ERROR_FILE_NOT_FOUND);
  EXPECT_EQ(Computer::own().start("regedit /s /i C:\\missing.reg").wait(), 1);
  EXPECT_EQ(Computer::own().start("regedit /e C:\\out.reg HKEY_LOCAL_MACHINE\\Missing").wait(), 1);
  EXPECT_EQ(Computer::own().start("regedit").wait(), 1);
}
