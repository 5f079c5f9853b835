// A printer is added to a computer that has just got its driver, and sets up all that belongs to it.

#include <winspool.h>

#include "driver/settings/PrinterData.h"
#include "platform/computer/Desk.h"
#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

using testing::AnyOf;
using testing::HasSubstr;
using testing::Not;

constexpr char kModel[] = PRODUCT_NAME;
// Both folders end with a backslash, so that a file's name can follow directly. This one is where
// the programs are expected to be started from, and where the constructor puts them.
constexpr char kFolder[] = "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\";
constexpr char kMenu[] =
    "C:\\Documents and Settings\\All Users\\Start Menu\\Programs\\Vorn Printers\\" PRODUCT_NAME "\\";

/// Nobody may be asked anything: a box would wait for an answer, and so would the command that has led to it.
class PrinterSetup : public PrintStory {
protected:
  // Goes back to a computer without the printer and its port monitor, so that each story adds them
  // itself.
  PrinterSetup() {
    installProduct({"driver", "windows", "office"});
    // One small program takes the place of three, under their names. What they are started with is
    // read later from C:\started.txt.
    for (const char* program : {"vr__rlqx.exe", "wavs.exe", "qnsupmon.exe"})
      computer().deliver("programs/noted.exe", std::string("spool/drivers/w32x86/3/") + program);
    RegistryKey user("Control Panel\\International", true, HKEY_CURRENT_USER);
    user.setValue("iCountry", std::string("1"));
    user.setValue("Locale", std::string("00000409"));
    // The first story begins by looking for the monitor in vain, which needs both of these.
    run("spool printer delete Office");
    run("VR__duze.exe -deletemonitor");
  }

  // Answers what the command has printed; the stories take an empty text for success.
  static std::string addDriver() {
    return spool("driver add \"" PRODUCT_NAME "\" vr__dr5c.dll vr__ui5c.dll");
  }
  static std::string add(const std::string& printer, const std::string& port) {
    return spool("printer add " + printer + " --port " + port +
                 " --monitor \"" PRODUCT_PORT_MONITOR "\" --driver \"" PRODUCT_NAME "\"");
  }

  // A missing key answers 0 and is not opened. The stories expect numbers above 0, so they notice
  // when it is absent.
  static DWORD number(const std::string& path, const char* name) {
    DWORD value = 0;
    if (registryKeyExists(path, HKEY_LOCAL_MACHINE)) RegistryKey(path).getValue(name, value);
    return value;
  }
  // The name is taken by value because OpenPrinterW wants a pointer to characters that may be
  // changed. A printer that cannot be opened and data that is not there answer words of their own,
  // which differ from the expected texts.
  static std::string data(const char* name, std::u16string printer = u"Office") {
    HANDLE opened;
    if (!OpenPrinterW(printer.data(), &opened, nullptr)) return "no printer";
    const auto found = readPrinterData(opened, name);
    ClosePrinter(opened);
    // A number is put together from its two lowest bytes, the lowest first: 2 and 1 give 2 + 256 *
    // 1 = 258, as CommandSet has it. The casts keep bytes above 127 from counting as negative.
    return found ? found->type == REG_DWORD ? std::to_string(static_cast<BYTE>(found->bytes[0]) +
                                                             256 * static_cast<BYTE>(found->bytes[1]))
                                            : found->text()
                 : "nothing";
  }
  // The counters have a section for each model and port, such as "Vorn X100 Series, USB001". A
  // missing key answers an empty text.
  static std::string counted(const char* port, const char* key) {
    char text[64];
    GetPrivateProfileStringA((std::string(kModel) + ", " + port).c_str(), key, "", text, sizeof text,
                             PRODUCT_USAGE_FILE);
    return text;
  }
  // Month, day and the last two digits of the year: the fifth of March 2031 is 03/05/31.
  static std::string today() {
    SYSTEMTIME now;
    GetLocalTime(&now);
    char text[16];
    snprintf(text, sizeof text, "%02u/%02u/%02u", now.wMonth, now.wDay, now.wYear % 100U);
    return text;
  }

  platform::Desk desk_;
};

