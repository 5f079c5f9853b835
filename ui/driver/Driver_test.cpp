// What people and programs get from the driver, without a document: printers that are set up, their abilities and
// settings.

#include <compstui.h>
#include <prsht.h>
#include <winddiui.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <set>

#include "driver/settings/PaperTable.h"
#include "driver/settings/PrinterData.h"
#include "framework/base/StringBuilder.h"
#include "platform/computer/Bytes.h"
#include "platform/computer/Desk.h"
#include "platform/devices/functions/PrintedPage.h"
#include "tests/kit/Pixels.h"
#include "tests/kit/documentSettings.h"
#include "tests/kit/keepPicture.h"
#include "ui/driver/DriverFixture.h"
#include "ui/driver/strings/resource.h"
#include "ui/prefs/resources/pictures.h"

namespace kiv {
namespace {

using platform::bytesOf;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr char kProduct[] = PRODUCT_NAME;
const int kPapers = static_cast<int>(Paper::all().size());

/// At home.
class Driver : public DriverFixture {
protected:
  // Without output the answer is a number or a count. With it, the room must suit the question,
  // since the cast hides what type the spooler writes there.
  static int ask(WORD question, void* output = nullptr) {
    return DeviceCapabilitiesW(u"Office", nullptr, question, static_cast<LPWSTR>(output), nullptr);
  }
  // Asks twice, for the count and then for the entries. Value has to be the type that the question
  // writes, such as WORD for DC_PAPERS and POINT for DC_PAPERSIZE, or the room is wrong. An answer
  // of -1 becomes a huge size, for which the vector throws.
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
    // The driver's private part is written behind the general one, so the room has to be a whole
    // DriverDevMode. Without a window, 1 (IDOK) means success.
    EXPECT_EQ(
        DocumentPropertiesW(nullptr, printer.handle, name, &merged.general, &wishes, DM_COPY | DM_MODIFY), 1);
    return merged;
  }
  // The record's raw bytes, for checks that also hold each field to its offset. The range has to
  // lie within the record.
  static std::string bytes(const DriverDevMode& record, size_t at, size_t size) {
    return {reinterpret_cast<const char*>(&record) + at, size};
  }
};

TEST_F(Driver, SaysWhatThePrinterCanDo) {
  const auto papers = list<WORD>(DC_PAPERS);
  ASSERT_EQ(papers.size(), Paper::all().size());
  EXPECT_THAT(std::vector(papers.begin(), papers.begin() + 5), ElementsAre(1, 5, 6, 13, 9));
  const auto sizes = list<POINT>(DC_PAPERSIZE);
  constexpr struct {
    WORD paper;
    LONG width, length;
  } kSizes[] = {{1, 2159, 2794}, {9, 2100, 2970}, {287, 2160, 2770}, {256, 2159, 2794}};
  for (const auto& [paper, width, length] : kSizes) {
    // Papers and sizes come in the same order, so a paper's place in one list finds its size in
    // the other. Sizes are in tenths of a millimetre: 2159 is the 215.9 mm that the command prints
    // below.
    const POINT size = sizes[static_cast<size_t>(std::ranges::find(papers, paper) - papers.begin())];
    EXPECT_EQ(std::pair(size.x, size.y), std::pair(width, length)) << paper;
  }
  EXPECT_THAT(list<WORD>(DC_BINS), ElementsAre(1, 4));
  std::vector<LONG> resolutions;
  for (const POINT& dots : list<POINT>(DC_ENUMRESOLUTIONS)) resolutions.push_back(dots.x);
  EXPECT_THAT(resolutions, ElementsAre(300, 600, 1200, 2400));
  // An extent has the width in its low word and the length in its high one: 0x02F8 and 0x04F6 are
  // 760 and 1270, or 76 x 127 mm; 0x0870 and 0x10E0 are 216 x 432 mm.
  constexpr std::pair<WORD, int> kNumbers[] = {
      {DC_MINEXTENT, 0x04F602F8}, {DC_MAXEXTENT, 0x10E00870}, {DC_COPIES, 99},     {DC_DUPLEX, 1},
      {DC_PRINTRATEPPM, 17},      {DC_TRUETYPE, 0},           {DC_VERSION, 0x401}, {DC_SIZE, 220}};
  for (const auto& [question, answer] : kNumbers) EXPECT_EQ(ask(question), answer) << question;
  const std::string said = spool("capabilities Office");
  EXPECT_THAT(said, HasSubstr("paper       Letter 8.5 x 11 in               215.9 x 279.4 mm\n"));
  EXPECT_THAT(said, HasSubstr("tray        Tray 1\ntray        Tray 2\nresolution  300 dpi\n"));
}

// Who takes the wrong one of two that look alike gets a banner.
TEST_F(Driver, NamesEachPaperOtherwise) {
  // DC_PAPERNAMES writes 64 characters for each paper, whatever the length of its name.
  std::vector<std::array<WCHAR, 64>> places(Paper::all().size());
  ASSERT_EQ(ask(DC_PAPERNAMES, places.data()), kPapers);
  std::set<std::u16string> names;
  for (const auto& place : places) {
    const std::u16string name = place.data();
    EXPECT_TRUE(names.insert(name).second) << toNarrowString(name);
    // dmFormName in a DEVMODEW has 32 characters with its terminator, so 31 is the longest name
    // that fits.
    EXPECT_LT(name.size(), 32u) << "cut off: " << toNarrowString(name);
  }
}

TEST_F(Driver, TakesAProgramsWishesAsFarAsThePrinterCan) {
  DEVMODEW wishes{};
  wishes.dmSpecVersion = 0x401;
  wishes.dmSize = sizeof wishes;
  // These are the bits of the fields set below and of no others. A field without its bit is no
  // wish.
  wishes.dmFields = 0x0200170F;
  wishes.dmOrientation = DMORIENT_LANDSCAPE;
  wishes.dmPaperSize = DMPAPER_USER;
  wishes.dmPaperWidth = 1000;
  wishes.dmPaperLength = 1500;
  wishes.dmCopies = 150;
  wishes.dmDefaultSource = LCDEVMODE::kByHand;
  wishes.dmPrintQuality = 1200;
  wishes.dmDuplex = DMDUP_VERTICAL;
  wishes.dmMediaType = LCDEVMODE::kDetectedPaper;
  const DriverDevMode merged = merge(wishes);
  // From dmOrientation to dmDuplex, two bytes each, low byte first: DC 05 is the length of 1500,
  // E8 03 the width of 1000. The 150 copies have become 63 00, which is 99, the most the printer
  // makes.
  EXPECT_EQ(bytes(merged, 76, 20), bytesOf("02 00 00 01 DC 05 E8 03 00 00 63 00 04 00 B0 04 02 00 02 00"));
  EXPECT_EQ(merged.general.dmMediaType, DWORD{LCDEVMODE::kPlainPaper}) << "that tray has no sensor";
  // Length and width in dots at 300 per inch: 150 mm / 25.4 * 300 is about 1771.7, rounded to 1772
  // or 0x06EC, and 100 mm gives 1181 or 0x049D.
  EXPECT_EQ(bytes(merged, 492, 8), bytesOf("EC 06 00 00 9D 04 00 00"));
  EXPECT_EQ(bytes(merged, 860, 4), bytesOf("FD FF B0 04"));
  const PageGeometry& page = merged.geometry;
  // The sheet lies on its side, so its width comes from the 150 mm. The dots are now 1200 per
  // inch, four times as many as above: 1772 * 4 = 7088 and 1181 * 4 = 4724.
  EXPECT_THAT((std::vector<LONG>{page.paperWidth, page.paperLength, page.width, page.length, page.left,
                                 page.top, page.bottomMargin, page.reserved, page.isEnvelope,
                                 static_cast<LONG>(page.categories), page.paperId}),
              ElementsAre(7088, 4724, 6408, 4122, 80, 301, 80, 0, 0, 0x08000000, 4370));
}

// Its records come from programs and from other users, and name files that the spooler writes.
TEST_F(Driver, BelievesNobodysRecordWhereItsFilesLie) {
  // The model's name decides over the private preferences: with the product's own, the grayscale
  // of 1 stays, with another it falls back to 0. Copies are in the public part and stay at 4 in
  // both cases. The file name, the limit of 5 copies and the model are replaced either way.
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

// ---- documents ----------------------------------------------------------------------------------------------

TEST_F(Driver, LeavesAProgramThatHasPrinted) {
  RegistryKey log("SOFTWARE\\QUENLOR", true);
  // Turns on the log that is read at the end. The value is deleted again below, so that later
  // tests run without it.
  log.setValue("GUILOG", DWORD{1});
  const HDC context = CreateDCW(nullptr, u"Office", nullptr, nullptr);
  ASSERT_TRUE(context) << GetLastError();
  // The open context keeps the library loaded. This is the counterpart of the check after
  // DeleteDC, which would prove nothing if the library had never been there.
  EXPECT_TRUE(GetModuleHandleA("vr__ui5c.dll"));
  DOCINFOW document{};
  document.cbSize = sizeof document;
  document.lpszDocName = u"letter";
  document.lpszOutput = u"C:\\letter.prn";
  EXPECT_GT(StartDocW(context, &document), 0);
  EXPECT_GT(StartPage(context), 0);
  EXPECT_GT(EndPage(context), 0);
  EXPECT_GT(EndDoc(context), 0);
  EXPECT_TRUE(DeleteDC(context));
  // GetModuleHandleA adds no reference, so the look itself does not keep the library. A reference
  // that the driver had left behind would show here.
  EXPECT_FALSE(GetModuleHandleA("vr__ui5c.dll"));
  log.deleteValue("GUILOG");
  // 5 is DOCUMENTEVENT_STARTDOC: the event of StartDocW has reached the library.
  EXPECT_THAT(computer().read("C:\\vrkagui.log"),
              HasSubstr("UI:EVENT:DrvDocumentEvent --entry esc = 5 [0x00000005]"));
}

// ---- what only the spooler asks -----------------------------------------------------------------------------

/// The driver's own functions, which have no commands.
class DriverLibrary {
public:
  // Holds one reference to the library for a scope. Tests that check whether it is unloaded have
  // to end that scope first.
  explicit DriverLibrary(const std::string& path) : module_(LoadLibraryA(path.c_str())) {
    EXPECT_TRUE(module_);
  }
  ~DriverLibrary() { FreeLibrary(module_); }
  DriverLibrary(const DriverLibrary&) = delete;

  // The caller states the signature, and nothing checks it against the export. The result is null
  // for an unknown name, and may be called only while this object lives.
  template <class Function>
  Function* find(const char* name) const {
    return reinterpret_cast<Function*>(GetProcAddress(module_, name));
  }

private:
  const HMODULE module_;
};

// Older programs have 128 characters for its path.
TEST_F(Driver, LoadsOnlyWhereItCanBeNamed) {
  // With "C:\WINDOWS\" (11), the folder's slash (1) and the file's name (12) the paths have 44 and
  // 144 characters, one on each side of the 128.
  for (const auto& [length, loads] : {std::pair{20u, true}, {120u, false}}) {
    const std::string folder = std::string(length, 'x') + "/";
    computer().deliver("modules/qnkaui5c.dll", "../" + folder + "vr__ui5c.dll");
    // Goes along in both cases, so that the length of the path is all that differs between them.
    computer().deliver("modules/strn.dll", "../" + folder + "vr__strn.dll");
    const HMODULE module = LoadLibraryA(("C:\\WINDOWS\\" + folder + "vr__ui5c.dll").c_str());
    EXPECT_EQ(module != nullptr, loads) << length;
    EXPECT_EQ(GetProcAddress(module, "DllInitialize") != nullptr, loads);
    if (module) FreeLibrary(module);
  }
}

TEST_F(Driver, SaysHowPagesLieOnTheirSheets) {
  const DriverLibrary library(std::string(kFolder) + "vr__ui5c.dll");
  auto* query = library.find<BOOL WINAPI(HANDLE, DEVMODEW*, DWORD, LPBYTE)>("DrvQueryJobAttributes");
  const Printer printer;
  DriverDevMode own = settings();
  own.general.dmCopies = 4;
  ATTRIBUTE_INFO_3 found;
  auto ask = [&](DEVMODEW* record, DWORD level = 3) {
    return query(printer.handle, record, level, reinterpret_cast<LPBYTE>(&found));
  };
  // The number of pages and the borders count only with layout 1: the first row also asks for 4
  // pages with borders, and gets 1 page without. Layout 2 gives a booklet with 1 page per side,
  // but in the last row the reversed order takes the place of BOOKLET_PRINT.
  constexpr struct {
    LONG layout, pages, borders, isReversed;
    DWORD pagesPerSide, border, order;
  } kCases[] = {{0, 4, 1, 0, 1, NO_BORDER_PRINT, NORMAL_PRINT},
                {1, 4, 1, 0, 4, BORDER_PRINT, NORMAL_PRINT},
                {1, 8, 0, 1, 8, NO_BORDER_PRINT, REVERSE_PRINT},
                {2, 4, 1, 0, 1, NO_BORDER_PRINT, BOOKLET_PRINT},
                {2, 4, 1, 1, 1, NO_BORDER_PRINT, REVERSE_PRINT}};
  for (const auto& row : kCases) {
    own.preferences.dmJFOption = row.layout;
    own.preferences.dmNupPages = row.pages;
    own.preferences.dmNupPageBorders = row.borders;
    own.preferences.dmPageOrder = row.isReversed;
    ASSERT_TRUE(ask(&own.general));
    EXPECT_THAT((std::array{found.dwJobNumberOfPagesPerSide, found.dwNupBorderFlags,
                            found.dwJobPageOrderFlags, found.dwJobNumberOfCopies, found.dwDrvNumberOfCopies}),
                ElementsAre(row.pagesPerSide, row.border, row.order, 4, 1));
  }
  EXPECT_FALSE(ask(&own.general, 2));
  // A record of the public part alone, which has none of the driver's settings behind it.
  DEVMODEW foreign{};
  foreign.dmSize = sizeof foreign;
  foreign.dmCopies = 9;
  EXPECT_TRUE(ask(&foreign));
  // found still held 4 copies from the rows above, so the 1 is a new answer. It is not the foreign
  // record's 9 either.
  EXPECT_EQ(found.dwJobNumberOfCopies, 1u) << "the printer's own";
}

TEST_F(Driver, IsRefreshedForPrintersThatAreThere) {
  const DriverLibrary library(std::string(kFolder) + "vr__ui5c.dll");
  auto* upgrade = library.find<DrvUpgradePrinterFunction>("DrvUpgradePrinter");
  WCHAR office[] = u"Office", nobody[] = u"Nobody";
  DRIVER_UPGRADE_INFO_1W info{office, nullptr};
  EXPECT_TRUE(upgrade(1, reinterpret_cast<LPBYTE>(&info)));
  info.pPrinterName = nobody;
  // An unknown printer, an unknown level and a missing record all end with the same error.
  for (const auto& [level, record] : {std::pair{1u, &info}, {2u, &info}, {1u, nullptr}}) {
    // Clears the error of the call before, which would otherwise pass for this one's.
    SetLastError(0);
    EXPECT_FALSE(upgrade(level, reinterpret_cast<LPBYTE>(record)));
    EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER);
  }
}

TEST_F(Driver, TranslatesItsSettingsForOlderPrograms) {
  const DriverLibrary library(std::string(kFolder) + "vr__ui5c.dll");
  auto* convert = library.find<DrvConvertDevModeFunction>("DrvConvertDevMode");
  // The size of a DEVMODEW of version 0x400, which ends before the two panning fields: 220 - 8.
  constexpr WORD kOldSize = 212;
  DriverDevMode own = settings();
  own.general.dmCopies = 3;
  DEVMODEW old{};
  old.dmSize = kOldSize;
  old.dmDriverVersion = 7;
  WCHAR name[] = u"Office";
  // One byte less than the old record claims for itself, which has to be refused.
  LONG size = kOldSize - 1;
  SetLastError(0);
  EXPECT_FALSE(convert(name, &own.general, &old, &size, CDM_CONVERT));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER);
  // There is room for 220 bytes, but size comes back as 212: the target's dmSize decides how much
  // is written.
  size = sizeof old;
  EXPECT_TRUE(convert(name, &own.general, &old, &size, CDM_CONVERT));
  EXPECT_EQ(size, kOldSize);
  EXPECT_EQ(old.dmCopies, 3);
  // The target keeps its own driver version and size; only the version of the format is set, to
  // the one that suits 212 bytes.
  EXPECT_THAT((std::array{old.dmSpecVersion, old.dmDriverVersion, old.dmSize}),
              ElementsAre(0x400, 7, kOldSize));

