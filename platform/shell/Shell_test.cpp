/*
 * Tests the shell's calls as a program would make them: special folders, shortcuts, names of file
 * kinds, opening by the shell, and help. Where a call starts another program, a small test program
 * is installed in its place and writes the words it was given to a file on the test computer. The
 * test then waits for that file, since the started program runs beside it.
 */
#include <gtest/gtest.h>
#include <shellapi.h>
#include <shlobj.h>
#include <winreg.h>
#include <winuser.h>

#include <filesystem>
#include <fstream>

#include "platform/com/Ref.h"
#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"

using platform::Computer;
using platform::Ref;

namespace {

// "none" stands for a refused call, so that a path and a failure can be compared in the same way.
std::string folder(int number, BOOL create = FALSE) {
  char path[MAX_PATH];
  return SHGetSpecialFolderPathA(nullptr, path, number, create) ? path : "none";
}

// A shortcut seen through both of its interfaces, with COM open for as long as it lives.
struct Link {
  Ref<IShellLinkA> link;
  Ref<IPersistFile> file;

  Link() {
    CoInitialize(nullptr);
    EXPECT_EQ(
        CoCreateInstance(CLSID_ShellLink, nullptr, CLSCTX_INPROC_SERVER, IID_IShellLinkA, link.outVoid()),
        S_OK);
    EXPECT_EQ(link->QueryInterface(IID_IPersistFile, file.outVoid()), S_OK);
  }
  // Members would be released only after this body, and so after CoUninitialize(). Moving them
  // into temporaries releases them before it.
  ~Link() {
    Ref<IShellLinkA>(std::move(link));
    Ref<IPersistFile>(std::move(file));
    CoUninitialize();
  }
  // Takes the getter as a pointer to a member, for those that need just a buffer and its size.
  // GetPath and GetIconLocation have other parameters and are called directly.
  std::string text(HRESULT (IShellLinkA::*get)(LPSTR, int)) {
    char buffer[MAX_PATH];
    EXPECT_EQ((link.get()->*get)(buffer, sizeof buffer), S_OK);
    return buffer;
  }
};

}  // namespace

// The number 0x7F belongs to no folder here and must be refused. For 38 the folder is removed
// first: asking without create must leave it missing, and asking with create must make it.
TEST(SpecialFolder, LiesWhereThisWindowsHasIt) {
  EXPECT_EQ(folder(23), "C:\\Documents and Settings\\All Users\\Start Menu\\Programs");
  EXPECT_EQ(folder(25), "C:\\Documents and Settings\\All Users\\Desktop");
  EXPECT_EQ(folder(36), "C:\\WINDOWS");
  EXPECT_EQ(folder(37), "C:\\WINDOWS\\system32");
  EXPECT_EQ(folder(0x7F), "none");
  auto place = Computer::own().file(folder(38));
  remove(place);
  folder(38);
  EXPECT_FALSE(exists(place));
  EXPECT_EQ(folder(38, TRUE), "C:\\Program Files");
  EXPECT_TRUE(is_directory(place));
}

// Number 23 again, but here the folder of all users lies within C:\WINDOWS, and so do one's own.
TEST(SpecialFolderOn98, LiesInTheWindowsDirectory) {
  EXPECT_EQ(folder(23), "C:\\WINDOWS\\All Users\\Start Menu\\Programs");
  EXPECT_EQ(folder(16), "C:\\WINDOWS\\Desktop");
}
TEST(SpecialFolderOnNt4, LiesAmongTheProfiles) {
  EXPECT_EQ(folder(23), "C:\\WINDOWS\\Profiles\\All Users\\Start Menu\\Programs");
}

// A program may ask the function or read the registry, so both must name the same folder, and that
// folder must be there without a call that creates it.
TEST(SpecialFolder, IsNamedByTheRegistryAndThere) {
  auto inRegistry = [](HKEY root, const char* value) {
    HKEY key = nullptr;
    EXPECT_EQ(RegOpenKeyExA(root, "Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\Shell Folders", 0,
                            KEY_READ, &key),
              ERROR_SUCCESS);
    // Begins empty, so that a missing value gives an empty text and not what happened to be in the
    // buffer.
    char path[MAX_PATH] = "";
    DWORD size = sizeof path;
    EXPECT_EQ(RegQueryValueExA(key, value, nullptr, nullptr, reinterpret_cast<BYTE*>(path), &size), 0);
    RegCloseKey(key);
    return std::string(path);
  };
  // The first entry is written out as a tuple to give the list its type; the others in braces are
  // converted to it.
  for (auto [number, root, value] :
       {std::tuple(CSIDL_COMMON_DESKTOPDIRECTORY, HKEY_LOCAL_MACHINE, "Common Desktop"),
        {CSIDL_COMMON_PROGRAMS, HKEY_LOCAL_MACHINE, "Common Programs"},
        {CSIDL_COMMON_STARTMENU, HKEY_LOCAL_MACHINE, "Common Start Menu"},
        {CSIDL_DESKTOPDIRECTORY, HKEY_CURRENT_USER, "Desktop"},
        {CSIDL_PROGRAMS, HKEY_CURRENT_USER, "Programs"},
        {CSIDL_STARTMENU, HKEY_CURRENT_USER, "Start Menu"}}) {
    EXPECT_EQ(inRegistry(root, value), folder(number));
    EXPECT_TRUE(is_directory(Computer::own().file(folder(number)))) << folder(number);
  }
}

