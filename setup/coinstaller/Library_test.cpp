/*
 * Checks the library's parts against a computer that Computer::own() supplies, with files,
 * registry keys and programs laid out by each test. The two TEST_PROGRAM bodies run as processes
 * of their own: "fails" writes a trace that its test reads back, and "asks" needs an answer from a
 * window of the process that started it. The tests share that computer's paths, so file names
 * matter.
 */
#include <gmock/gmock.h>
#include <winuser.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "framework/settings/RegistryKey.h"
#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"
#include "setup/coinstaller/CInfIni.h"
#include "setup/coinstaller/Devices.h"
#include "setup/coinstaller/Paths.h"
#include "setup/coinstaller/Process.h"
#include "setup/coinstaller/Text.h"
#include "setup/coinstaller/Trace.h"

using platform::Computer;
using testing::ContainsRegex;
using testing::HasSubstr;

namespace kiv {
namespace {

constexpr char kSwitch[] = "Software\\{9F5FBC24-EFE2-4f90-B498-EC0FB7D47D15}";

std::string read(const std::string& path) {
  return Computer::own().read(path);
}

}  // namespace

TEST_PROGRAM(fails) {
  // The value has to be there before openTrace(). With it, lines of kFailure are written and the
  // kCallFailure line below is not.
  RegistryKey(kSwitch, true).setValue("Log", DWORD{kFailure});
  openTrace();
  // trace() puts the text of the last error into its line and must leave the error as it was,
  // since callers read it afterwards.
  SetLastError(ERROR_ACCESS_DENIED);
  trace(kFailure, "first of %d", 2);
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
  // An error number without a system text, together with a message too long to format: both
  // replacement texts show up in one line.
  SetLastError(0x12345);
  trace(kFailure, "%2000d", 1);
  trace(kCallFailure, "not this");
  closeTrace();
  return 0;
}

TEST(InstallerTrace, KeepsOlderFilesAndTellsWhatFailed) {
  EXPECT_EQ(Computer::own().start("fails").wait(), 0u);
  std::string first = read("C:\\coinstaller_test.csv");
  EXPECT_THAT(first, ContainsRegex("Library_test\\.cpp\\([0-9]+\\),\"first of 2\",\"0x00000005:Access is "
                                   "denied\\.\"\r\n"));
  EXPECT_THAT(first,
              HasSubstr("\"<<ERROR>> An incorrectly formatted message has been reported.\",\"0x00012345:"
                        "<<ERROR>> Unable to format GetLastError()\"\r\n"));
  // Two lines for three calls of trace(): the third was filtered out.
  EXPECT_EQ(std::ranges::count(first, '\n'), 2);
  // Two more runs: the first file moves to .000 and stays there, and the next one gets .001
  // instead of replacing it.
  Computer::own().start("fails").wait();
  Computer::own().start("fails").wait();
  EXPECT_EQ(read("C:\\coinstaller_test.000"), first);
  EXPECT_TRUE(exists(Computer::own().file("C:\\coinstaller_test.001")));

  // Without this, the file of the third run would still be there and hide what the next run does.
  std::filesystem::remove(Computer::own().file("C:\\coinstaller_test.csv"));
  Computer::own().start("fails " + std::string(300, 'x')).wait();
  EXPECT_FALSE(exists(Computer::own().file("C:\\coinstaller_test.csv")))
      << "a long command line leaves it off";
}

TEST(CInfIni, ReadsFieldsKeysAndWholeLines) {
  // The stream is a temporary, closed at the end of this statement, so the copy below sees the
  // whole text.
  std::ofstream(Computer::own().file("C:\\WINDOWS\\a.inf"))
      << "[Version]\nSignature=\"$CHICAGO$\"\n[One]\nCmdLine = 16422, \"My Tools\",tool.exe\n";
  std::filesystem::copy(Computer::own().file("C:\\WINDOWS\\a.inf"), Computer::own().file("C:\\a.inf"));
  CInfIni inf;
  EXPECT_FALSE(inf.getField("One", "CmdLine", 1));
  EXPECT_FALSE(inf.reset("a.inf")) << "no full path";
  EXPECT_TRUE(inf.reset("C:\\WINDOWS\\a.inf"));
  // Field 0 is the key, 1 to 3 are the values and -1 is the whole line without its quotes; 4 is
  // past the end. Section and key match in any case.
  EXPECT_EQ(inf.getNumFields("one", "cmdline"), 3u);
  EXPECT_EQ(inf.getNumFields("one", "none"), 0u);
  EXPECT_EQ(inf.getField("one", "cmdline", 0), "CmdLine");
  EXPECT_EQ(inf.getField("one", "cmdline", 2), "My Tools");
  EXPECT_EQ(inf.getField("one", "cmdline", -1), "16422,My Tools,tool.exe");
  EXPECT_FALSE(inf.getField("one", "cmdline", 4));
  EXPECT_FALSE(inf.reset("C:\\none.inf"));
  EXPECT_EQ(inf.getNumFields("one", "cmdline"), 0u) << "the older one is closed";
}

TEST(Devices, RootDevicesCountOnlyWhenAskedFor) {
  RegistryKey("SYSTEM\\CurrentControlSet\\Enum\\Root\\VORN\\0000", true);
  EXPECT_FALSE(isConnected(false, "ROOT\\VORN"));
  EXPECT_TRUE(isConnected(true, "root\\vorn"));
  // A mere beginning of an id does not count as a match.
  EXPECT_FALSE(isConnected(true, "ROOT\\VOR"));
}

TEST(Folders, AreMadeFromTheRootDown) {
  struct {
    const char *path, *parent, *root;
  } const kPaths[] = {{"C:\\WINDOWS\\system32", "C:\\WINDOWS", "C:"},
                      {"C:\\WINDOWS", "C:\\", "C:"},
                      {"C:\\", "", "C:"},
                      {"\\a\\b", "\\a", ""},
                      {"\\\\pc\\share\\a", "\\\\pc\\share", "\\\\pc\\share"},
                      {"plain", "", ""}};
  for (auto& c : kPaths) {
    EXPECT_EQ(parentOf(c.path), c.parent) << c.path;
    EXPECT_EQ(rootOf(c.path), c.root) << c.path;
  }
  createNestedDirectory("C:\\one\\two\\three");
  EXPECT_TRUE(doesDirectoryExist("C:\\one\\two\\three"));
  // 3 + 1021 = 1024 characters, one more than createNestedDirectory accepts; the call has to
  // return without recursing.
  createNestedDirectory("C:\\" + std::string(1021, 'x'));
  EXPECT_FALSE(doesFileExist("one"));
}

TEST(FormatText, CutsWhatDoesNotFit) {
  std::string text = "before";
  EXPECT_EQ(formatText(text, 0, "%s", "x"), E_INVALIDARG);
  EXPECT_EQ(text, "before");
  // The limit includes the closing zero: 4 leaves room for "abc", 5 for "abcd". A limit of 0 is
  // refused and leaves the text alone.
  EXPECT_EQ(formatText(text, 4, "%s", "abcd"), STRSAFE_E_INSUFFICIENT_BUFFER);
  EXPECT_EQ(text, "abc");
  EXPECT_EQ(formatText(text, 5, "%s", "abcd"), S_OK);
  EXPECT_EQ(text, "abcd");
}

TEST_PROGRAM(asks) {
  HWND window = FindWindowA("waits", nullptr);
  PostMessageA(window, WM_USER, 0, 0);
  // The event's name leads to the one that the test made. The wait ends early only if the test's
  // window gets the message while runApp waits.
  return WaitForSingleObject(CreateEventA(nullptr, TRUE, FALSE, "answered"), 60000);
}

TEST(RunApp, LetsWindowsWorkWhileItWaits) {
  platform::TestProgram::install("C:\\WINDOWS\\system32\\asks.exe");
  // Static, because a lambda without captures serves as the window procedure. The event resets
  // only by hand, so it stays set for both the program and the check below.
  static HANDLE answered = CreateEventA(nullptr, TRUE, FALSE, "answered");
  WNDCLASSA windowClass{};
  windowClass.lpszClassName = "waits";
  windowClass.lpfnWndProc = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
    if (message == WM_USER) SetEvent(answered);
    return DefWindowProcA(window, message, wParam, lParam);
  };
  RegisterClassA(&windowClass);
  HWND window = CreateWindowExA(0, "waits", "", 0, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
  EXPECT_TRUE(runApp("asks", true));
  EXPECT_EQ(WaitForSingleObject(answered, 0), WAIT_OBJECT_0);
  EXPECT_FALSE(runApp("none", true));
  DestroyWindow(window);
  CloseHandle(answered);
}

}  // namespace kiv
