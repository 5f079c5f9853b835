// What people and programs get from the driver, without a document: printers that are set up, their abilities and settings.

#include <compstui.h>
#include <prsht.h>
#include <winddiui.h>

#include <algorithm>
#include <cstring>

#include "driver/settings/PrinterData.h"
#include "platform/computer/Bytes.h"
#include "platform/computer/Desk.h"
#include "tests/kit/keepPicture.h"
#include "ui/driver/DriverFixture.h"
#include "ui/driver/strings/resource.h"

namespace kiv {
namespace {

using platform::bytesOf;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr char kProduct[] = PRODUCT_NAME;

/// At home.
class Driver : public DriverFixture {
protected:
  static int ask(WORD question, void* output = nullptr) {
    return DeviceCapabilitiesW(u"Office", nullptr, question, static_cast<LPWSTR>(output), nullptr);
  }
  template <class Value>
  static std::vector<Value> list(WORD question) {
    std::vector<Value> all(static_cast<size_t>(ask(question)));
    EXPECT_EQ(ask(question, all.data()), static_cast<int>(all.size()));
    return all;
  }
  /// What becomes of a program's wishes.
  static DriverDevMode merge(DEVMODEW& wishes) {
    const Printer printer;
    DriverDevMode merged{};
    WCHAR name[] = u"Office";
    EXPECT_EQ(
        DocumentPropertiesW(nullptr, printer.handle, name, &merged.general, &wishes, DM_COPY | DM_MODIFY), 1);
    return merged;
  }
  static std::string bytes(const DriverDevMode& record, size_t at, size_t size) {
    return {reinterpret_cast<const char*>(&record) + at, size};
  }
};

TEST_F(Driver, SaysWhatThePrinterCanDo) {
  const auto papers = list<WORD>(DC_PAPERS);
  ASSERT_EQ(papers.size(), 45u);
  EXPECT_THAT(std::vector(papers.begin(), papers.begin() + 5), ElementsAre(1, 5, 6, 13, 9));
  const auto sizes = list<POINT>(DC_PAPERSIZE);
  constexpr struct {
    WORD paper;
    LONG width, length;
  } kSizes[] = {{1, 2159, 2794}, {9, 2100, 2970}, {287, 2160, 2770}, {256, 2159, 2794}};
  for (const auto& [paper, width, length] : kSizes) {
    const POINT size = sizes[static_cast<size_t>(std::ranges::find(papers, paper) - papers.begin())];
    EXPECT_EQ(std::pair(size.x, size.y), std::pair(width, length)) << paper;
  }
  EXPECT_THAT(list<WORD>(DC_BINS), ElementsAre(1, 4));
  std::vector<LONG> resolutions;
  for (const POINT& dots : list<POINT>(DC_ENUMRESOLUTIONS)) resolutions.push_back(dots.x);
  EXPECT_THAT(resolutions, ElementsAre(300, 600, 1200, 2400));
  constexpr std::pair<WORD, int> kNumbers[] = {
      {DC_MINEXTENT, 0x04F602F8}, {DC_MAXEXTENT, 0x10E00870}, {DC_COPIES, 99},     {DC_DUPLEX, 1},
      {DC_PRINTRATEPPM, 17},      {DC_TRUETYPE, 0},           {DC_VERSION, 0x401}, {DC_SIZE, 220}};
  for (const auto& [question, answer] : kNumbers) EXPECT_EQ(ask(question), answer) << question;
  const std::string said = spool("capabilities Office");
  EXPECT_THAT(said, HasSubstr("paper       Letter 8.5 x 11 in               215.9 x 279.4 mm\n"));
  EXPECT_THAT(said, HasSubstr("tray        Tray 1\ntray        Tray 2\nresolution  300 dpi\n"));
}

TEST_F(Driver, TakesAProgramsWishesAsFarAsThePrinterCan) {
  DEVMODEW wishes{};
  wishes.dmSpecVersion = 0x401;
  wishes.dmSize = sizeof wishes;
  wishes.dmFields = 0x0200170F;
  wishes.dmOrientation = DMORIENT_LANDSCAPE;
  wishes.dmPaperSize = 256;
  wishes.dmPaperWidth = 1000;
  wishes.dmPaperLength = 1500;
  wishes.dmCopies = 150;
  wishes.dmDefaultSource = 4;
  wishes.dmPrintQuality = 1200;
  wishes.dmDuplex = 2;
  wishes.dmMediaType = 257;
  const DriverDevMode merged = merge(wishes);
  EXPECT_EQ(bytes(merged, 76, 20), bytesOf("02 00 00 01 DC 05 E8 03 00 00 63 00 04 00 B0 04 02 00 02 00"));
  EXPECT_EQ(merged.general.dmMediaType, 1u) << "that tray has no sensor";
  EXPECT_EQ(bytes(merged, 492, 8), bytesOf("EC 06 00 00 9D 04 00 00"));
  EXPECT_EQ(bytes(merged, 860, 4), bytesOf("FD FF B0 04"));
  const PageGeometry& page = merged.geometry;
  EXPECT_THAT((std::vector<LONG>{page.paperWidth, page.paperLength, page.width, page.length, page.left,
                                 page.top, page.bottomMargin, page.reserved, page.isEnvelope,
                                 static_cast<LONG>(page.categories), page.paperId}),
              ElementsAre(7088, 4724, 6408, 4122, 80, 301, 80, 0, 0, 0x08000000, 4370));
}

// Its records come from programs and from other users, and name files that the spooler writes.
TEST_F(Driver, BelievesNobodysRecordWhereItsFilesLie) {
  constexpr struct {
    const char* model;
    LONG grayscale;
  } kCases[] = {{kProduct, 1}, {"Vorn X200 Series", 0}};
  for (const auto& [model, grayscale] : kCases) {
    DriverDevMode strange = settings();
    strange.general.dmCopies = 4;
    strange.preferences.dmGrayscale = 1;
    strange.mostCopies = 5;
    std::strcpy(strange.usageFile, "..\\..\\x.ini");
    std::strcpy(strange.modelName, model);
    const DriverDevMode merged = merge(strange.general);
    EXPECT_EQ(merged.general.dmCopies, 4) << model;
    EXPECT_EQ(merged.preferences.dmGrayscale, grayscale) << model;
    EXPECT_EQ(textOf(merged.usageFile), PRODUCT_USAGE_FILE) << model;
    EXPECT_EQ(merged.mostCopies, 99) << model;
    EXPECT_EQ(textOf(merged.modelName), kProduct) << model;
  }
}

// ---- windows --------------------------------------------------------------------------------------------

TEST_F(Driver, KeepsWhatAPersonPrefers) {
  platform::Desk desk;
  auto prefer = [&](const std::string& copies, int button) {
    platform::Program program = computer().start("spool preferences Office");
    desk.window("Office").type(5025, copies).click(button);
    EXPECT_EQ(program.wait(), 0u);
    return program.output();
  };
  EXPECT_EQ(prefer("3", IDOK), "saved\n");
  const DriverDevMode saved = settings();
  EXPECT_EQ(saved.general.dmCopies, 3);
  EXPECT_EQ(saved.preferences.dmCopies, 3);
  EXPECT_STREQ(saved.preferences.dmPrinterFriendlyName, "Office");
  EXPECT_EQ(prefer("5", IDCANCEL), "unchanged\n");
  EXPECT_EQ(bytes(settings(), 0, sizeof saved), bytes(saved, 0, sizeof saved));
}

TEST_F(Driver, NamesPapersWhileItsWindowIsOpen) {
  platform::Desk desk;
  const Printer printer;
  DriverDevMode changed = settings();
  auto end = desk.run([&] {
    WCHAR name[] = u"Office";
    return DocumentPropertiesW(nullptr, printer.handle, name, &changed.general, nullptr, DM_PROMPT | DM_COPY);
  });
  platform::DeskWindow window = desk.window("Office");
  auto askOften = [] {
    int good = 0;
    for (int time = 0; time < 200; ++time) {
      std::u16string names(45 * 64, u'x');
      good += ask(DC_PAPERNAMES, names.data()) == 45 && names.starts_with(u"Letter 8.5 x 11 in\0");
    }
    return good;
  };
  auto one = desk.run(askOften), other = desk.run(askOften);
  window.type(5025, "7");
  EXPECT_EQ(one.get(), 200);
  EXPECT_EQ(other.get(), 200);
  window.click(IDOK);
  EXPECT_EQ(end.get(), IDOK);
  EXPECT_EQ(changed.general.dmCopies, 7);
}

TEST_F(Driver, GoesOnWithoutPreferences) {
  deliver("modules/strn.dll", "vr__prp.dll");  // a library without their functions
  constexpr char kSentence[] = "Can not find function.  Using defaults.  Error: 127";
  platform::Desk desk;
  std::u16string names(45 * 64, u'x');
  auto count = desk.run([&] { return ask(DC_PAPERNAMES, names.data()); });
  EXPECT_EQ(desk.window(kSentence).message(), kSentence);
  desk.window(kSentence).click(IDOK);
  EXPECT_EQ(count.get(), 45);
  EXPECT_EQ(names, std::u16string(45 * 64, u'\0'));

  platform::Program program = computer().start("spool preferences Office");
  desk.window(kSentence).click(IDOK);
  desk.window("Office Properties").click(IDOK);
  EXPECT_EQ(program.wait(), 0u);
  EXPECT_EQ(program.output(), "unchanged\n");
}

/// A program's own page, and the driver's behind it.
LONG CALLBACK showBehindAnother(PROPSHEETUI_INFO* sheet, LPARAM parameter) {
  if (sheet->Reason == PROPSHEETUI_REASON_GET_INFO_HEADER) {
    static WCHAR title[] = u"Both";
    reinterpret_cast<PROPSHEETUI_INFO_HEADER*>(parameter)->pTitle = title;
  }
  if (sheet->Reason != PROPSHEETUI_REASON_INIT) return 1;
  PROPSHEETPAGEA page{};
  page.dwSize = sizeof page;
  page.dwFlags = PSP_USETITLE;
  page.hInstance = GetModuleHandleA("vr__strn.dll");
  page.pszTemplate = MAKEINTRESOURCEA(IDD_DEVICE);
  page.pszTitle = "First";
  page.pfnDlgProc = [](HWND, UINT, WPARAM, LPARAM) -> INT_PTR { return FALSE; };
  sheet->pfnComPropSheet(sheet->hComPropSheet, CPSFUNC_ADD_HPROPSHEETPAGE,
                         reinterpret_cast<LPARAM>(CreatePropertySheetPageA(&page)), 0);
  const FARPROC driver = GetProcAddress(GetModuleHandleA("vr__ui5c.dll"), "DrvDocumentPropertySheets");
  return sheet->pfnComPropSheet(sheet->hComPropSheet, CPSFUNC_ADD_PFNPROPSHEETUI,
                                reinterpret_cast<LPARAM>(driver), parameter) != 0;
}

TEST_F(Driver, SumsTheSettingsUpBehindAnotherPage) {
  DriverDevMode wishes = settings(), changed{};
  wishes.general.dmPaperSize = DMPAPER_A4;
  wishes.general.dmOrientation = DMORIENT_LANDSCAPE;
  wishes.general.dmDuplex = 2;
  wishes.general.dmPrintQuality = -4;
  wishes.general.dmColor = DMCOLOR_MONOCHROME;
  wishes.general.dmMediaType = 3;
  wishes.general.dmCollate = 0;
  wishes.preferences.dmJFOption = 1;
  wishes.preferences.dmNupPages = 4;

  const HMODULE driver = LoadLibraryA((std::string(kFolder) + "vr__ui5c.dll").c_str());
  ASSERT_TRUE(driver);
  {
    platform::Desk desk;
    const Printer printer;
    WCHAR name[] = u"Office";
    DOCUMENTPROPERTYHEADER header{
        sizeof header,      0, printer.handle, name, &wishes.general, &changed.general, sizeof changed,
        DM_COPY | DM_PROMPT};
    auto end = desk.run([&] {
      DWORD result;
      return CommonPropertySheetUIW(nullptr, showBehindAnother, reinterpret_cast<LPARAM>(&header), &result);
    });
    platform::DeskWindow sheet = desk.window("Both");
    sheet.key("Ctrl+Tab");
    constexpr std::pair<int, const char*> kTexts[] = {
        {IDC_QUALITY, "Photo"},         {IDC_COLLATION, "Off"},        {IDC_MEDIA, "Glossy paper"},
        {IDC_ORIENTATION, "Landscape"}, {IDC_LAYOUT, "Several pages"}, {IDC_DUPLEX, "Long edge"}};
    for (const auto& [control, text] : kTexts) EXPECT_EQ(sheet.text(control), text);
    keepPicture(sheet, "driver-summary");
    sheet.click(IDC_CHANGE);
    desk.window("Office").type(5025, "6").click(IDOK);
    sheet.click(IDOK);
    EXPECT_EQ(end.get(), 1);
  }
  EXPECT_EQ(changed.general.dmCopies, 6);
  FreeLibrary(driver);
  EXPECT_FALSE(GetModuleHandleA("vr__ui5c.dll"));
}

TEST_F(Driver, ShowsWhatThePrinterHas) {
  platform::Desk desk;
  platform::Program program = computer().start("spool properties Office");
  platform::DeskWindow sheet = desk.window("Office Properties");
  EXPECT_EQ(sheet.flaws(), "");
  EXPECT_EQ(sheet.text(IDC_DEVICE_MODEL), kProduct);
  EXPECT_EQ(sheet.text(IDC_DEVICE_PORT), "USB001");
  EXPECT_EQ(sheet.text(IDC_DEVICE_COPIES), "99");
  keepPicture(sheet, "driver-properties");
  sheet.key("Escape");
  EXPECT_EQ(program.wait(), 0u) << program.output();
}

// ---- printers come and go -------------------------------------------------------------------------------

class OfficeDriver : public DriverFixture {
protected:
  OfficeDriver() : DriverFixture("pcfg_office") {}

