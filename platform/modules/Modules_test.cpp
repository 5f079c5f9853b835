/*
 * Checks the Windows module calls from a caller's side. Tests install prepared libraries on a
 * Computer under names of their own choosing, load them, and compare handles, exports, paths,
 * counts and last errors. What a test loads it mostly frees again, since the table outlives the
 * test and a module left loaded would keep its static data. What concerns a whole process, such as
 * its command line, its own path or its violent end, runs in a child made with TEST_PROGRAM, and
 * the parent judges it by output or exit code.
 */
#include <gmock/gmock.h>
#include <windows.h>
#include <winver.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <functional>

#include "platform/computer/Computer.h"
#include "platform/computer/Growth.h"
#include "platform/computer/TestProgram.h"

using platform::Computer;
using testing::EndsWith;

namespace {

// A module without the export gives the defaults: count 0 and an empty path. A real first visit
// after a load counts 1, so the two cannot be confused.
struct Visit {
  int count = 0;
  std::string path;
};

Visit visit(HMODULE pattern) {
  char path[MAX_PATH] = "";
  auto call = reinterpret_cast<int (*)(char*, DWORD)>(GetProcAddress(pattern, "PatternVisit"));
  // The order matters: in braces the call runs first and fills the buffer, and only then is the
  // path copied from it.
  return call ? Visit{call(path, sizeof path), path} : Visit{};
}

TEST(Modules, OneModuleUnderAnySpellingOfItsName) {
  Computer::own().install("pattern.dll", "VR__vevo.dll");
  // Installing only puts the file there. Asking for a handle loads nothing, so the answer is null
  // until the first load.
  EXPECT_FALSE(GetModuleHandleA("VR__vevo"));
  HMODULE module = LoadLibraryA("VR__VEVO.DLL");
  ASSERT_TRUE(module);
  for (const char* name : {"vr__vevo", "VR__vevo.dll", "c:\\windows\\SYSTEM32\\VR__Vevo.dll",
                           "C:/WINDOWS/./system32/VR__vevo"}) {
    // Each round adds a reference and gives it back. The one from the first load remains, so the
    // handle stays valid through the loop.
    EXPECT_EQ(LoadLibraryA(name), module) << name;
    EXPECT_TRUE(FreeLibrary(module));
  }
  EXPECT_EQ(GetModuleHandleA("vr__VEVO"), module);
  // The path has the spelling of the installed file, not the capitals it was loaded with.
  EXPECT_EQ(visit(module).path, "C:\\WINDOWS\\system32\\VR__vevo.dll");
  // The look-up by GetModuleHandleA added no reference, so this one call is the last free and the
  // module goes.
  EXPECT_TRUE(FreeLibrary(module));
  EXPECT_FALSE(GetModuleHandleA("VR__vevo"));
}

TEST(Modules, BrandCopiesShareNothing) {
  std::vector<HMODULE> modules;
  for (std::string name : {"VR__dude.dll", "KZ__dude.dll", "PA__dude.dll"}) {
    Computer::own().install("pattern.dll", name);
    // All three stay loaded until the end of the test. If they shared static data, the second
    // would begin at 4 instead of 1.
    modules.push_back(LoadLibraryA(name.c_str()));
    for (int count = 1; count <= 3; ++count) {
      Visit seen = visit(modules.back());
      EXPECT_EQ(seen.count, count);
      EXPECT_THAT(seen.path, EndsWith(name));
    }
  }
  for (HMODULE module : modules) EXPECT_TRUE(FreeLibrary(module));
}

TEST(Modules, TellTheVersionInTheirFile) {
  Computer::own().install("probe.dll", "versed.dll");
  Computer::own().install("pattern.dll", "plain.dll");
  std::vector<BYTE> data(GetFileVersionInfoSizeA("versed", nullptr));
  ASSERT_TRUE(GetFileVersionInfoA("C:\\WINDOWS\\system32\\versed.dll", 0, static_cast<DWORD>(data.size()),
                                  data.data()));
  auto value = [&](const char* block) {
    LPVOID found = nullptr;
    UINT size = 0;
    VerQueryValueA(data.data(), block, &found, &size);
    // The size decides how much is taken, so a block that is not there is expected to read as an
    // empty string, as "Nothing" does below.
    return std::string(static_cast<char*>(found), size);
  };
  VS_FIXEDFILEINFO version{};
  // copy() tells how many bytes it took, so this also fails when the block is shorter than the
  // structure.
  ASSERT_EQ(value("\\").copy(reinterpret_cast<char*>(&version), sizeof version), sizeof version);
  // The upper 16 bits are the major number and the lower ones the minor: product version 5.6.
  EXPECT_EQ(version.dwProductVersionMS, 0x50006u);
  // Two words, low byte first: language 0x0409 and code page 0x04E4, which is 1252. Together they
  // spell the name 040904E4 of the string block below.
  EXPECT_EQ(value("\\VarFileInfo\\Translation"), std::string("\x09\x04\xE4\x04", 4));
  // 14 counts the ending zero: 13 characters in the code page, with one byte for the umlaut, and
  // the zero.
  EXPECT_EQ(value("\\stringfileinfo\\040904e4\\CompanyName"), std::string("Probe & S\xF6hne\0", 14));
  EXPECT_EQ(value("\\StringFileInfo\\040904E4\\Nothing"), "");

  // A file without a version and a file that is missing must be told apart by the last error.
  EXPECT_EQ(GetFileVersionInfoSizeA("plain", nullptr), 0u);
  EXPECT_EQ(GetLastError(), ERROR_RESOURCE_TYPE_NOT_FOUND);
  EXPECT_FALSE(GetFileVersionInfoA("missing", 0, static_cast<DWORD>(data.size()), data.data()));
  EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);
}