  DriverDevMode fresh{};
  size = sizeof fresh - 1;
  EXPECT_FALSE(convert(name, nullptr, &fresh.general, &size, CDM_DRIVER_DEFAULT));
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
  // The refusal has put the needed size into the variable, so the next call can pass it on as it
  // is and succeed.
  EXPECT_EQ(size, LONG{sizeof fresh});
  EXPECT_TRUE(convert(name, nullptr, &fresh.general, &size, CDM_DRIVER_DEFAULT));
  EXPECT_TRUE(IsDriverDevMode(fresh.general));
}

// ---- windows --------------------------------------------------------------------------------------------

TEST_F(Driver, KeepsWhatAPersonPrefers) {
  platform::Desk desk;
  // Opens the preferences in a program of their own, types into the field for copies, 5025, and
  // presses the button. The settings may be read only after wait, when the program has saved them
  // or not.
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
  EXPECT_EQ(getOwnSettings().general.dmCopies, 3) << "for the next document";
  EXPECT_EQ(prefer("5", IDCANCEL), "unchanged\n");
  // Compares the whole record, so that a cancelled window is caught changing any setting, not just
  // the copies.
  EXPECT_EQ(bytes(settings(), 0, sizeof saved), bytes(saved, 0, sizeof saved));
}

// Nobody has written down yet over which port the printer is reached.
TEST_F(Driver, OffersBothSidesFromTheStart) {
  platform::Desk desk;
  for (auto [printer, isOffered] : {std::pair{"Office", true}, {"Cellar", false}}) {
    // Cellar prints to a file and is added only for its own turn; the fixture's destructor deletes
    // it.
    if (!isOffered) {
      EXPECT_EQ(add(printer, "FILE:"), "");
    }
    platform::Program program = computer().start(std::string("spool preferences ") + printer);
    platform::DeskWindow window = desk.window(printer);
    // The tab is found by its place in the window, so a change to the window's arrangement has to
    // be followed here.
    window.clickAt(window.inside().x + 60, window.inside().y + 280);  // Print Layout
    EXPECT_EQ(window.isEnabled("Two-sided printing"), isOffered) << printer;
    window.click(IDCANCEL);
    program.wait();
  }
}

