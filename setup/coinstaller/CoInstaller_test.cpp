/*
 * Plays installations and removals of a printer against the delivered co-installer and checks what
 * remains: shortcuts in the Start menu, a registry mark and the trace file. The fixture writes two
 * INF files: the device's own, which names the other in NlsFile, and the one that describes the
 * shortcuts. The tests let the pnp program call Tulcoin.dll and then read the computer's drives,
 * but for the last, which loads the library and calls its entry directly.
 */
#include <gmock/gmock.h>
#include <setupapi.h>
#include <shlobj.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "framework/base/StringBuilder.h"
#include "framework/libraries/ComInitialize.h"
#include "framework/settings/RegistryKey.h"
#include "platform/computer/Computer.h"

using platform::Computer;
using testing::HasSubstr;
using testing::Not;

namespace kiv {
namespace {

const std::string kPrograms = "C:\\Documents and Settings\\All Users\\Start Menu\\Programs\\";
const std::string kVersion = "[Version]\nSignature=\"$CHICAGO$\"\n";
constexpr char kMark[] = "Software\\VornStart";
constexpr char kSwitch[] = "Software\\{9F5FBC24-EFE2-4f90-B498-EC0FB7D47D15}";
constexpr char kDevice[] = "USB\\VID_12AB&PID_3456\\AB12";

// One is a good shortcut, Two lacks the program in CmdLine and must give none, and Three names
// another folder by number. The install and uninstall sections are for the system, which sets and
// deletes Done and deletes the links.
const std::string kShortcuts = kVersion + R"([DefaultInstall]
AddReg=Mark
ProfileItems=One,Two,Three
[DefaultUnInstall]
DelReg=Mark
DelFiles=Links
[DestinationDirs]
Links=16407,"Vorn 580"
[Mark]
HKLM,Software\VornStart,Done,,1
[Links]
Status.lnk
Odd.lnk
[One]
Name=Status
SubDir="Vorn 580"
CmdLine=16422,Vendor,tool.exe
[Two]
Name=Short
SubDir="Vorn 580"
CmdLine=16422,Vendor
[Three]
Name=Odd
SubDir="Vorn 580"
CmdLine=5,Vendor,tool.exe
)";

/// Installs and removes a printer with the delivered programs.
struct CoInstallerStory : testing::Test {
  CoInstallerStory() {
    computer().install("Tulcoin.dll", "Tulcoin.dll");
    RegistryKey(kMark, true);
    write("C:\\WINDOWS\\inf\\vr580.inf", kVersion + "NlsFile=C:\\WINDOWS\\inf\\vrstart.inf\n");
    write("C:\\WINDOWS\\inf\\vrstart.inf", kShortcuts);
  }

  static Computer& computer() { return Computer::own(); }
  static void write(const std::string& path, const std::string& text) {
    auto file = computer().file(path);
    create_directories(file.parent_path());
    std::ofstream(file) << text;
  }
  static std::string read(const std::string& path) { return computer().read(path); }
  static bool isThere(const std::string& path) { return exists(computer().file(path)); }

  static platform::Program plug() {
    // The product number matches the PID in kDevice. Returning before the device is plugged in
    // would let the co-installer find it not connected.
    auto device = computer().start("allinone --pid 3456");
    device.waitForOutput("plugged into port");
    return device;
  }
  /// What pnp tells.
  static std::string pnp(const std::string& order, const std::string& options = "",
                         const std::string& device = kDevice) {
    auto program = computer().start("pnp " + options + ' ' + order + " C:\\WINDOWS\\inf\\vr580.inf " +
                                    device + " Tulcoin.dll");
    EXPECT_EQ(program.wait(), 0u);
    return program.output();
  }

  static std::string done() {
    std::string done;
    RegistryKey(kMark).getValue("Done", done);
    return done;
  }
  /// The system does its part on its own.
  template <class Condition>
  static void waitUntil(Condition condition) {
    constexpr DWORD kLongest = 60000;
    // The unsigned difference stays right when the tick count wraps. A timeout leaves only this
    // function, so the test goes on after it.
    for (DWORD start = GetTickCount(); !condition(); Sleep(1)) ASSERT_LT(GetTickCount() - start, kLongest);
  }

