// What people choose in the printing preferences comes out of the printer.

#include <winuser.h>

#include "platform/computer/TestProgram.h"
#include "tests/driver/DriverStory.h"
#include "tests/driver/drawings.h"
#include "ui/prefs/resources/resource.h"

namespace kiv {
namespace {

using platform::Desk;
using platform::DeskWindow;
using platform::PrintedPage;

/// So many pages, each with a green square at its left edge, one place lower than on the page before. The program may
/// ask for colour.
TEST_PROGRAM(drawsGreen) {
  DEVMODEW colour = wish(DM_COLOR);
  colour.dmColor = DMCOLOR_COLOR;
  Drawing drawing(words.size() > 2 ? &colour : nullptr);
  const HBRUSH green = CreateSolidBrush(RGB(0, 255, 0));
  bool isDone = drawing.start();
  for (int page = 0; page < std::stoi(words[1]); ++page)
    isDone &= drawing.page([&] {
      const HGDIOBJ before = SelectObject(drawing, green);
      PatBlt(drawing, 0, 1000 * page, 1000, 1000, PATCOPY);
      SelectObject(drawing, before);
    });
  isDone &= drawing.end();
  DeleteObject(green);
  return isDone ? 0 : 1;
}

constexpr uint32_t kGreen = 0x00FF00, kGrey = 0x969696, kWhite = 0xFFFFFF, kBlack = 0;

struct Dot {
  int x, y;
  uint32_t colour;
};
struct Choice {
  const char* name;
  void (*click)(Desk& desk, DeskWindow& preferences);
  std::vector<std::string> engine;  // what it is told
  std::vector<Dot> pages;           // a dot of each, as they come out
  const char* program = "drawsGreen 1";
  bool isInOffice = false;  // where the printer has two trays
};
void PrintTo(const Choice& choice, std::ostream* out) {
  *out << choice.name;
}

constexpr int kPaperTab = 180, kLayoutTab = 280;
DeskWindow& showTab(DeskWindow& preferences, int tab) {
  const platform::Area inside = preferences.inside();
  return preferences.clickAt(inside.x + 60, inside.y + tab);
}

const Choice kChoices[] = {
    {"Nothing", [](Desk&, DeskWindow&) {}, {"SetGrayscaleOutput 0", "SetMediaType 1"}, {{500, 500, kGreen}}},
    {"Draft",
     [](Desk&, DeskWindow& window) { window.click(IDC_DRAFT); },
     {"SetOutputPrintQuality 1"},
     {{250, 250, kGreen}}},
    {"Grayscale",
     [](Desk&, DeskWindow& window) { window.click(IDC_GRAYSCALE); },
     {"SetGrayscaleOutput 1"},
     {{500, 500, kGrey}}},
    {"GrayscaleButTheProgramWantsColour",
     [](Desk&, DeskWindow& window) { window.click(IDC_GRAYSCALE); },
     {"SetGrayscaleOutput 0", "SetInstalledCartridge 0 4 1"},
     {{500, 500, kGreen}},
     "drawsGreen 1 colour"},
    {"SatinPaper",
     [](Desk&, DeskWindow& window) { window.click(IDC_CHOOSE_MEDIA).choose(IDC_MEDIA, "Satin photo paper"); },
     {"SetMediaType 3"},
     {{250, 250, kGreen}}},
    {"EverydayPaper",
     [](Desk&, DeskWindow& window) {
       window.click(IDC_CHOOSE_MEDIA).choose(IDC_MEDIA, "Everyday photo paper");
     },
     {"SetMediaType 3"},
     {{250, 250, kGreen}}},
    {"MaximumResolution",
     [](Desk& desk, DeskWindow& window) {
       window.click(IDC_CHOOSE_MEDIA).choose(IDC_MEDIA, "Glossy paper").click(IDC_OPTIONS);
       desk.window().click(IDC_COLOUR_ITEM);
       desk.window("Colour and sharpness").click(IDC_MAXIMUM_RESOLUTION).click(IDOK);
     },
     {"SetMediaType 3", "SetPrintMaximumResolution 1"},
     {{250, 250, kGreen}}},
    {"Copies",
     [](Desk&, DeskWindow& window) { window.type(IDC_COPIES, "2"); },
     {},
     {{500, 1500, kGreen}, {500, 500, kGreen}, {500, 1500, kGreen}, {500, 500, kGreen}},
     "drawsGreen 2"},
    {"LastPageFirst",
     [](Desk&, DeskWindow& window) { EXPECT_TRUE(window.isChecked(IDC_LAST_PAGE_FIRST)); },
     {},
     {{500, 1500, kGreen}, {500, 500, kGreen}},
     "drawsGreen 2"},
    {"FirstPageFirst",
     [](Desk&, DeskWindow& window) { window.click(IDC_LAST_PAGE_FIRST); },
     {},
     {{500, 500, kGreen}, {500, 1500, kGreen}},
     "drawsGreen 2"},
    {"AnotherSize",
     [](Desk&, DeskWindow& window) { showTab(window, kPaperTab).choose(IDC_SIZES, "A5 148 x 210 mm"); },
     {"SetPaperSize 4376"},
     {{500, 500, kGreen}}},
    {"Landscape",
     [](Desk&, DeskWindow& window) { showTab(window, kPaperTab).click(IDC_LANDSCAPE); },
     {"SetPaperSize 4371"},
     {{4700, 500, kGreen}}},
    {"Envelope",
     [](Desk&, DeskWindow& window) { showTab(window, kPaperTab).click(IDC_ENVELOPE); },
     {"SetPaperCharacteristics 3", "SetPaperSize 4387"},
     {{2300, 500, kGreen}}},
    {"SecondTray",
     [](Desk&, DeskWindow& window) { showTab(window, kPaperTab).click(IDC_SECOND_TRAY); },
     {"SetPaperTray 3", "SetUseBothTrays 0"},
     {{500, 500, kGreen}},
     "drawsGreen 1",
     true},
    {"BothTrays",
     [](Desk&, DeskWindow& window) { showTab(window, kPaperTab).click(IDC_ANY_TRAY).click(IDC_BOTH_TRAYS); },
     {"SetPaperTray 2", "SetUseBothTrays 1"},
     {{500, 500, kGreen}},
     "drawsGreen 1",
     true},
    {"Mirrored",
     [](Desk&, DeskWindow& window) { showTab(window, kLayoutTab).click(IDC_MIRROR); },
     {"SetPaperSize 4371"},
     {{4700, 500, kGreen}}},
    {"Banner",
     [](Desk&, DeskWindow& window) { showTab(window, kLayoutTab).click(IDC_BANNER); },
     {"SetPaperCharacteristics 2", "SetPaperSize 4382"},
     {{4700, 500, kGreen}}},
    {"Borderless",
     [](Desk&, DeskWindow& window) { showTab(window, kLayoutTab).click(IDC_BORDERLESS); },
     {"SetEdgeToEdge 1", "SetLeftMargin 0", "SetPaperSize 4405"},
     {{0, 0, kGreen}}},
    {"OneSheetOfAPoster",
     [](Desk& desk, DeskWindow& window) {
       showTab(window, kLayoutTab).click(IDC_POSTER).click(IDC_CHOOSE_SHEETS);
       desk.window("Sheets of the poster").click(IDC_SHEETS_2_BY_2).click(IDOK);
     },
     {},
     {{1900, 1900, kGreen}}},
    // Parts on the backs of others cannot be put together.
    {"PosterButTheProgramWantsBothSides",
     [](Desk& desk, DeskWindow& window) {
       showTab(window, kLayoutTab).click(IDC_POSTER).click(IDC_CHOOSE_SHEETS);
       desk.window("Sheets of the poster").click(IDC_SHEETS_2_BY_2).click(IDOK);
     },
     {},
     {{300, 250, kBlack}, {300, 450, kBlack}, {300, 650, kBlack}},
     "drawsOnBothSides"},
    // The page between the sides says which edge of the stack goes in first.
    {"BoundAtTheSide",
     [](Desk&, DeskWindow& window) { showTab(window, kLayoutTab).click(IDC_DUPLEX); },
     {"SetQuickPick 0"},
     {{500, 500, kGreen}, {2300, 4096, kBlack}, {500, 1500, kGreen}},
     "drawsGreen 2"},
    {"BoundAtTheHead",
     [](Desk&, DeskWindow& window) { showTab(window, kLayoutTab).click(IDC_DUPLEX).click(IDC_BIND_AT_HEAD); },
     {"SetQuickPick 0"},
     {{500, 500, kGreen}, {2300, 3728, kBlack}, {500, 1500, kGreen}},
     "drawsGreen 2"},
};

class Choices : public DriverStory, public testing::WithParamInterface<Choice> {};

TEST_P(Choices, ComeOutOfThePrinter) {
  const Choice& choice = GetParam();
  installProduct({"driver", "windows"});
  if (choice.isInOffice) installProduct({"office"});
  plugIn("--bytes no");
  choose([&](Desk& desk, DeskWindow& preferences) {
    choice.click(desk, preferences);
    preferences.click(IDOK);
  });
  std::ofstream(computer().file("C:\\vr__zuda.log"));
  print(choice.program);
  const std::string log = computer().read("C:\\vr__zuda.log");
  for (const std::string& call : choice.engine) EXPECT_THAT(log, testing::HasSubstr(call + "\r\n"));
  size_t pages = 0;
  for (size_t end = 0; (end = log.find("HPEEndPage", end)) != log.npos; ++end) ++pages;
  EXPECT_EQ(pages, choice.pages.size());

  int number = 0;
  for (const auto& [x, y, colour] : choice.pages) {
    const PrintedPage page = getPage(++number);
    EXPECT_EQ(page.at(x, y), colour) << number;
    EXPECT_EQ(page.at(100, 3000), kWhite) << number;
    std::string name = std::string("pictures/printed-") + choice.name;
    if (number > 1) name += '-' + std::to_string(number);
    const auto kept = platform::Computer::built(name + ".png");
    create_directories(kept.parent_path());
    copy_file(getPicture(number), kept, std::filesystem::copy_options::overwrite_existing);
  }
}

INSTANTIATE_TEST_SUITE_P(, Choices, testing::ValuesIn(kChoices),
                         [](const auto& instance) { return instance.param.name; });

}  // namespace
}  // namespace kiv