TEST_F(Driver, NamesPapersWhileItsWindowIsOpen) {
  platform::Desk desk;
  const Printer printer;
  DriverDevMode changed = settings();
  // DM_PROMPT keeps the call waiting until the window closes, so it runs on another thread. It
  // uses this test's locals by reference, and end.get() below has to come before they go.
  auto end = desk.run([&] {
    WCHAR name[] = u"Office";
    return DocumentPropertiesW(nullptr, printer.handle, name, &changed.general, nullptr, DM_PROMPT | DM_COPY);
  });
  platform::DeskWindow window = desk.window("Office");
  // Counts the rounds with a right answer. The names start as x each time, so a call that returns
  // the count but writes nothing is not taken for a good one.
  auto askOften = [] {
    int good = 0;
    for (int time = 0; time < 200; ++time) {
      std::u16string names(kPapers * 64, u'x');
      good += ask(DC_PAPERNAMES, names.data()) == kPapers && names.starts_with(u"Letter 8.5 x 11 in\0");
    }
    return good;
  };
  // Two threads ask at once while the window is open and being typed into. 200 from each means
  // that no round failed.
  auto one = desk.run(askOften), other = desk.run(askOften);
  window.type(5025, "7");
  EXPECT_EQ(one.get(), 200);
  EXPECT_EQ(other.get(), 200);
  window.click(IDOK);
  EXPECT_EQ(end.get(), IDOK);
  // The questions have not disturbed the window either: what was typed meanwhile arrives in the
  // record.
  EXPECT_EQ(changed.general.dmCopies, 7);
}