TEST_F(PrinterSetup, MakesAPrinterReadyToUse) {
  // Without this look, finding the monitor afterwards would not show that adding the printer has
  // brought it.
  EXPECT_THAT(spool("monitors"), Not(HasSubstr(PRODUCT_PORT_MONITOR)));
  // Taken before anything is installed, for the dates that are compared below.
  const std::string before = today();
  EXPECT_EQ(addDriver(), "");
  EXPECT_EQ(add("Office", "USB001"), "");
  EXPECT_THAT(spool("monitors"), HasSubstr(PRODUCT_PORT_MONITOR));

  constexpr std::pair<const char*, const char*> kData[] = {
      {"Printer Prefix", "vr__"},       {"WVTX TITLE", "vr__WVTX - "}, {"RLQX PATH", "vr__RLQX.EXE"},
      {"OriginalFriendlyName", "OFN1"}, {"EDF PATH", "QENEDF.DLL"},    {"CommandSet", "258"}};
  for (const auto& [name, text] : kData) EXPECT_EQ(data(name), text) << name;
  const std::string printer = "SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\Office";
  const std::pair<const char*, std::string> kTexts[] = {
      {"Print Processor", std::string(kModel) + " Print Processor"}, {"Datatype", "QEMF"}};
  for (const auto& [name, text] : kTexts) {
    std::string found;
    RegistryKey(printer).getValue(name, found);
    EXPECT_EQ(found, text);
  }
  // Type 0 means that there is no such value; what is in it does not matter here.
  EXPECT_NE(RegistryKey(printer).getValueType("Color Profiles"), 0u);
  WCHAR name[16];
  // Counted in characters, with room for the closing zero: "Office" needs 7.
  DWORD size = std::size(name);
  EXPECT_TRUE(GetDefaultPrinterW(name, &size));
  EXPECT_EQ(std::u16string(name), u"Office");

  const std::string base = PRODUCT_REGISTRY "\\",
                    supplies = "SOFTWARE\\VORN\\SUPPLIES\\" + std::string(kModel);
  EXPECT_TRUE(registryKeyExists(base + "IjPrtSettings\\OFN1", HKEY_LOCAL_MACHINE));
  // Attributes are compared as a whole, so one more bit would fail as well as a missing one.
  const std::tuple<std::string, const char*, DWORD> kNumbers[] = {{printer, "Attributes", 0x800},
                                                                  {base + kModel, "Edge Detect", 1},
                                                                  {supplies, "LowInkAlert", 10},
                                                                  {supplies, "LowInkWarning", 25},
                                                                  {supplies, "LowInkWarning2", 15}};
  for (const auto& [path, value, expected] : kNumbers) EXPECT_EQ(number(path, value), expected) << value;

  const std::filesystem::directory_iterator links(computer().file(kMenu));
  EXPECT_EQ(std::distance(begin(links), end(links)), 4);
  // Its length stands before it.
  EXPECT_THAT(computer().read(std::string(kMenu) + "Vorn Solution Center.lnk"),
              HasSubstr(std::string("\x1A\0", 2) + "/M=Vorn X100 Series /T=100"));

  const std::pair<const char*, const char*> kCounted[] = {
      {"MJV", "5"}, {"MNV", "1"}, {"BN", "2600"}, {"PL", "2"}, {"NU", "1"}, {"INFO", "Service Pack 2"}};
  for (const auto& [key, value] : kCounted) EXPECT_EQ(counted("USB001", key), value) << key;
  // The story may run over midnight: a date written before it equals the first day, one written
  // after it the second.
  for (const char* key : {"ST", "LT"}) EXPECT_THAT(counted("USB001", key), AnyOf(before, today())) << key;

  // Nobody waits for these.
  auto started = [] { return computer().read("C:\\started.txt"); };
  // The programs run beside the command that adds the printer, so they may write their lines after
  // it has ended. Three line ends mean that all three have done so; their order is left open, and
  // each line is looked for by itself.
  desk_.until([&] { return std::ranges::count(started(), '\n') >= 3; });
  for (const std::string& line :
       {std::string("vr__RLQX.EXE /F=Office /T=400"), std::string("wavs.exe -d -o ") + kFolder,
        std::string("qnsupmon.exe INSTALL")})
    EXPECT_THAT(started(), HasSubstr(kFolder + line));
}

TEST_F(PrinterSetup, KeepsPrintersApart) {
  EXPECT_EQ(addDriver(), "");
  EXPECT_EQ(add("Office", "USB001"), "");
  EXPECT_EQ(add("Cellar", "USB002"), "");
  // The first printer has OFN1, which also names its key under IjPrtSettings. A second one needs
  // another name, or both would share that key.
  EXPECT_EQ(data("OriginalFriendlyName", u"Cellar"), "OFN11");
  EXPECT_EQ(addDriver(), "");
  // Two texts side by side, not a sum: the counter of each port stands at 2. After one printer and
  // one installation the first story finds 1.
  EXPECT_EQ(counted("USB001", "NU") + counted("USB002", "NU"), "22");

  // Put there by hand, to see when it is cleared away: it has to outlive Cellar, as Office is
  // still there, and go with the last printer.
  RegistryKey run("Software\\Microsoft\\Windows\\CurrentVersion\\Run", true);
  run.setValue("vr__ZUNO", std::string("x"));
  EXPECT_EQ(spool("printer delete Cellar"), "");
  EXPECT_NE(run.getValueType("vr__ZUNO"), 0u);
  EXPECT_EQ(spool("printer delete Office"), "");
  EXPECT_EQ(run.getValueType("vr__ZUNO"), 0u);
}

}  // namespace
}  // namespace kiv