// The first shortcut is saved twice to one file, the second time without a path. The second
// shortcut reads that file, after two loads that must fail.
TEST(ShellLink, ReadsBackWhatWasSavedInPlaceOfAnOlderOne) {
  Link made;
  // Nothing has been loaded or saved yet, so there is no remembered place to fall back on.
  EXPECT_EQ(made.file->Save(nullptr, TRUE), HRESULT_FROM_WIN32(ERROR_INVALID_NAME));
  EXPECT_EQ(made.file->Save(u"C:\\none\\a.lnk", TRUE), HRESULT_FROM_WIN32(ERROR_PATH_NOT_FOUND));
  // One byte beyond ASCII, to show that such a text comes back unchanged.
  made.link->SetDescription("B\xFCro");
  EXPECT_EQ(made.file->Save(u"C:\\a.lnk", TRUE), S_OK);
  made.link->SetPath("C:\\Program Files\\Vendor\\tool.exe");
  made.link->SetArguments("/T=400 \"x\"");
  made.link->SetWorkingDirectory("C:\\Program Files");
  made.link->SetIconLocation("C:\\icons.dll", 3);
  // 260 characters leave no room for the end mark. The path set before must survive the refusal,
  // which the reading below shows.
  EXPECT_EQ(made.link->SetPath(std::string(260, 'x').c_str()), E_INVALIDARG);
  // Without a path this goes to C:\a.lnk, the last place saved with TRUE; the failed save before
  // it left none.
  EXPECT_EQ(made.file->Save(nullptr, TRUE), S_OK);

  Link read;
  // Room for 10 characters and the end mark, which is just "C:\Program".
  char path[11];
  EXPECT_EQ(read.link->GetPath(path, sizeof path, nullptr, 0), S_FALSE);
  EXPECT_EQ(read.file->Load(u"C:\\none.lnk", 0), HRESULT_FROM_WIN32(ERROR_FILE_NOT_FOUND));
  // Long enough for a link's header, and 'L' is 0x4C, the byte with which a real one begins. So
  // neither the length nor the first byte alone may convince the reader.
  std::ofstream(Computer::own().file("C:\\b.lnk")) << std::string(100, 'L');
  EXPECT_EQ(read.file->Load(u"C:\\b.lnk", 0), E_FAIL);
  // Saved as a.lnk and found in capitals, as names on Windows are.
  EXPECT_EQ(read.file->Load(u"C:\\A.LNK", 0), S_OK);
  EXPECT_EQ(read.link->GetPath(path, sizeof path, nullptr, 0), S_OK);
  EXPECT_STREQ(path, "C:\\Program") << "cut at the buffer's end";
  EXPECT_EQ(read.text(&IShellLinkA::GetDescription), "B\xFCro");
  EXPECT_EQ(read.text(&IShellLinkA::GetArguments), "/T=400 \"x\"");
  EXPECT_EQ(read.text(&IShellLinkA::GetWorkingDirectory), "C:\\Program Files");
  char icon[MAX_PATH];
  int index = 0;
  EXPECT_EQ(read.link->GetIconLocation(icon, sizeof icon, &index), S_OK);
  EXPECT_STREQ(icon, "C:\\icons.dll");
  EXPECT_EQ(index, 3);
}

// The kind is asked for three times: for a missing file, for one whose ending nobody has
// registered, and for one whose ending is registered.
TEST(FileInformation, CallsAFileWhatTheRegistryCallsItsKind) {
  SHFILEINFOA file{};
  auto kind = [&](const char* path) {
    return SHGetFileInfoA(path, 0, &file, sizeof file, SHGFI_TYPENAME) ? file.szTypeName : "none";
  };
  EXPECT_STREQ(kind("C:\\scan.tif"), "none");
  std::ofstream(Computer::own().file("C:\\scan.tif"));
  EXPECT_STREQ(kind("C:\\scan.tif"), "TIF File");
  // Two steps: the ending names a class, "picture", and the text of that class is the kind's name.
  TestKey(".tif", HKEY_CLASSES_ROOT).set("", "picture");
  TestKey("picture", HKEY_CLASSES_ROOT).set("", "Scanned Page");
  EXPECT_STREQ(kind("C:\\scan.tif"), "Scanned Page");
}

// Writes how many words it got, its own name among them, and the last one. The count shows whether
// an argument with blanks was torn apart.
TEST_PROGRAM(browser) {
  std::ofstream(Computer::own().file("C:\\web.txt")) << words.size() << ' ' << words.back();
  return 0;
}

