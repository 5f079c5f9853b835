// What people choose in the printing preferences comes out of the printer.

#include <winuser.h>

#include "platform/computer/TestProgram.h"
#include "tests/driver/DriverStory.h"
#include "tests/driver/drawings.h"
#include "ui/prefs/resources/resource.h"

namespace kiv {
namespace {

using platform::DeskWindow;
using platform::PrintedPage;

/// A green area near the page's upper left corner. The program may ask for colour.
TEST_PROGRAM(drawsGreen) {
  DEVMODEW colour = wish(DM_COLOR);
  colour.dmColor = DMCOLOR_COLOR;
  Drawing page(words.size() > 1 ? &colour : nullptr);
  const HBRUSH green = CreateSolidBrush(RGB(0, 255, 0));
  const bool isDone = page.start() && page.page([&] {
    const HGDIOBJ before = SelectObject(page, green);
    PatBlt(page, 0, 0, 1000, 1000, PATCOPY);
    SelectObject(page, before);
  }) && page.end();
  DeleteObject(green);
  return isDone ? 0 : 1;
}

constexpr int kPaperTab = 180, kLayoutTab = 280;
constexpr uint32_t kGreen = 0x00FF00, kGrey = 0x969696, kWhite = 0xFFFFFF;

struct Choice {
  const char* name;
  void (*click)(DeskWindow& preferences, void (*show)(DeskWindow&, int tab));
  std::vector<std::string> engine;  // what it is told
  int x, y;                         // of a dot on paper
  uint32_t colour;
  const char* program = "drawsGreen";
};
void PrintTo(const Choice& choice, std::ostream* out) {
  *out << choice.name;
}

using Show = void (*)(DeskWindow&, int);
const Choice kChoices[] = {
    {"Nothing", [](DeskWindow&, Show) {}, {"SetGrayscaleOutput 0", "SetMediaType 1"}, 500, 500, kGreen},
    {"Draft",
     [](DeskWindow& window, Show) { window.click(IDC_DRAFT); },
     {"SetOutputPrintQuality 1"},
     250,
     250,
     kGreen},
    {"Grayscale",
     [](DeskWindow& window, Show) { window.click(IDC_GRAYSCALE); },
     {"SetGrayscaleOutput 1"},
     500,
     500,
     kGrey},
    {"GrayscaleButTheProgramWantsColour",
     [](DeskWindow& window, Show) { window.click(IDC_GRAYSCALE); },
     {"SetGrayscaleOutput 0", "SetInstalledCartridge 0 4 1"},
     500,
     500,
     kGreen,
     "drawsGreen colour"},
    {"SatinPaper",
     [](DeskWindow& window, Show) { window.click(IDC_CHOOSE_MEDIA).choose(IDC_MEDIA, "Satin photo paper"); },
     {"SetMediaType 3"},
     250,
     250,
     kGreen},
    {"EverydayPaper",
     [](DeskWindow& window, Show) {
       window.click(IDC_CHOOSE_MEDIA).choose(IDC_MEDIA, "Everyday photo paper");
     },
     {"SetMediaType 3"},
     250,
     250,
     kGreen},
    {"AnotherSize",
     [](DeskWindow& window, Show show) {
       show(window, kPaperTab);
       window.choose(IDC_SIZES, "A5 148 x 210 mm");
     },
     {"SetPaperSize 4376"},
     500,
     500,
     kGreen},
    {"Landscape",
     [](DeskWindow& window, Show show) {
       show(window, kPaperTab);
       window.click(IDC_LANDSCAPE);
     },
     {"SetPaperSize 4371"},
     4700,
     500,
     kGreen},
    {"Mirrored",
     [](DeskWindow& window, Show show) {
       show(window, kLayoutTab);
       window.click(IDC_MIRROR);
     },
     {"SetPaperSize 4371"},
     4700,
     500,
     kGreen},
};

class Choices : public DriverStory, public testing::WithParamInterface<Choice> {};

TEST_P(Choices, ComeOutOfThePrinter) {
  const Choice& choice = GetParam();
  installProduct({"windows"});
  RegistryKey("Printers\\Office\\GUI\\WANTTOMENU", true, HKEY_CURRENT_USER)
      .setValue("Show On Startup", DWORD{0});
  plugIn("--bytes no");
  choose([&](platform::Desk&, DeskWindow& preferences) {
    choice.click(preferences, [](DeskWindow& window, int tab) {
      const platform::Area inside = window.inside();
      window.clickAt(inside.x + 60, inside.y + tab);
    });
    preferences.click(IDOK);
  });
  std::ofstream(computer().file("C:\\vr__zuda.log"));
  print(choice.program);
  const std::string log = computer().read("C:\\vr__zuda.log");
  for (const std::string& call : choice.engine) EXPECT_THAT(log, testing::HasSubstr(call + "\r\n"));
  const PrintedPage page = getPage(1);
  EXPECT_EQ(page.at(choice.x, choice.y), choice.colour);
  EXPECT_EQ(page.at(2300, 2500), kWhite);

  const auto kept = platform::Computer::built(std::string("pictures/printed-") + choice.name + ".png");
  create_directories(kept.parent_path());
  copy_file(getPicture(1), kept, std::filesystem::copy_options::overwrite_existing);
}

INSTANTIATE_TEST_SUITE_P(, Choices, testing::ValuesIn(kChoices),
                         [](const auto& instance) { return instance.param.name; });

}  // namespace
}  // namespace kiv