// As a person's shell writes it, and as programs of this computer do.
TEST_PROGRAM(listener) {
  printf("%s\n", std::string(GetCommandLineA()).substr(words[0].size()).c_str());
  return 0;
}
TEST(Modules, TellTheCommandLineInTheCodePage) {
  // The first word is UTF-8 and survives the way to the code page and back, so the converted form
  // is used. The second has a lone FC, which is no UTF-8, and stays as it is. Both must arrive as
  // the one byte FC.
  for (const char* word : {"B\xC3\xBCro", "B\xFCro"}) {
    platform::Program program = Computer::own().start(std::string("listener \"/F=My ") + word + '"');
    EXPECT_EQ(program.wait(), 0u);
    EXPECT_THAT(program.output(), EndsWith(" \"/F=My B\xFCro\"\n"));
  }
}

// The test program itself, in a folder with a module, on a computer that is reached by a link.
TEST_PROGRAM(neighbour) {
  char path[MAX_PATH] = "";
  GetModuleFileNameA(nullptr, path, sizeof path);
  EXPECT_STREQ(path, "C:\\Tools\\neighbour.exe") << "as it was started";
  EXPECT_EQ(visit(LoadLibraryA("VR__near")).path, "C:\\Tools\\VR__near.dll");
  // Failed expectations in this child are unknown to the parent's test, so they travel as exit
  // code 1.
  return testing::Test::HasFailure();
}
TEST(Modules, FoundBesideTheProgram) {
  auto folder = Computer::own().file("C:\\Tools");
  std::filesystem::create_directory(folder);
  // The file has a capital N and is started in small letters without its ending; the child expects
  // the path as started, with ".exe" added.
  std::filesystem::copy_file("/proc/self/exe", folder / "Neighbour.exe");
  Computer::own().install("pattern.dll", "..\\..\\Tools\\VR__near.dll");
  auto link = Computer::own().root() / "hosts/itself";
  // The target is relative to the folder of the link, so ".." from hosts is the root again.
  std::filesystem::create_directory_symlink("..", link);
  // This must come before the start, because the child gets its environment from this process.
  setenv("WINROOT", link.c_str(), 1);
  STARTUPINFOA startup{};
  startup.cb = sizeof startup;
  PROCESS_INFORMATION process;
  char commandLine[] = "C:\\Tools\\neighbour";
  ASSERT_TRUE(
      CreateProcessA(nullptr, commandLine, nullptr, nullptr, FALSE, 0, nullptr, nullptr, &startup, &process));
  WaitForSingleObject(process.hProcess, INFINITE);
  // Begins as a failure, so that a call which does not fill it in cannot pass for success.
  DWORD code = 1;
  GetExitCodeProcess(process.hProcess, &code);
  EXPECT_EQ(code, 0u);
}

