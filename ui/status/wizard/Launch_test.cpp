// What the installation starts and leaves on the computer, without its windows.

#include <gmock/gmock.h>

#include <fstream>

#include "platform/computer/Desk.h"
#include "platform/computer/TestKey.h"
#include "tests/kit/Disc.h"
#include "ui/status/wizard/LaunchProgram.h"
#include "ui/status/wizard/PubFiles.h"
#include "ui/util/dialogs/CallersResources.h"

namespace kiv {
namespace {

using platform::Computer;

// The started program writes its own path and arguments to the first file. The second holds it up:
// the test removes it to let the program end.
constexpr char kInstalled[] = "C:\\installed.txt", kHold[] = "C:\\hold.txt";
constexpr char kPrograms[] = "C:\\Program Files\\Vorn X100 Series\\";

// Makes the folders first, since a stream does not. Binary mode keeps each "\r\n" as it was given.
void write(const std::string& file, const std::string& text = "") {
  const auto path = Computer::own().file(file);
  create_directories(path.parent_path());
  std::ofstream(path, std::ios::binary) << text;
}
bool exists(const std::string& file) {
  return std::filesystem::exists(Computer::own().file(file));
}
// copy_file throws when the target exists, so a program can be put in a place only once.
void putProgram(const std::string& file) {
  const auto path = Computer::own().file(file);
  create_directories(path.parent_path());
  copy_file(Computer::built("programs/setup.exe"), path);
}

TEST(ProgramToLaunch, IsTheLongestBeginningThatNamesAFile) {
  // C:\Program.exe and C:\My.exe are decoys beside the longer paths. They may be chosen only when
  // what follows in the line cannot belong to a path, as in "C:\My /S".
  for (const char* file :
       {"C:\\Program.exe", "C:\\My.exe", "C:\\My Preload\\setup.exe", "C:\\Tools\\clean.exe"})
    write(file);
  // Each pair is a line and what must become of it. "C:\My Other Preload\setup.exe" comes out
  // empty: after "C:\My" the word "Other" decides nothing, but "Preload\setup.exe" has a
  // backslash, so the path goes on and My.exe is not tried. "C:\Tools" is a folder, and there is
  // no C:\Tools.exe.
  const std::pair<const char*, const char*> lines[] = {
      {"C:\\My Preload\\setup.exe", "\"C:\\My Preload\\setup.exe\""},
      {"C:\\My Preload\\setup.exe /L:1 \"C:\\My x\"", "\"C:\\My Preload\\setup.exe\" /L:1 \"C:\\My x\""},
      {"C:\\Tools\\clean -s C:\\x.exe", "\"C:\\Tools\\clean.exe\" -s C:\\x.exe"},
      {"C:\\My /S", "\"C:\\My.exe\" /S"},
      {"\"C:\\anything\" /S", "\"C:\\anything\" /S"},
      {"notepad C:\\readme.txt", "notepad C:\\readme.txt"},
      // Nobody's file beside the path is taken for the program that is missing.
      {"C:\\Program Files\\None\\none.exe /T=1", ""},
      {"C:\\My Other Preload\\setup.exe", ""},
      {"C:\\Tools", ""},
  };
  for (const auto& [line, quoted] : lines) EXPECT_EQ(QuoteProgram(line), quoted) << line;
}

// ---- the wait -------------------------------------------------------------------------------------------------

TEST(LaunchedProgram, IsWaitedForWhileWindowsWorkButTheWizard) {
  putProgram(std::string(kPrograms) + "vrkaaio.exe");
  // Has to be there before the program starts, or the program could end before the test has looked
  // at the wait.
  write(kHold);
  platform::Desk desk;
  // Hands the window from the desk's thread to the test's thread, which can do nothing before it
  // exists.
  std::promise<HWND> made;
  // Atomic, because the test reads it while the other thread may be setting it.
  std::atomic<bool> goesOn = false;
  int result = 0, quit = 0;
  auto end = desk.run([&] {
    CWnd wizard;
    wizard.CreateEx(0, "STATIC", "Wizard", WS_POPUP | WS_VISIBLE, 0, 0, 100, 100, nullptr, nullptr);
    made.set_value(wizard.m_hWnd);
    result = LaunchProgram(CString(kPrograms) + "vrkaaio.exe /search", true, &wizard);
    goesOn = true;
    EXPECT_TRUE(wizard.IsWindowEnabled());
    // Ends only when GetMessageA meets a WM_QUIT, so a quit that the wait had swallowed would
    // leave the test hanging here.
    MSG message;
    while (GetMessageA(&message, nullptr, 0, 0) > 0) DispatchMessageA(&message);
    quit = static_cast<int>(message.wParam);
    wizard.DestroyWindow();
  });
  const HWND wizard = made.get_future().get();
  // The line break at the end shows that the program has started and written its whole line. Only
  // then, and with the wizard disabled, is it certain that the messages below arrive during the
  // wait.
  desk.until([&] { return Computer::own().read(kInstalled).ends_with('\n'); });
  desk.until([&] { return !IsWindowEnabled(wizard); });
  // 7 differs from the 0 that quit starts with, so the check at the end cannot pass by accident.
  PostThreadMessageA(GetWindowThreadProcessId(wizard, nullptr), WM_QUIT, 7, 0);
  // SendMessageA returns only when the window's thread has handled the message; a wait on the
  // process handle alone would block both threads.
  SendMessageA(wizard, WM_SETTEXT, 0, reinterpret_cast<LPARAM>("still working"));  // waits for an answer
  EXPECT_FALSE(goesOn);
  std::filesystem::remove(Computer::own().file(kHold));
  // Joins the two threads' work: result and quit are plain integers and may be read only after
  // this.
  end.get();
  EXPECT_EQ(result, 1);
  EXPECT_EQ(quit, 7) << "whoever asked the thread to end is heard";
  EXPECT_EQ(Computer::own().read(kInstalled), std::string(kPrograms) + "vrkaaio.exe|/search\r\n");
  // The path names no file, so nothing starts and the answer is -1, though a wait was asked for.
  // No wizard is given here either.
  EXPECT_EQ(LaunchProgram("C:\\None\\none.exe", true), -1);
}

// ---- files ----------------------------------------------------------------------------------------------------

class Guides : public testing::Test {
protected:
  // The members below are built before this body runs. That works for PubFiles because it only
  // stores its arguments and asks for disc files and the registry at each call.
  Guides() {
    Computer::own().set("disc", "d");
    insertDisc(1, 'd');
    TestKey("install_root_dir").set("install_root_dir_keyname", "C:\\Inst");
  }
  static constexpr char kStatusFolder[] = "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\";
  static constexpr char kPreload[] = "C:\\WINDOWS\\system32\\vrkaplc.ini";