TEST_F(Driver, GoesOnWithoutPreferences) {
  deliver("modules/strn.dll", "vr__prp.dll");  // a library without their functions
  // 127 is ERROR_PROC_NOT_FOUND: the library loads, but lacks the function.
  constexpr char kSentence[] = "Can not find function.  Using defaults.  Error: 127";
  platform::Desk desk;
  std::u16string names(kPapers * 64, u'x');
  auto count = desk.run([&] { return ask(DC_PAPERNAMES, names.data()); });
  EXPECT_EQ(desk.window(kSentence).message(), kSentence);
  desk.window(kSentence).click(IDOK);
  EXPECT_EQ(count.get(), kPapers);
  // The count still comes, but all names are blank. Zeros in place of every x show that the whole
  // room was written.
  EXPECT_EQ(names, std::u16string(kPapers * 64, u'\0'));

  platform::Program program = computer().start("spool preferences Office");
  desk.window(kSentence).click(IDOK);
  // After the box, a window with another title takes the place of the preferences, and OK in it
  // changes nothing.
  desk.window("Office Properties").click(IDOK);
  EXPECT_EQ(program.wait(), 0u);
  EXPECT_EQ(program.output(), "unchanged\n");
}

// A question that one thread answers at leisure is none of the others' business.
TEST_F(Driver, LetsOthersGoOnWhileItsLibraryAsksSomething) {
  // Without this file the library puts up a box, and the first thread's question hangs on it.
  std::filesystem::remove(computer().file(std::string(kFolder) + "vrkbprpr.dll"));
  platform::Desk desk;
  // True for the full count with blank names, which is the answer on both threads, with the box
  // still open or closed.
  auto count = [] {
    std::u16string names(kPapers * 64, u'x');
    return ask(DC_PAPERNAMES, names.data()) == kPapers && names.find_first_not_of(u'\0') == names.npos;
  };
  auto asked = desk.run(count);
  platform::DeskWindow box = desk.window("ERROR");
  EXPECT_EQ(box.message(), "Prop Res DLL not loaded");
  auto other = desk.run(count);
  // The second thread gives up its wait by the computer's clock. The clock jumps a second for
  // every 10 ms of real time, so the test does not have to sit the wait out.
  while (other.wait_for(std::chrono::milliseconds(10)) != std::future_status::ready)
    computer().jumpClock(std::chrono::seconds(1));
  EXPECT_TRUE(other.get());
  // The box is still unanswered, so the other thread has finished without it.
  EXPECT_FALSE(box.isGone());
  box.click(IDOK);
  EXPECT_TRUE(asked.get());
}