TEST(Modules, NamesThatAreNoModule) {
  std::ofstream(Computer::own().file("C:\\WINDOWS\\system32\\text.dll")) << "not a library";
  // The current folder is where here.dll lies, so the plain name would be found if that folder
  // were searched.
  std::filesystem::current_path(Computer::own().file("C:\\"));
  Computer::own().install("pattern.dll", "..\\..\\here.dll");
  for (const char* name : {"", ".", "missing", "text", "here.dll", ".\\here.dll", "..\\..\\here.dll",
                           "c:here.dll", "\\here.dll", "C:\\", "C:\\WINDOWS\\system32"}) {
    // Cleared each time, or the error of the name before could pass for this one's.
    SetLastError(0);
    EXPECT_FALSE(LoadLibraryA(name)) << name;
    EXPECT_EQ(GetLastError(), ERROR_MOD_NOT_FOUND) << name;
  }
}

// To the machine's loader, a link is the module that is loaded already: of another brand.
TEST(Modules, LinkToALoadedModuleIsRefused) {
  Computer::own().install("pattern.dll", "VR__link.dll");
  HMODULE module = LoadLibraryA("VR__link");
  auto folder = Computer::own().file("C:\\WINDOWS\\system32");
  // A hard link shares the inode and a symbolic link leads to it. The module must be loaded
  // before, as the refusal is about a file that is in the process already.
  std::filesystem::create_hard_link(folder / "VR__link.dll", folder / "KZ__link.dll");
  std::filesystem::create_symlink(folder / "VR__link.dll", folder / "PA__link.dll");
  EXPECT_FALSE(LoadLibraryA("KZ__link"));
  EXPECT_FALSE(LoadLibraryA("PA__link"));
  EXPECT_TRUE(FreeLibrary(module));
}

// The look-up of the machine goes on in the libraries beneath: the layer, the C library.
TEST(Modules, ExportsOfOthersAreNotFound) {
  Computer::own().install("pattern.dll", "pattern.dll");
  HMODULE pattern = LoadLibraryA("pattern"), kernel = LoadLibraryA("kernel32.dll");
  // The built-in module hands out the very function this program is linked with. Its handle needs
  // no free at the end, since such modules never leave.
  EXPECT_EQ(GetProcAddress(kernel, "SetEvent"), reinterpret_cast<FARPROC>(&SetEvent));
  // A null module stands for the program. A null name is the number 0, looked up as "ordinal.0".
  struct {
    HMODULE module;
    const char* name;
  } missing[] = {{pattern, "SetEvent"}, {pattern, "memcpy"},   {pattern, "DllMain"},  {pattern, ""},
                 {kernel, "memcpy"},    {kernel, "NoSuchOne"}, {nullptr, "SetEvent"}, {pattern, nullptr}};
  for (auto& [module, name] : missing) {
    SetLastError(0);
    EXPECT_FALSE(GetProcAddress(module, name));
    EXPECT_EQ(GetLastError(), ERROR_PROC_NOT_FOUND) << (name ? name : "null");
  }
  EXPECT_TRUE(FreeLibrary(pattern));
}

TEST(Modules, SomeHaveNumbersForTheirExports) {
  Computer::own().install("probe.dll", "probe.dll");
  HMODULE probe = LoadLibraryA("probe");
  auto find = [&](uintptr_t number) { return GetProcAddress(probe, reinterpret_cast<LPCSTR>(number)); };
  // Must hold first: otherwise the comparison for number 2 could pass with null on both sides.
  ASSERT_TRUE(find(2));
  EXPECT_EQ(find(1), GetProcAddress(probe, "ProbeHold"));
  EXPECT_EQ(find(2), GetProcAddress(probe, "ProbeThread"));
  EXPECT_FALSE(find(3));
  EXPECT_TRUE(FreeLibrary(probe));
}