  static DWORD number(const std::string& path, const char* name) {
    DWORD value = 0;
    if (registryKeyExists(path, HKEY_LOCAL_MACHINE)) RegistryKey(path).getValue(name, value);
    return value;
  }
  static std::string counted(const char* port, const char* key) {
    char text[64];
    GetPrivateProfileStringA((std::string(kProduct) + ", " + port).c_str(), key, "", text, sizeof text,
                             PRODUCT_USAGE_FILE);
    return text;
  }
  static std::string data(const char* name, const std::u16string& printer = u"Office") {
    const Printer opened(printer);
    const auto found = readPrinterData(opened.handle, name);
    return found ? found->text() : "";
  }
};

TEST_F(OfficeDriver, SetsPrintersUp) {
  const std::string base = "Software\\VornInkJet\\";
  constexpr std::pair<const char*, const char*> kData[] = {{"Printer Prefix", "vr__"},
                                                           {"WVTX TITLE", "vr__WVTX - "},
                                                           {"RLQX PATH", "vr__RLQX.EXE"},
                                                           {"OriginalFriendlyName", "OFN1"},
                                                           {"EDF PATH", "QENEDF.DLL"}};
  for (const auto& [name, text] : kData) EXPECT_EQ(data(name), text);
  const std::string printer = "SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\Office";
  EXPECT_EQ(number(printer, "Attributes"), 0x800u);
  std::string processor;
  RegistryKey(printer).getValue("Print Processor", processor);
  EXPECT_EQ(processor, std::string(kProduct) + " Print Processor");
  EXPECT_TRUE(registryKeyExists(base + "IjPrtSettings\\OFN1", HKEY_LOCAL_MACHINE));
  EXPECT_EQ(number(base + kProduct, "Edge Detect"), 1u);
  EXPECT_EQ(number(std::string("SOFTWARE\\VORN\\SUPPLIES\\") + kProduct, "LowInkWarning"), 25u);

  for (const std::string& line :
       {std::string("vr__RLQX.EXE /F=Office /T=400"), std::string("wavs.exe -d -o ") + kFolder,
        std::string("qnsupmon.exe INSTALL")}) {
    int look = 0;  // nobody waits for them
    while (computer().read("C:\\started.txt").find(kFolder + line) == std::string::npos && ++look < 3000)
      Sleep(10);
    EXPECT_LT(look, 3000) << line;
  }
  const std::string menu = "C:\\Documents and Settings\\All Users\\Start Menu\\Programs\\Vorn Printers\\";
  const std::filesystem::directory_iterator links(computer().file(menu + kProduct));
  EXPECT_EQ(std::distance(begin(links), end(links)), 4);

  constexpr std::pair<const char*, const char*> kCounted[] = {
      {"MJV", "5"}, {"MNV", "1"}, {"BN", "2600"}, {"PL", "2"}, {"NU", "1"}, {"INFO", "Service Pack 2"}};
  for (const auto& [key, value] : kCounted) EXPECT_EQ(counted("USB001", key), value) << key;

  EXPECT_EQ(add("Cellar", "USB002"), "");
  EXPECT_EQ(data("OriginalFriendlyName", u"Cellar"), "OFN11");
  EXPECT_EQ(spool("driver add \"" PRODUCT_NAME "\" vr__dr5c.dll vr__ui5c.dll"), "");
  EXPECT_EQ(counted("USB001", "NU") + counted("USB002", "NU"), "22");

  RegistryKey run("Software\\Microsoft\\Windows\\CurrentVersion\\Run", true);
  run.setValue("vr__ZUNO", std::string("x"));
  EXPECT_EQ(spool("printer delete Cellar"), "");
  EXPECT_NE(run.getValueType("vr__ZUNO"), 0u);
  EXPECT_EQ(spool("printer delete Office"), "");
  EXPECT_EQ(run.getValueType("vr__ZUNO"), 0u);
}

// A file that another program deletes has no second name in that list.
TEST_F(OfficeDriver, WaitsForARestartOnlyWithItsOwnFiles) {
  const std::string once = "SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\RunOnce";
  RegistryKey session("SYSTEM\\CurrentControlSet\\Control\\Session Manager", true);
  constexpr char kPending[] = "\\??\\C:\\old.tmp\0\0\\??\\C:\\new.tmp\0\\??\\C:\\b.dll";
  const std::string pending(kPending, sizeof kPending);
  auto addWith = [&](const std::string& names) {
    const std::string all = names + '\0';
    RegSetValueExA(session.getHandle(), "PendingFileRenameOperations", 0, REG_MULTI_SZ,
                   reinterpret_cast<const BYTE*>(all.data()), static_cast<DWORD>(all.size()));
    EXPECT_EQ(add("Cellar", "USB002"), "");
    EXPECT_EQ(spool("printer delete Cellar"), "");
    std::string command;
    if (registryKeyExists(once, HKEY_LOCAL_MACHINE)) RegistryKey(once).getValue("QenInstall", command);
    return command;
  };
  EXPECT_EQ(addWith(pending), "");
  EXPECT_EQ(addWith(pending + "\\??\\" + kFolder + "vr__prp.dll" + '\0'),
            std::string(kFolder) + "qengo.exe vr__RLQX.EXE /F=Cellar /T=400");
  session.deleteValue("PendingFileRenameOperations");
}

}  // namespace
}  // namespace kiv