/// Whether the driver's page shows that picture there, on its own ground where the picture is green.
void expectPicture(const platform::PrintedPage& sheet, const platform::Area& place, int number) {
  CBitmap picture;
  // The CBitmap owns the attached bitmap and deletes it at the end. The module has to be loaded in
  // this process already, since GetModuleHandleA does not load it.
  picture.Attach(LoadBitmapA(GetModuleHandleA("vr__prpb.dll"), MAKEINTRESOURCEA(number)));
  BITMAP size{};
  ASSERT_TRUE(GetObjectA(picture, sizeof size, &size)) << number;
  CDC memory;
  memory.CreateCompatibleDC(nullptr);
  CBitmap* before = memory.SelectObject(&picture);
  const Pixels expected(memory, size.bmWidth, size.bmHeight);
  // The bitmap leaves the context before both are destroyed; one that is still selected could not
  // be deleted.
  memory.SelectObject(before);
  int different = 0;
  for (int y = 0; y < size.bmHeight; ++y)
    for (int x = 0; x < size.bmWidth; ++x) {
      // Pure green marks the places where the window's ground shows through, so the colour of the
      // system's buttons is expected there.
      const COLORREF drawn = expected.at(x, y),
                     colour = drawn == RGB(0, 255, 0) ? GetSysColor(COLOR_BTNFACE) : drawn;
      // The picture begins 6 dots below the top of its control.
      const uint32_t dot = sheet.at(place.x + x, place.y + 6 + y);  // 0xRRGGBB
      // The sheet has red in the high byte and a COLORREF in the low one, so the bytes change
      // places: 0x112233 becomes RGB(0x11, 0x22, 0x33). RGB cuts each argument to its low byte.
      different += RGB(dot >> 16, dot >> 8, dot) != colour;
    }
  EXPECT_EQ(different, 0) << number;
}