TEST(Modules, BuiltInModulesAreAlwaysThere) {
  for (const char* name :
       {"kernel32", "ADVAPI32", "netapi32", "mpr.dll", "winspool.drv", "iphlpapi.dll", "WS2_32"}) {
    HMODULE module = GetModuleHandleA(name);
    EXPECT_TRUE(module) << name;
    EXPECT_EQ(LoadLibraryA(name), module);
    // One free more than there were loads: a built-in module survives even that.
    EXPECT_TRUE(FreeLibrary(module) && FreeLibrary(module));
    EXPECT_EQ(GetModuleHandleA(name), module);
  }
}

TEST(Modules, FreedHandleAnswersNoSuchModule) {
  Computer::own().install("pattern.dll", "pattern.dll");
  HMODULE old = LoadLibraryA("pattern");
  ASSERT_TRUE(FreeLibrary(old));
  HMODULE current = LoadLibraryA("pattern");
  // The handle is not used again for the same name, so a stale one cannot reach the module loaded
  // later.
  EXPECT_NE(old, current);
  char path[MAX_PATH];
  // The calls return a BOOL, a function pointer or a DWORD; each becomes a plain yes or no here.
  std::function<bool()> calls[] = {[&] { return FreeLibrary(old); },
                                   [&] { return GetProcAddress(old, "PatternVisit"); },
                                   [&] { return GetModuleFileNameA(old, path, sizeof path); },
                                   [&] { return DisableThreadLibraryCalls(old); }};
  for (auto& call : calls) {
    SetLastError(0);
    EXPECT_FALSE(call());
    EXPECT_EQ(GetLastError(), ERROR_MOD_NOT_FOUND);
  }
  EXPECT_TRUE(FreeLibrary(current));
}

TEST(Modules, FileNameThatDoesNotFitIsCut) {
  char path[] = "untouched";
  // Of five places one is for the zero, so four characters fit. The answer is then the size of the
  // buffer, not the length of the text.
  EXPECT_EQ(GetModuleFileNameA(GetModuleHandleA("mpr.dll"), path, 5), 5u);
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
  EXPECT_STREQ(path, "C:\\W");
}

TEST(Modules, HundredLoadsLeaveNothingBehind) {
  Computer::own().install("pattern.dll", "VR__dude.dll");
  platform::expectNoGrowth([] {
    HMODULE module = LoadLibraryA("VR__dude");
    // Count 1 in every round shows that the static data are fresh after each load.
    EXPECT_EQ(visit(module).count, 1);
    EXPECT_TRUE(FreeLibrary(module));
  });
}

TEST(Modules, StaticObjectMayFreeAModule) {
  Computer::own().install("pattern.dll", "pattern.dll");
  Computer::own().install("probe.dll", "probe.dll");
  HMODULE probe = LoadLibraryA("probe"), pattern = LoadLibraryA("pattern");
  EXPECT_EQ(visit(pattern).count, 1);
  // Hands the only reference to pattern over to probe, so the test does not free it. Freeing probe
  // must then take pattern along, a free within a free, which would block if the table held its
  // lock meanwhile.
  reinterpret_cast<void (*)(HMODULE)>(GetProcAddress(probe, "ProbeHold"))(pattern);
  EXPECT_TRUE(FreeLibrary(probe));
  EXPECT_FALSE(GetModuleHandleA("pattern"));
  pattern = LoadLibraryA("pattern");
  EXPECT_EQ(visit(pattern).count, 1);
  EXPECT_TRUE(FreeLibrary(pattern));
}

// What keeps a module in the process would show at the next load only, as statics that are not fresh.
TEST_PROGRAM(keeper) {
  HMODULE module = LoadLibraryA("faulty");
  reinterpret_cast<int (*)()>(GetProcAddress(module, "FaultyUse"))();
  FreeLibrary(module);
  return 0;
}
TEST(Modules, ModuleThatStaysEndsTheProcess) {
  Computer::own().install("faulty.dll", "faulty.dll");
  // The child never gets to its return 0. An end by signal is reported as 128 plus its number: 134
  // for SIGABRT, which is 6.
  EXPECT_EQ(Computer::own().start("keeper").wait(), 128u + SIGABRT);
}

}  // namespace