  static std::string targetOf(const std::string& shortcut) {
    CoInitialize(nullptr);
    void* object = nullptr;
    CoCreateInstance(CLSID_ShellLink, nullptr, CLSCTX_INPROC_SERVER, IID_IShellLinkA, &object);
    ComPointer link(static_cast<IShellLinkA*>(object));
    link->QueryInterface(IID_IPersistFile, &object);
    ComPointer file(static_cast<IPersistFile*>(object));
    char path[MAX_PATH] = "";
    if (SUCCEEDED(file->Load(toWideString(kPrograms + shortcut).c_str(), 0)))
      link->GetPath(path, sizeof path, nullptr, 0);
    return path;
  }

  // An installation calls the co-installer twice. Without PostProcessing it answers 0xE0000226,
  // ERROR_DI_POSTPROCESSING_REQUIRED, to be called again; the second call does the work.
  const std::string kBothAnswers =
      "the co-installer answers 0xE0000226\nthe co-installer answers 0x00000000\n";
};

}  // namespace

TEST_F(CoInstallerStory, ShortcutsComeAndGoWithThePrinter) {
  auto device = plug();
  EXPECT_EQ(pnp("install", "-LOG=2"), kBothAnswers);
  EXPECT_EQ(targetOf("Vorn 580\\Status.lnk"), "C:\\Program Files\\Vendor\\tool.exe");
  EXPECT_EQ(targetOf("Vorn 580\\Odd.lnk"), kPrograms + "Vendor\\tool.exe");
  EXPECT_FALSE(isThere(kPrograms + "Vorn 580\\Short.lnk"));
  // The mark is set by a RUNDLL32 process, which may still be running when pnp has ended.
  waitUntil([] { return done() == "1"; });

  std::string trace = read("C:\\pnp.csv");
  // The trace prints the first answer as a signed number: 0xE0000226 is -536870362. Three sections
  // are counted although Two yields no shortcut.
  for (const char* message :
       {"CoInstaller() returning -536870362 - EXIT", "Total 3 section to proceed",
        "Calling Command: RUNDLL32.EXE SETUPAPI.DLL,InstallHinfSection DefaultInstall 132 "
        "C:\\WINDOWS\\inf\\vrstart.inf",
        "Not enough data to create shortcut. It should be three parameters in CmdLine key"})
    EXPECT_THAT(trace, HasSubstr(std::string(",\"") + message + "\",\"0000000000:\"\r\n"));
  EXPECT_THAT(
      trace.substr(0, trace.find("\r\n")),
      testing::ContainsRegex("^[0-9]{9},0x[0-9a-f]{8},CoInstaller\\.cpp\\([0-9]+\\),\"CoInstaller\\("));
  EXPECT_THAT(trace, Not(HasSubstr("getField"))) << "that is level 3";

  // Installing again must not bring back a link that was deleted by hand. The first trace is kept
  // whole as pnp.000.
  remove(computer().file(kPrograms + "Vorn 580\\Odd.lnk"));
  EXPECT_EQ(pnp("install", "-log=0"), kBothAnswers);
  EXPECT_FALSE(isThere(kPrograms + "Vorn 580\\Odd.lnk")) << "somebody has removed it";
  EXPECT_EQ(read("C:\\pnp.000"), trace);

  // Removal must work with the device gone, as only the installation asks whether it is connected.
  device.kill();
  EXPECT_EQ(pnp("remove"), "the co-installer answers 0x00000000\n");
  waitUntil([] { return !isThere(kPrograms + "Vorn 580\\Status.lnk") && done().empty(); });
}

TEST_F(CoInstallerStory, ShortcutsAreMadeAlsoWhenTheInstallationFailed) {
  auto device = plug();
  // PostProcessing alone decides whether the co-installer goes to work; it does not ask for the
  // result of the installation. With no log option and no registry switch there is no trace file.
  EXPECT_EQ(pnp("install", "--fail 2"), kBothAnswers);
  EXPECT_TRUE(isThere(kPrograms + "Vorn 580\\Status.lnk"));
  EXPECT_FALSE(isThere("C:\\pnp.csv"));
}