/// A program's own page, and the driver's behind it.
LONG CALLBACK showBehindAnother(PROPSHEETUI_INFO* sheet, LPARAM parameter) {
  if (sheet->Reason == PROPSHEETUI_REASON_GET_INFO_HEADER) {
    // Static, because the sheet reads the title after this function has returned.
    static WCHAR title[] = u"Both";
    reinterpret_cast<PROPSHEETUI_INFO_HEADER*>(parameter)->pTitle = title;
  }
  // Pages are added only on the first call, for PROPSHEETUI_REASON_INIT. The other reasons need no
  // work here.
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
  // The driver's function is handed on with the same parameter, the DOCUMENTPROPERTYHEADER that
  // the test has filled. The library has to be loaded by then, as this only looks it up.
  const FARPROC driver = GetProcAddress(GetModuleHandleA("vr__ui5c.dll"), "DrvDocumentPropertySheets");
  return sheet->pfnComPropSheet(sheet->hComPropSheet, CPSFUNC_ADD_PFNPROPSHEETUI,
                                reinterpret_cast<LPARAM>(driver), parameter) != 0;
}

/// What the help programs have shown since the last look, once they have ended.
std::string shownHelp() {
  auto& computer = platform::Computer::own();
  // The driver starts these programs itself, so there is no handle to wait for, and they are
  // looked up by name among all processes.
  auto isOpen = [&] {
    return std::ranges::any_of(computer.getProcesses(),
                               [](auto& process) { return process.second == "winhlp32.exe"; });
  };
  while (isOpen()) Sleep(10);
  std::string lines = computer.read("C:\\help.txt");
  std::erase(lines, '\r');
  std::filesystem::remove(computer.file("C:\\help.txt"));
  return lines;
}

