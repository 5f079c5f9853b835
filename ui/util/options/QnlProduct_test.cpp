/*
 * Checks look-ups from the outside: PlayedOptions puts a settings library in place, a QnlProduct
 * is asked, and the answer is compared, in several tests along with the lines that the look-up
 * leaves in the log. The object that load() returns must live as long as the look-ups, since the
 * library goes with it. readLog() hands over what was logged since it was last called. Other tests
 * compare the delivered libraries with the table and let threads read at once.
 */
#include "ui/util/options/QnlProduct.h"

#include <gmock/gmock.h>

#include <fstream>

#include "framework/threads/Thread.h"
#include "ui/util/options/PlayedOptions.h"
#include "ui/util/registry/GuiLogFixture.h"

namespace kiv {
namespace {

class Options : public GuiLogFixture {
protected:
  static constexpr char kConfig[] = "played_config.dll";

  // Put in place before the body of the test runs, so that IDO_CONFIG_DLL can name it.
  Options() { platform::Computer::own().install(kConfig, kConfig); }
};

TEST_F(Options, CanBeOverriddenByTheComputer) {
  // An option ending in _OVERRIDE holds the number of an item in the configuration library.
  // IDO_PRINTSTYLE_OVERRIDE is 3 and item 3 holds 5, so IDO_PRINTSTYLE reads 5 instead of the 2 in
  // the settings library.
  const auto options = PlayedOptions()
                           .set("IDO_CONFIG_DLL", kConfig)
                           .set("IDO_LEGALNOTICEFILE", "~MFG~ ~MODEL~, ~MODEL~")
                           .set("IDO_MFG_OVERRIDE", 1)
                           .set("IDO_MODEL_OVERRIDE", 2)
                           .set("IDO_PRINTSTYLE_OVERRIDE", 3)
                           .set("IDO_MIN_SEPARATORLINELENGTH_OVERRIDE", 4)
                           .set("IDO_NULLSTRING_OVERRIDE", 5)
                           .set("IDO_SUPPORT_E2E_OVERRIDE", 9)
                           .load();
  QnlProduct product;
  CString text = "before";
  // The first ~MODEL~ is filled in and the second stays as it is. Both names come from overrides:
  // item 1 is "Vorn" and item 2 "X100 Series".
  EXPECT_EQ(product.GetSetting("IDO_LEGALNOTICEFILE", text), "Vorn X100 Series, ~MODEL~");
  EXPECT_EQ(text, "Vorn X100 Series, ~MODEL~");
  DWORD number = 7;
  EXPECT_EQ(product.GetSetting("IDO_PRINTSTYLE", number), 5u);
  EXPECT_EQ(number, 5u);
  // Item 4 holds 0xFFFFFFFF, which is also SystemConfigDLL::kFailure. It therefore counts as a
  // failure, and the settings library's own 20 stands.
  EXPECT_EQ(product.getNumber("IDO_MIN_SEPARATORLINELENGTH"), 20u);
  EXPECT_EQ(readLog(), R"((char)Override---->IDO_MODEL_OVERRIDE---->2
(char)Override---->IDO_MFG_OVERRIDE---->1
(char)WVTR DLL---->IDO_LEGALNOTICEFILE---->Vorn X100 Series, ~MODEL~
(char)Override---->IDO_PRINTSTYLE_OVERRIDE---->3
(char)CFG DLL---->IDO_PRINTSTYLE---->5
(char)Override---->IDO_MIN_SEPARATORLINELENGTH_OVERRIDE---->4
(char)GetItemData returned ERROR_SYSCONFIGDLL_FAILURE
(char)WVTR DLL---->IDO_MIN_SEPARATORLINELENGTH---->20
)");
  // Item 5 has 299 characters, while GetItemData takes 256 at most.
  EXPECT_EQ(product.getText("IDO_NULLSTRING"), "NULL");  // there is no room for the override
  // The configuration library has no item 9, so the settings library's 1 stands.
  EXPECT_TRUE(product.CompareSetting("IDO_SUPPORT_E2E", 1));
}

TEST_F(Options, AreNeutralWhereSomethingIsMissing) {
  {
    const auto options = PlayedOptions()
                             .set("IDO_PRINTSTYLE_OVERRIDE", 3)
                             .set("IDO_SHORT", "")
                             .setData("IDO_UNENDED", "12")
                             .remove("IDO_CONFIG_DLL")
                             .load();
    QnlProduct product;
    // The override names item 3, but without IDO_CONFIG_DLL there is no library to ask.
    EXPECT_EQ(product.getNumber("IDO_PRINTSTYLE"), 2u);
    EXPECT_THAT(readLog(), testing::HasSubstr("(char)!Warning! IDO_CONFIG_DLL => Setting not found\n"));
    EXPECT_EQ(product.getText("IDO_NOTHING"), "ERROR");
    EXPECT_EQ(product.getNumber("IDO_NOTHING"), 0u);
    EXPECT_FALSE(product.CompareSetting("IDO_NOTHING", 1));
    EXPECT_EQ(product.getNumber("IDO_SHORT"), 0u);
    EXPECT_EQ(product.getText("IDO_UNENDED"), "12");
    // The bytes '1' (0x31) and '2' (0x32) lie lowest first and the missing upper ones count as
    // zero, which gives 0x3231.
    EXPECT_EQ(product.getNumber("IDO_UNENDED"), 0x3231u);
  }
  // Drops what the block above has logged, because the pattern below must match the whole log.
  readLog();
  QnlProduct product;  // now without any settings library
  EXPECT_EQ(product.getText("IDO_MODEL"), "ERROR");
  EXPECT_THAT(
      readLog(),
      testing::MatchesRegex(
          "\\(char\\)ERROR:\n\\(char\\).*vrkawvtr.dll\n\\(char\\)WVTR DLL---->IDO_MODEL---->ERROR\n"));
}

TEST_F(Options, OfThePreloadFileComeFirst) {
  const auto options = PlayedOptions()
                           .set("IDO_DEFAULTSTRING", "fade")
                           .set("IDO_DEFAULT_BLACKCART_OVERRIDE", 3)
                           .set("IDO_CONFIG_DLL", kConfig)
                           .load();
  QnlProduct product;
  // There is no preload file yet, so this is item 3 of the configuration library. Further down the
  // same option reads 0x30: the file goes before the override.
  EXPECT_EQ(product.getNumber("IDO_DEFAULT_BLACKCART"), 5u);
  // The file's text is read as hexadecimal, so "1F" is 0x1F. What is no usable number leaves the
  // answer at 80: zero, trailing text as in "50 ml", or nine digits, which exceed a DWORD. "fade"
  // would be valid hexadecimal, but here it is also the text of IDO_DEFAULTSTRING.
  for (auto [value, cartridge] : std::initializer_list<std::pair<const char*, DWORD>>{{"1F", 0x1F},
                                                                                      {"", 80},
                                                                                      {"0", 80},
                                                                                      {"Default", 80},
                                                                                      {"fade", 80},
                                                                                      {"50 ml", 80},
                                                                                      {"123456789", 80}}) {
    // The stream is a temporary, so the file is written and closed before the look-up below. Each
    // round replaces the file of the last one.
    std::ofstream(platform::Computer::own().file("C:\\WINDOWS\\system32\\vrkaplc.ini"))
        << "[plc_section_name]\r\npreload_key_defineinstalledcart1=" << value
        << "\r\npreload_key_defineinstalledcart2=30\r\n";
    EXPECT_EQ(product.getNumber("IDO_DEFAULT_COLORCART"), cartridge) << value;
  }
  EXPECT_EQ(product.getNumber("IDO_DEFAULT_BLACKCART"), 0x30u);
  // Left behind, the file would go before the library in later look-ups on this computer.
  std::filesystem::remove(platform::Computer::own().file("C:\\WINDOWS\\system32\\vrkaplc.ini"));
}

TEST(DeliveredOptions, AreThoseOfTheTable) {
  auto& computer = platform::Computer::own();
  for (auto [file, profile] :
       {std::pair("wvtr.dll", PlayedOptions::kHome), {"wvtr_office.dll", PlayedOptions::kOffice}}) {
    computer.install(file, file);
    // Keeps the module loaded while its handle and the pointers into its resources are used.
    const OutsideLibrary library(file);
    HMODULE module = GetModuleHandleA(file);
    const PlayedOptions played(profile);
    EXPECT_GT(played.options().size(), 340u);
    for (auto& [name, data] : played.options()) {
      HRSRC resource = FindResourceA(module, name.c_str(), RT_RCDATA);
      ASSERT_TRUE(resource) << name << " in " << file;
      // The size is passed along, so that zeros within the data and at its end are compared too.
      EXPECT_EQ(std::string(static_cast<const char*>(LockResource(LoadResource(module, resource))),
                            SizeofResource(module, resource)),
                data)
          << name << " in " << file;
    }
    EXPECT_EQ(FindResourceA(module, "IDO_MFG_OVERRIDE", RT_RCDATA) != nullptr,
              profile == PlayedOptions::kOffice);
    char language[20];
    EXPECT_EQ(LoadStringA(module, 8003, language, sizeof language), 7);
  }
}

void expectTranslations(const char* path) {
  {
    // This library has to be gone before the next one is loaded: SettingsLibrary takes a module of
    // that name that the process has already.
    const auto options = PlayedOptions().load();
    QnlProduct product;
    EXPECT_EQ(product.getText("IDO_TSA_EXECUTABLENAME_PATH"), path);
    EXPECT_EQ(product.getNumber("IDO_DEBUGMSG"), 0u);
  }
  const auto options = PlayedOptions().set("IDO_FEATURE_OFF", 1).load();
  EXPECT_EQ(QnlProduct().getNumber("IDO_DEBUGMSG"), 1u);
}
TEST(OptionsOn98, DependOnTheSystem) {
  expectTranslations("");
}
TEST(OptionsOnNt4, DependOnTheSystem) {
  expectTranslations("spool\\drivers\\w32x86\\2\\");
}
TEST(OptionsNow, DependOnTheSystem) {
  expectTranslations("spool\\drivers\\w32x86\\3\\");
}

TEST_F(Options, MayBeReadBySeveralThreads) {
  const auto options = PlayedOptions().load();
  // Four threads share this object and so compete for its first find(). The fifth makes a new
  // reader in each round, which takes and releases the library again and again.
  QnlProduct product;
  auto readCommonOne = [&](ThreadRun&) -> DWORD {
    for (int round = 0; round < 200; ++round)
      EXPECT_EQ(product.getText("IDO_PRINTER_MODEL"), "Vorn X100 Series");
    return 0;
  };
  std::vector<std::unique_ptr<Thread>> readers;
  for (int i = 0; i < 4; ++i) readers.push_back(std::make_unique<Thread>(readCommonOne));
  readers.push_back(std::make_unique<Thread>([](ThreadRun&) -> DWORD {
    for (int round = 0; round < 200; ++round) EXPECT_EQ(QnlProduct().getNumber("IDO_PRINTSTYLE"), 2u);
    return 0;
  }));
  for (auto& reader : readers) reader->launch();
  // Nothing but the destruction of the threads stands between their launch and the reading of the
  // log.
  readers.clear();
  EXPECT_THAT(readLog(), testing::HasSubstr("(char)WVTR DLL---->IDO_PRINTSTYLE---->2\n"));
}

}  // namespace
}  // namespace kiv