TEST_F(CoInstallerStory, WithoutDeviceOrShortcutFileThereAreNone) {
  RegistryKey(kSwitch, true).setValue("Log", DWORD{2});
  auto installs = [](const std::string& message, const std::string& id = kDevice) {
    auto older = computer().file("C:\\pnp.csv");
    std::filesystem::remove(older);
    pnp("install", "", id);
    EXPECT_THAT(read("C:\\pnp.csv"), HasSubstr(message));
    EXPECT_FALSE(isThere(kPrograms + "Vorn 580"));
  };
  installs("\"Device USB\\VID_12AB&PID_3456 in not connected\"");
  RegistryKey("SYSTEM\\CurrentControlSet\\Enum\\Root\\VORN\\0000", true);
  installs("\"Device ROOT\\VORN in not connected\"", "ROOT\\VORN\\0000");

  auto device = plug();
  const char* const kInvalid = "\"getShortCutFile couldn't validate ShortCut INF\"";
  // No entry, a name without its folder, and a path to no file. The second is refused though a
  // vrstart.inf stands in the inf folder.
  for (auto [entry, message] : {std::pair{"", "\"getShortCutFile couldn't get value from INF\""},
                                {"NlsFile=vrstart.inf", kInvalid},
                                {"NlsFile=C:\\none.inf", kInvalid}}) {
    write("C:\\WINDOWS\\inf\\vr580.inf", kVersion + entry);
    installs(message);
  }
}

TEST_F(CoInstallerStory, ShortcutsStayInTheProgramsFolder) {
  // One and Two try to climb out of the folder by SubDir and by Name, Four has a path of over 300
  // characters, and None has no section. Three alone may give a link; its folder is written out
  // instead of numbered.
  write("C:\\WINDOWS\\inf\\vrstart.inf", kVersion + R"([DefaultInstall]
ProfileItems=One,Two,Three,Four,None
[One]
Name=Up
SubDir=..
CmdLine=10,a,b
[Two]
Name=a\..\..\..\Up
SubDir=Vorn
CmdLine=10,a,b
[Three]
Name=Deep
SubDir=Vorn\Deep
CmdLine=C:\Tools,Vendor,tool.exe
[Four]
Name=Long
SubDir=Vorn
CmdLine=10,a,)" + std::string(300, 'x'));
  auto device = plug();
  EXPECT_EQ(pnp("install"), kBothAnswers);
  EXPECT_EQ(targetOf("Vorn\\Deep\\Deep.lnk"), "C:\\Tools\\Vendor\\tool.exe");
  // Counts on all drives, so a link that landed outside the folder is found too.
  int links = 0;
  for (auto& file : std::filesystem::recursive_directory_iterator(computer().root() / "drives"))
    links += file.path().extension() == ".lnk";
  EXPECT_EQ(links, 1);
}

TEST_F(CoInstallerStory, OtherStepsAndMissingRecordsAreOnlyTraced) {
  HMODULE module = LoadLibraryA("Tulcoin.dll");
  auto call = reinterpret_cast<DWORD (*)(DI_FUNCTION, HDEVINFO, PSP_DEVINFO_DATA, PCOINSTALLER_CONTEXT_DATA)>(
      GetProcAddress(module, "CoInstaller"));
  // PostProcessing is TRUE, so the second call gets as far as looking for the hardware id of no
  // device; the answer must still be 0.
  COINSTALLER_CONTEXT_DATA context{TRUE, 0, nullptr};
  EXPECT_EQ(call(DIF_SELECTDEVICE, nullptr, nullptr, nullptr), 0u);
  EXPECT_EQ(call(DIF_INSTALLDEVICE, nullptr, nullptr, &context), 0u);
  EXPECT_EQ(call(DIF_REMOVE, nullptr, nullptr, nullptr), 0u);
  FreeLibrary(module);
  EXPECT_FALSE(GetModuleHandleA("Tulcoin.dll"));
}

}  // namespace kiv