TEST_F(Driver, SumsTheSettingsUpBehindAnotherPage) {
  computer().deliver("programs/winhlp32.exe", "../winhlp32.exe");
  // The wishes go in through one record and come out in another, so that changed shows what the
  // window has returned.
  DriverDevMode wishes = settings(), changed{};
  wishes.general.dmPaperSize = DMPAPER_A4;
  wishes.general.dmOrientation = DMORIENT_LANDSCAPE;
  wishes.general.dmDuplex = DMDUP_VERTICAL;
  wishes.general.dmPrintQuality = LCDEVMODE::kBest;
  wishes.general.dmColor = DMCOLOR_MONOCHROME;
  wishes.general.dmMediaType = LCDEVMODE::kGlossyPaper;
  wishes.general.dmCollate = 0;
  wishes.preferences.dmJFOption = LCDEVMODE::kSeveralPages;
  wishes.preferences.dmNupPages = 4;

  // Loads the library before the sheet opens, because showBehindAnother only looks it up. This
  // reference is given back at the end, when no other may be left.
  const HMODULE driver = LoadLibraryA((std::string(kFolder) + "vr__ui5c.dll").c_str());
  ASSERT_TRUE(driver);
  {
    // The scope closes the printer and ends the desk before the library is released.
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
    // Turns from the program's page to the driver's, which was added second.
    sheet.key("Ctrl+Tab");
    constexpr std::pair<int, const char*> kTexts[] = {
        {IDC_QUALITY, "Photo"},         {IDC_COLLATION, "Off"},        {IDC_MEDIA, "Glossy paper"},
        {IDC_ORIENTATION, "Landscape"}, {IDC_LAYOUT, "Several pages"}, {IDC_DUPLEX, "At the side"},
        {IDC_PAPER, "A4 210 x 297 mm"}};
    for (const auto& [control, text] : kTexts) EXPECT_EQ(sheet.text(control), text);
    const auto file = computer().file("C:\\summary.png");
    sheet.picture(file);
    const auto shown = platform::PrintedPage::read(file);
    ASSERT_TRUE(shown);
    // Some pictures join several settings: best quality with monochrome gives the gray one, and
    // four pages, landscape and binding at the side give one picture together.
    for (const auto& [control, picture] : {std::pair{IDC_QUALITY_PICTURE, PIC_IS_BEST_IN_GRAY},
                                           {IDC_PAPER_PICTURE, 5180},
                                           {IDC_LAYOUT_PICTURE, PIC_IS_4_PAGES_LANDSCAPE_BOUND_AT_SIDE}})
      expectPicture(*shown, sheet.area(control), picture);
    keepPicture(sheet, "driver-summary");
    // This copy serves to look the topics up: a button may only ask for a number that the help
    // file has. The help itself is expected from the driver's folder.
    computer().deliver("files/vr__drv.hlp", "vr__drv.hlp");
    const std::string help = computer().read("C:\\WINDOWS\\system32\\vr__drv.hlp");
    for (const auto& [button, topic] : {std::pair{IDC_SUMMARY_HELP, 67}, {IDHELP, 68}}) {
      EXPECT_THAT(help, testing::HasSubstr(" [" + std::to_string(topic) + "]\r\n"));
      sheet.click(button);
      EXPECT_EQ(shownHelp(), "-n" + std::to_string(topic) + " -wmain2 " + kFolder + "vr__DRV.HLP\n");
    }
    // The button opens the preferences as a second window. Its OK hands the 6 copies back to the
    // sheet, and only the sheet's own OK passes them on to the caller.
    sheet.click(IDC_CHANGE);
    desk.window("Office").type(5025, "6").click(IDOK);
    sheet.click(IDOK);
    EXPECT_EQ(end.get(), 1);
  }
  EXPECT_EQ(changed.general.dmCopies, 6);
  FreeLibrary(driver);
  // Fails if the sheet or the driver has kept a reference beyond the one released above.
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
  // Closing without OK is no failure: the program still ends with 0.
  sheet.key("Escape");
  EXPECT_EQ(program.wait(), 0u) << program.output();
}

TEST_F(Driver, ShowsWhatThePrinterHasAlsoToOlderPrograms) {
  {
    // The inner scope releases the library, so that the check after it can tell whether showing
    // the window has left it loaded.
    const DriverLibrary library(std::string(kFolder) + "vr__ui5c.dll");
    auto* show = library.find<BOOL WINAPI(HWND, HANDLE)>("PrinterProperties");
    platform::Desk desk;
    const Printer printer;
    // The function returns only when its window is closed, so it runs beside the test.
    auto result = desk.run([&] { return show(nullptr, printer.handle); });
    platform::DeskWindow sheet = desk.window("Office Properties");
    EXPECT_EQ(sheet.text(IDC_DEVICE_DUPLEX), "Yes");
    sheet.key("Escape");
    EXPECT_TRUE(result.get());
    EXPECT_TRUE(readPrinterData(printer.handle, "WriteTest"))
        << "it has tried whether this person may change it";
  }
  EXPECT_FALSE(GetModuleHandleA("vr__ui5c.dll"));
}

// ---- printers come and go -------------------------------------------------------------------------------

class OfficeDriver : public DriverFixture {
protected:
  OfficeDriver() : DriverFixture("pcfg_office") {}
};

