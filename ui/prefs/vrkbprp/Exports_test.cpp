/*
 * Calls the library by the names of its exports and checks the defaults, the texts, the count of
 * users and the result of a failed start. The fixture has already called for one user when a test
 * begins, and the tests that call PPInit and PPTerminate build on that. PPStart and a PPInit that
 * shows an error are the calls that can open windows.
 */
#include "ui/prefs/PlayedPreferences.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {
namespace {

using testing::ElementsAre;

class Exports : public PlayedPreferences {
protected:
  using PlayedPreferences::PlayedPreferences;

  /// As the driver's windows do it: first the size, then the text.
  std::string getText(int id, LCDEVMODE* record = nullptr) const {
    // The size leaves out the closing zero, hence one char more in the buffer. The x in each place
    // makes sure that the zero found by strlen was written by PPLoadString.
    const int size = call<int(int, LCDEVMODE*)>("PPGetStringSize", id, record);
    std::vector<char> buffer(static_cast<size_t>(size) + 1, 'x');
    EXPECT_EQ((call<int(char*, int, LCDEVMODE*)>("PPLoadString", buffer.data(), id, record)), 0);
    EXPECT_EQ(strlen(buffer.data()), static_cast<size_t>(size));
    return buffer.data();
  }
  std::string getSize(LONG width, LONG length, LONG units) {
    record.dmCustomPaperWidth = width, record.dmCustomPaperLength = length, record.dmCustomPaperUnits = units;
    return getText(73, &record);
  }
};

TEST_F(Exports, FillInOnlyWhatHasADefault) {
  const struct {
    const char* locale;
    // Paper 1 comes with units 2 in one row and 1 in the next, so neither can be derived from the
    // other.
    LONG paper, units;
  } kCases[] = {{"c0c", 1, 2}, {"409", 1, 1}, {"407", 9, 2}, {"", 9, 2}};
  for (const auto& [locale, paper, units] : kCases) {
    setLocale(locale);
    LCDEVMODE filled;
    // A byte that still holds 0xCC counts as untouched: 596 - 200 = 396 of them must remain in
    // every locale. A default containing that byte would upset the count.
    memset(&filled, 0xCC, sizeof filled);
    call<void(LCDEVMODE*)>("PPDefaultGenDevMode", &filled);
    const auto* bytes = reinterpret_cast<const BYTE*>(&filled);
    EXPECT_EQ(std::count(bytes, bytes + sizeof filled, 0xCC), 596 - 200) << locale;
    EXPECT_EQ(filled.dmPaperSize, paper) << locale;
    EXPECT_EQ(filled.dmSavePaperSize1, paper) << locale;
    EXPECT_EQ(filled.dmCustomPaperUnits, units) << locale;
  }
}

TEST_F(Exports, LendTheirTexts) {
  // The numbers fit 300 to the inch: 2999 / 300 = 9.997 is shown as 10.0, and 2480 / 300 * 25.4 =
  // 209.97 as 210.
  EXPECT_EQ(getSize(150, 2999, 1), ".5 x 10.0 in");
  EXPECT_EQ(getSize(2480, 3508, 2), "210 x 297 mm");
  EXPECT_EQ(getText(TXT_CUSTOM_SIZE), "Custom size");
  EXPECT_EQ(getText(TXT_COPIES), "Copies:") << "the letter's mark is for windows";
  EXPECT_EQ(getText(TXT_BETTER), "Photo");
  // A number without a text gives an empty one.
  EXPECT_EQ(getText(9999), "");
}

// The text for TXT_BETTER depends on the printer's options: Photo in the plain fixture, Better
// with this one set.
struct ExportsOfAFinePrinter : Exports {
  ExportsOfAFinePrinter() : Exports(PlayedOptions().set("IDO_SUPPORT_BESTPRINTQUALITY", 1)) {}
};

TEST_F(ExportsOfAFinePrinter, NameItsQualities) {
  EXPECT_EQ(getText(TXT_BETTER), "Better");
}

TEST_F(Exports, CountTheirUsers) {
  // The users go from 1 to 2 and back to 1, which keeps the texts; the second PPTerminate reaches
  // 0 and unloads them.
  call<void()>("PPInit");
  call<void()>("PPTerminate");
  EXPECT_EQ(getText(TXT_IS_DRAFT), "Draft");
  call<void()>("PPTerminate");
  EXPECT_EQ(getText(TXT_IS_DRAFT), "");
  call<void()>("PPInit");
  EXPECT_EQ(getText(TXT_IS_DRAFT), "Draft");
}

TEST_F(Exports, ReportNoSuccessWithoutAWindow) {
  // The last user has to leave first, because loadTexts() looks for the file only while no texts
  // are loaded.
  call<void()>("PPTerminate");
  std::filesystem::remove(platform::Computer::own().file(std::string(kFolder) + "vrkbprpr.dll"));
  // The message box holds PPInit up, so it runs on the desk's side while the test reads and closes
  // the box.
  auto started = desk->run([&] { call<void()>("PPInit"); });
  platform::DeskWindow error = desk->window("ERROR");
  EXPECT_EQ(error.message(), "Prop Res DLL not loaded");
  error.click(IDOK);
  started.get();
  // Set to the opposite beforehand, so that kCancelled can only come from PPStart.
  record.dmReturnState = LCDEVMODE::kAccepted;
  call<void(LCDEVMODE*, STATUSINFO*, PORTINFO*, INKINFO*)>("PPStart", &record, &status, &port, &ink);
  EXPECT_EQ(record.dmReturnState, LCDEVMODE::kCancelled);
}

}  // namespace
}  // namespace kiv