  const OutsideLibrary options_ = PlayedOptions().load();
  const CallersResources texts_{"tsar.dll"};
  CentreSettings settings;
  // Both keep a reference to settings, which therefore has to be declared before them. The second
  // has an empty disc, as in an installation without one.
  PubFiles disc{settings, "D:\\", "english"}, none{settings, "", "english"};
};

TEST_F(Guides, ComeFromTheDiscOrFromWhereAnInstallerLeftThem) {
  const std::string phones = std::string(kStatusFolder) + "vrkatele.ini",
                    guide = std::string(kStatusFolder) + "guide.chm";
  // The install root is known, but has no such file yet, so nothing may be copied.
  none.CopyPubFiles("guide.chm", true);
  EXPECT_FALSE(exists(guide));
  // The root "C:\Inst" gets its backslash, then "pubs\", the language folder and the name are
  // added.
  write("C:\\Inst\\pubs\\english\\guide.chm", "left there");
  none.CopyPubFiles("guide.chm", true);
  EXPECT_EQ(Computer::own().read(guide), "left there");
  disc.CopyPubFiles("guide.chm", true);
  EXPECT_EQ(Computer::own().read(guide), "left there") << "there already";

  write("C:\\Given\\vrkatele.ini", "given");
  // A 0 counts as nothing said, so the copy comes from the disc, whose file begins with
  // "[Supplies]".
  write(kPreload, "[sectionname]\r\nphones=0\r\n");
  disc.CopyPubFiles("vrkatele.ini", false, "phones");
  EXPECT_THAT(Computer::own().read(phones), testing::StartsWith("[Supplies]"));
  // The copy has to go first; CopyPubFiles leaves at once when its target exists.
  std::filesystem::remove(Computer::own().file(phones));
  write(kPreload, "[sectionname]\r\nphones=C:\\Given\r\n");
  disc.CopyPubFiles("vrkatele.ini", false, "phones");
  EXPECT_EQ(Computer::own().read(phones), "given");

  disc.CopyZunoXmlFile();
  EXPECT_TRUE(exists("C:\\Program Files\\zuno_xmlfile_destfolder\\zuno_xml_file_name"));
}

TEST_F(Guides, GetIntoTheMenuOfPrograms) {
  const std::string guide = "C:\\Program Files\\Vorn X100 Series\\guide.chm";
  const std::string shortcut =
      "C:\\Documents and Settings\\All Users\\Start Menu\\Programs\\Vorn X100 Series\\Vorn X100 Series "
      "Guide.lnk";
  // The order matters: the shortcut is made only when the guide is already in its place.
  auto install = [&](PubFiles& files) {
    files.CopyOwnUserGuide();
    files.CreateUserGuideShortcut();
  };
  install(none);
  // NULL forbids the guide, although the disc of the next call has one. The checks below cover
  // this call and the one before it, which had no source at all.
  write(kPreload, "[plc_section_name]\r\npreload_user_guide_key_name=NULL\r\n");
  install(disc);
  EXPECT_FALSE(exists(guide)) << "there is to be none";
  EXPECT_FALSE(exists(shortcut));
  write("C:\\Given\\other.chm", "given");
  // Here the preload file gives a whole file, not a folder as for vrkatele.ini, and other.chm
  // arrives under the name guide.chm.
  write(kPreload, "[plc_section_name]\r\npreload_user_guide_key_name=C:\\Given\\other.chm\r\n");
  install(disc);
  EXPECT_EQ(Computer::own().read(guide), "given");
  EXPECT_TRUE(exists(shortcut));
  std::filesystem::remove(Computer::own().file(guide));
  // Without the preload file the disc is asked again; the guide was removed too, since an existing
  // one is never replaced.
  std::filesystem::remove(Computer::own().file(kPreload));
  install(disc);
  EXPECT_THAT(Computer::own().read(guide), testing::StartsWith("The guide"));
}

}  // namespace
}  // namespace kiv