TEST_F(OfficeDriver, RefusesPrintersWhileItsUninstallationIsNotThrough) {
  RegistryKey once("SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\RunOnce", true);
  once.setValue("QuenlorUninstallRan", DWORD{1});
  platform::Desk desk;
  auto refused = desk.run([] {
    std::u16string name = u"Cellar", port = u"USB002", driver = toWideString(kProduct);
    PRINTER_INFO_2W printer{};
    printer.pPrinterName = name.data();
    printer.pPortName = port.data();
    printer.pDriverName = driver.data();
    // The last error belongs to the thread, so it is fetched where AddPrinterW has failed and
    // carried back as the result. 0 stands for success.
    return AddPrinterW(nullptr, 2, reinterpret_cast<LPBYTE>(&printer)) ? DWORD{0} : GetLastError();
  });
  EXPECT_THAT(desk.window("Restart Needed").message(),
              HasSubstr("Restart this computer, then add it again."));
  desk.window("Restart Needed").click(IDOK);
  constexpr DWORD kRestartNeeded = 3017;
  EXPECT_EQ(refused.get(), kRestartNeeded);
  // The refusal leaves no half-added printer in the list.
  EXPECT_EQ(spool("printers").find("Cellar"), std::string::npos);

  // The product's own installation has checked that, and shows its own windows.
  const std::string base = PRODUCT_REGISTRY "\\CustomInstall";
  // With this value set, the printer is added without a question, although the mark of the
  // uninstallation is still there.
  RegistryKey(base, true).setValue(kProduct, DWORD{3});
  EXPECT_EQ(add("Cellar", "USB002"), "");
  // Starts at 3, so that a value which cannot be read fails the check. The addition uses the
  // permission up by setting it to 0.
  DWORD left = 3;
  RegistryKey(base).getValue(kProduct, left);
  EXPECT_EQ(left, 0u);
  EXPECT_EQ(computer().read("C:\\started.txt").find("/F=Cellar"), std::string::npos);
  // The fixture does not clear this key, and a mark left there would stop the printers of later
  // tests.
  RegistryKey::recurseDeleteKey("SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\RunOnce", HKEY_LOCAL_MACHINE);
}

// A file that another program deletes has no second name in that list.
TEST_F(OfficeDriver, WaitsForARestartOnlyWithItsOwnFiles) {
  const std::string once = "SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\RunOnce",
                    status = "vr__RLQX.EXE /F=Cellar /T=400";
  RegistryKey session("SYSTEM\\CurrentControlSet\\Control\\Session Manager", true);
  // Takes names that each end with their own null and adds the empty string that closes a
  // REG_MULTI_SZ. The size is passed with it, since the text has nulls inside.
  auto setPending = [&](std::string names) {
    names += '\0';
    RegSetValueExA(session.getHandle(), "PendingFileRenameOperations", 0, REG_MULTI_SZ,
                   reinterpret_cast<const BYTE*>(names.data()), static_cast<DWORD>(names.size()));
  };
  auto countStatusWindows = [&] {
    const std::string all = computer().read("C:\\started.txt");
    int count = 0;
    for (size_t at = 0; (at = all.find(status, at)) != all.npos; ++at) ++count;
    return count;
  };
  platform::Desk desk;
  // The list goes in pairs of old and new name: old.tmp is to be deleted, so its second name is
  // empty, and new.tmp is to become b.dll. None of them is the driver's.
  constexpr char kPending[] = "\\??\\C:\\old.tmp\0\0\\??\\C:\\new.tmp\0\\??\\C:\\b.dll";
  // sizeof counts the literal's last null too, which ends the entry of b.dll. Without the length
  // the string would stop after old.tmp.
  const std::string pending(kPending, sizeof kPending);
  setPending(pending);
  EXPECT_EQ(add("Cellar", "USB002"), "");
  // The status window's program starts in its own time, so the test waits for its line.
  desk.until([&] { return countStatusWindows() == 1; });
  EXPECT_FALSE(registryKeyExists(once, HKEY_LOCAL_MACHINE));
  EXPECT_EQ(spool("printer delete Cellar"), "");

  // Adds one of the driver's own files, to be deleted: the null that setPending appends is its
  // empty second name.
  setPending(pending + "\\??\\" + kFolder + "vr__prp.dll" + '\0');
  // The box holds the command up, so it runs beside the test. Unlike the refusal in the test
  // before, the printer is added all the same.
  auto added = desk.run([] { return add("Cellar", "USB002"); });
  EXPECT_EQ(desk.window("Restart Needed").message(),
            "The printer is ready after the next start of this computer.");
  desk.window("Restart Needed").click(IDOK);
  EXPECT_EQ(added.get(), "");
  std::string command;
  RegistryKey(once).getValue("QenInstall", command);
  EXPECT_EQ(command, std::string(kFolder) + "qengo.exe " + status);
  // Still the one from the first addition, as the file has not been cleared between: this time the
  // status window is left to the next start.
  EXPECT_EQ(countStatusWindows(), 1);
  // The list belongs to the whole computer, and later tests would be told to restart.
  session.deleteValue("PendingFileRenameOperations");
}

}  // namespace
}  // namespace kiv