static UINT_PTR openByShell(const std::string& name, const char* arguments = nullptr) {
  return reinterpret_cast<UINT_PTR>(
      ShellExecuteA(nullptr, "open", name.c_str(), arguments, nullptr, SW_SHOWNORMAL));
}
// The browser may not have started yet or may still be writing, so the file is read again until it
// holds exactly this text.
static void expectInBrowser(const std::string& text) {
  while (Computer::own().read("C:\\web.txt") != text) Sleep(20);
}

TEST(ShellExecute, FindsARegisteredProgramByItsBareName) {
  const std::string path = "C:\\Program Files\\Browser\\browser.exe";
  EXPECT_EQ(openByShell("browser.exe"), ERROR_FILE_NOT_FOUND);
  platform::TestProgram::install(path);
  TestKey("Software\\Microsoft\\Windows\\CurrentVersion\\App Paths\\browser.exe").set("", path);
  // ShellExecute answers more than 32 for success. The quoted argument stays one word in spite of
  // its blank, so with the program's name there are 2.
  EXPECT_GT(openByShell("browser.exe", "\"http://10.0.0.7 a\""), 32u);
  expectInBrowser("2 http://10.0.0.7 a");
}

// Addresses and documents go through the command of their class, where "%1" gives way to what is
// opened. Three words are expected each time: the program, -nohome and the address or path.
TEST(ShellExecute, OpensAddressesAndDocumentsWithTheirProgram) {
  const std::string path = "C:\\Program Files\\Browser\\browser.exe";
  platform::TestProgram::install(path);
  for (const char* kind : {"http", "htmlfile"})
    TestKey(kind + std::string("\\shell\\open\\command"), HKEY_CLASSES_ROOT)
        .set("", '"' + path + "\" -nohome \"%1\"");
  EXPECT_GT(openByShell("http://vorn.example/a b.htm"), 32u);
  expectInBrowser("3 http://vorn.example/a b.htm");
  // A quote in the address would end the quoted "%1" and make -k a word of its own, 4 in all.
  // Written as %22 it leaves the count at 3.
  EXPECT_GT(openByShell("www.vorn.example/?a=\" -k"), 32u);
  expectInBrowser("3 www.vorn.example/?a=%22 -k");  // no argument of its own

  // The command for documents is registered already, so this failure comes from the missing file
  // alone.
  EXPECT_EQ(openByShell("C:\\my orders.htm"), ERROR_FILE_NOT_FOUND);
  std::ofstream(Computer::own().file("C:\\my orders.htm"));
  EXPECT_GT(openByShell("C:\\my orders.htm"), 32u);
  expectInBrowser("3 C:\\my orders.htm");
  // No command is registered for this scheme, which has an answer of its own, different from that
  // for a missing file.
  EXPECT_EQ(openByShell("gopher://vorn.example/"), static_cast<UINT_PTR>(SE_ERR_NOASSOC));
}

// Ends each word with a bar, the last one too, so that a reader can tell when the list is
// complete. Its own name is left out.
TEST_PROGRAM(winhlp32) {
  std::ofstream file(Computer::own().file("C:\\asked.txt"));
  for (size_t i = 1; i < words.size(); ++i) file << words[i] << '|';
  return 0;
}

TEST(Help, FindsTheTopicOfAControl) {
  auto& computer = Computer::own();
  HWND window = CreateWindowExA(0, "Static", "", WS_POPUP, 0, 0, 9, 9, nullptr, nullptr, nullptr, nullptr);
  HWND control = CreateWindowExA(0, "Static", "", WS_CHILD, 0, 0, 9, 9, window,
                                 reinterpret_cast<HMENU>(UINT_PTR{8031}), nullptr, nullptr);
  // Pairs of a control's number and its topic, ended by two zeros. The control here is 8031:
  // topics leads it to 72, others does not list it, and without gives it -1, which means no help.
  const DWORD topics[] = {8030, 71, 8031, 72, 0, 0}, others[] = {8030, 71, 0, 0},
              without[] = {8031, static_cast<DWORD>(-1), 0, 0};
  auto address = [](const DWORD* table) { return reinterpret_cast<ULONG_PTR>(table); };
  EXPECT_FALSE(WinHelpA(control, "C:\\a.hlp", HELP_CONTEXT, 25)) << "there is no help program yet";
  platform::TestProgram::install("C:\\WINDOWS\\winhlp32.exe");
  // The help program is installed by now, so these two fail because of their tables.
  for (const DWORD* table : {others, without})
    EXPECT_FALSE(WinHelpA(control, "C:\\a.hlp", HELP_WM_HELP, address(table)));
  // The path is the last word written, so "hlp|" in the file means that all of it has come. The 72
  // is the topic that stands beside 8031.
  EXPECT_TRUE(WinHelpA(control, "C:\\a.hlp", HELP_WM_HELP, address(topics)));
  while (computer.read("C:\\asked.txt").find("hlp|") == std::string::npos) Sleep(10);
  EXPECT_EQ(computer.read("C:\\asked.txt"), "12|72|C:\\a.hlp|");
  // Takes the control with it, as its child.
  DestroyWindow(window);
}
