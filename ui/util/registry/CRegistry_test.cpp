/*
 * Exercises CRegistry against the registry of the test computer: what it throws, how keys go to
 * files and back, and where the short names of printer and model keys lead. TestKey prepares keys
 * and reads them back by their full paths, independently of the class under test. The last test
 * starts a second program that gives up its rights and prints its results, which are compared as
 * one line of text.
 */
#include "ui/util/registry/CRegistry.h"

#include <gtest/gtest.h>

#include <fstream>

#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "ui/util/options/PlayedOptions.h"
#include "ui/util/options/QnlProduct.h"
#include "ui/util/registry/GuiLogFixture.h"

namespace kiv {
namespace {

/// The code of the exception; 0 without one.
template <class Call>
LONG codeOf(Call call) {
  try {
    call();
    return ERROR_SUCCESS;
  } catch (CRegistryException* failure) {
    EXPECT_EQ(failure->ReportError(MB_OK, 0), 0);
    // Copied first, because Delete() destroys the exception.
    LONG code = failure->m_lResult;
    failure->Delete();
    return code;
  }
}

TEST(Registry, ThrowsWhatIsRefused) {
  CRegistry key;
  DWORD disposition = 0;
  key.Create(disposition, HKEY_CURRENT_USER, "Software\\Windows", 0, KEY_ALL_ACCESS, nullptr);
  EXPECT_EQ(disposition, REG_CREATED_NEW_KEY);
  BYTE data[4];
  DWORD size = sizeof data, type = 0;
  EXPECT_EQ(codeOf([&] { key.Read(data, &size, &type, "Sound"); }), ERROR_FILE_NOT_FOUND);
  // With its ending zero the text takes 6 bytes and data has room for 4, so the next Read throws
  // ERROR_MORE_DATA.
  key.Write("Sound", reinterpret_cast<const BYTE*>("12345"), 6, REG_SZ);
  EXPECT_EQ(codeOf([&] { key.Read(data, &size, &type, "Sound"); }), ERROR_MORE_DATA);
  EXPECT_EQ(key.GetLastError(), ERROR_MORE_DATA);
  EXPECT_EQ(codeOf([&] { key.Remove("Nothing"); }), ERROR_FILE_NOT_FOUND);

  char name[20];
  DWORD length = sizeof name;
  EXPECT_TRUE(key.EnumValue(0, name, &length, nullptr, nullptr, nullptr));
  EXPECT_STREQ(name, "Sound");
  EXPECT_FALSE(key.EnumValue(1, name, &length, nullptr, nullptr, nullptr));
  EXPECT_FALSE(key.EnumKey(0, name, &length, nullptr, nullptr, nullptr));
  key.DeleteValue("Sound");
  // Open closes the current key before it tries the new one, so a refusal leaves the object
  // without a key.
  EXPECT_FALSE(key.Open(HKEY_CURRENT_USER, "Software\\Nothing", 0, KEY_READ));
  EXPECT_EQ(codeOf([&] { key.Write("Sound", data, 0, REG_SZ); }), ERROR_INVALID_HANDLE) << "it was closed";
}

TEST(KeyFiles, BringKeysBack) {
  TestKey root("Software\\Windows");
  TestKey("Wide\\Deep", root).set("Sound", "on");
  // The length is given because the text would otherwise end at the zero in its middle. The value
  // has no name, which makes it the key's default value.
  TestKey("Wide", root).set("", std::string("\x01\0\x02", 3), REG_BINARY);
  // A key without values or sub-keys has to survive the way through the file as well.
  TestKey("Empty", root);
  CRegistry key(HKEY_LOCAL_MACHINE, "Software\\Windows", 0, KEY_ALL_ACCESS);
  key.SaveKey("C:\\windows.key", nullptr);
  EXPECT_EQ(codeOf([&] { key.SaveKey("C:\\windows.key", nullptr); }), ERROR_FILE_EXISTS);

  // Two changes after the saving: one value differs and one key is new. Restoring must put "on"
  // back and remove "Later".
  TestKey("Wide\\Deep", root).set("Sound", "off");
  TestKey("Later", root).set("Sound", "on");
  key.RestoreKey("C:\\windows.key", 0);
  EXPECT_EQ(root.keys(), (std::vector<std::string>{"Empty", "Wide"}));
  EXPECT_EQ(TestKey("Wide\\Deep", root).get("Sound"), "on");
  EXPECT_EQ(TestKey("Wide", root).get(""), std::string("\x01\0\x02", 3));

  auto& computer = platform::Computer::own();
  const std::string whole = computer.read("C:\\windows.key");
  // One missing byte at the end is enough for the file to be refused.
  std::ofstream(computer.file("C:\\damaged.key")) << whole.substr(0, whole.size() - 1);
  EXPECT_EQ(codeOf([&] { key.RestoreKey("C:\\damaged.key", 0); }), ERROR_INVALID_DATA);
  // LoadKey has already created "Hive" when the file turns out to be damaged, and must remove it
  // again. The count below stays at 2, "Empty" and "Wide".
  EXPECT_EQ(codeOf([&] { key.LoadKey("Hive", "C:\\damaged.key"); }), ERROR_INVALID_DATA);
  EXPECT_EQ(root.keys().size(), 2u) << "nothing has changed";

  key.LoadKey("Hive", "C:\\windows.key");
  // Changes the loaded copy, not the original under "Wide". UnloadKey writes it to the file, so
  // restoring that file afterwards brings "loud" to the original.
  TestKey("Hive\\Wide\\Deep", root).set("Sound", "loud");
  key.UnloadKey("Hive");
  EXPECT_EQ(root.keys().size(), 2u);
  key.RestoreKey("C:\\windows.key", 0);
  EXPECT_EQ(TestKey("Wide\\Deep", root).get("Sound"), "loud");
  // The first unloading has removed the note of this sub-key, so the second finds nothing to
  // unload.
  EXPECT_EQ(codeOf([&] { key.UnloadKey("Hive"); }), ERROR_INVALID_PARAMETER);
}

void addPrinters(const char* keys) {
  // "Office" knows the name it was installed with and "Store" does not. The length 5 includes the
  // ending zero, as is usual for registry text.
  TestKey(std::string(keys) + "\\Office\\PrinterDriverData")
      .set("OriginalFriendlyName", std::string("OFN1", 5));
  TestKey(std::string(keys) + "\\Store\\PrinterDriverData");
}

void expectKey(const char* printer, DWORD mode, const char* subKey, HKEY root, const char* path) {
  CRegistry key;
  key.SetFriendlyName(printer);
  key.InitMode(mode);
  DWORD disposition = 0;
  // The null root makes CRegistry work out the place from printer and mode. The value written
  // there is then looked for under the full path, and Open must find the same place again.
  key.Create(disposition, nullptr, subKey, 0, KEY_ALL_ACCESS, nullptr);
  key.Write("Found", reinterpret_cast<const BYTE*>(""), 1, REG_SZ);
  EXPECT_EQ(TestKey(path, root).values().back(), "Found") << path;
  EXPECT_TRUE(key.Open(nullptr, subKey, 0, KEY_READ));
}

TEST(PrinterKeys, BelongToThePrinterAsItWasInstalled) {
  // The path of a model key contains names that come from the options, so these have to be loaded
  // first.
  const auto options = PlayedOptions().load();
  addPrinters("SYSTEM\\CurrentControlSet\\Control\\Print\\Printers");
  const char* machine = "Software\\VornInkJet\\";
  // With an original name the keys lie under "OFN1" instead of "Office". "TSA" goes below "GUI",
  // but "PrinterDriverData" does not.
  expectKey("Office", CRegistry::kPrinter, "TSA", HKEY_LOCAL_MACHINE,
            "Software\\VornInkJet\\IJPrtSettings\\OFN1\\GUI\\TSA");
  expectKey("Office", CRegistry::kPrinter, "PrinterDriverData", HKEY_LOCAL_MACHINE,
            "Software\\VornInkJet\\IJPrtSettings\\OFN1\\PrinterDriverData");
  // Without an original name the key belongs to the current user, and here even
  // "PrinterDriverData" lies below "GUI".
  expectKey("Store", CRegistry::kPrinter, "PrinterDriverData", HKEY_CURRENT_USER,
            "Printers\\Store\\GUI\\PrinterDriverData");
  expectKey("", CRegistry::kModel, "AIO", HKEY_LOCAL_MACHINE, "Software\\VornInkJet\\X100 Series\\AIO");
  EXPECT_EQ(TestKey(machine).keys(), (std::vector<std::string>{"IJPrtSettings", "X100 Series"}));
}

TEST(PrinterKeysOn98, LieBesideThePrinter) {
  const auto options = PlayedOptions().load();
  addPrinters("System\\CurrentControlSet\\control\\Print\\Printers");
  // Here "Office" stays in the path although it has an original name.
  expectKey("Office", CRegistry::kPrinter, "WVT", HKEY_LOCAL_MACHINE,
            "System\\CurrentControlSet\\control\\Print\\Printers\\Office\\GUI\\WVT");
  expectKey("Office", CRegistry::kPrinter, "PrinterDriverData", HKEY_LOCAL_MACHINE,
            "System\\CurrentControlSet\\control\\Print\\Printers\\Office\\PrinterDriverData");
  EXPECT_EQ(CRegistry::GetOSVer(), CRegistry::kWin98);
  EXPECT_EQ(CRegistry::GetOSPlatform(), CRegistry::kWin9xFamily);
}

TEST(SystemVersionOn2000, HasANumberOfItsOwn) {
  EXPECT_EQ(CRegistry::GetOSVer(), CRegistry::kWin2000);
  EXPECT_EQ(CRegistry::GetOSPlatform(), CRegistry::kNtFamily);
}

TEST_PROGRAM(ordinary_user) {
  becomeOrdinaryUser();
  // This process needs the library for itself; what the starting test has loaded does not count
  // here.
  const OutsideLibrary options("vrkawvtr.dll");
  CSpy spy;
  CRegistry key;
  printf("%s %d%d", QnlProduct().getText("IDO_MODEL").GetString(), spy.isOn(),
         key.Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\QUENLOR", 0, KEY_ALL_ACCESS));
  key.InitMode(CRegistry::kModel);
  printf("%d", key.Open(nullptr, "AIO", 0, KEY_ALL_ACCESS));
  try {
    DWORD disposition;
    key.Create(disposition, HKEY_LOCAL_MACHINE, "SOFTWARE\\Mine", 0, KEY_ALL_ACCESS, nullptr);
  } catch (CRegistryException* refused) {
    printf(" %d", refused->m_lResult);
    refused->Delete();
  }
  return 0;
}

class OrdinaryUser : public GuiLogFixture {};
TEST_F(OrdinaryUser, HasOptionsAndTheKeysOfTheWindowsButNoLog) {
  // Without the right to change to an ordinary user there is nothing to compare.
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP();
  const auto options = PlayedOptions().load();
  CRegistry key;
  key.InitMode(CRegistry::kModel);
  DWORD disposition;
  // Made with the rights of the test itself. Create opens new keys to everyone, which lets the
  // ordinary user open this one with full access.
  key.Create(disposition, nullptr, "AIO", 0, KEY_ALL_ACCESS, nullptr);
  auto program = platform::Computer::own().start("ordinary_user");
  EXPECT_EQ(program.wait(), 0u);
  // Read from the left: the model, the log off (0), the machine's key refused (0), the model's key
  // opened (1), and code 5, ERROR_ACCESS_DENIED, for the new key under HKEY_LOCAL_MACHINE.
  EXPECT_EQ(program.output(), "X100 Series 001 5");
}

}  // namespace
}  // namespace kiv
