// A program draws, and what it has drawn comes out of the printer, dot for dot.

#include <winuser.h>

#include <array>
#include <bit>
#include <cstring>

#include "platform/computer/Bytes.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "tests/driver/DriverStory.h"
#include "tests/driver/drawings.h"
#include "tests/kit/sha256.h"

namespace kiv {
namespace {

using platform::bytesOf;
using testing::ElementsAre;

/// The settings of a new device context.
TEST_PROGRAM(asksForSettings) {
  const DriverDevMode settings = getOwnSettings();
  puts(sha256({reinterpret_cast<const char*>(&settings), sizeof settings}).c_str());
  return 0;
}

TEST_PROGRAM(bindsALandscape) {
  DEVMODEW settings = wish(DM_ORIENTATION | DM_DUPLEX);
  settings.dmOrientation = DMORIENT_LANDSCAPE;
  settings.dmDuplex = DMDUP_VERTICAL;
  const DriverDevMode own = getOwnSettings(&settings);
  printf("%d:", own.general.dmDuplex);
  for (const LONG dots : std::bit_cast<std::array<LONG, 11>>(own.geometry)) printf(" %d", dots);
  return 0;
}

TEST_PROGRAM(measuresThePaper) {
  DEVMODEW settings = wish(DM_ORIENTATION | DM_PAPERSIZE);
  settings.dmPaperSize = static_cast<SHORT>(std::stoi(words[1]));
  settings.dmOrientation = static_cast<SHORT>(std::stoi(words[2]));
  const Drawing drawing(&settings);
  for (int what : {HORZSIZE, VERTSIZE, HORZRES, VERTRES, LOGPIXELSX})
    printf("%d ", GetDeviceCaps(drawing, what));
  return 0;
}

/// A dot of a wide pen, a text that stands upright and a white area in a black one, after a hatch.
TEST_PROGRAM(drawsAsPlottersDo) {
  Drawing drawing;
  LOGFONTA font{};
  font.lfHeight = -200;
  font.lfEscapement = 900;
  strcpy(font.lfFaceName, "Arial");
  const LOGBRUSH dots{BS_SOLID, 0, 0}, lines{BS_HATCHED, 0, HS_CROSS};
  const bool isDone = drawing.start() && drawing.page([&] {
    SetBkMode(drawing, TRANSPARENT);
    SelectObject(drawing, ExtCreatePen(PS_GEOMETRIC | PS_ENDCAP_ROUND, 100, &dots, 0, nullptr));
    MoveToEx(drawing, 500, 500, nullptr);
    LineTo(drawing, 500, 500);
    SelectObject(drawing, CreateFontIndirectA(&font));
    TextOutA(drawing, 1000, 1500, "HHHH", 4);
    drawing.fill(2000, 500, 400, 400);
    SelectObject(drawing, CreateBrushIndirect(&lines));
    PatBlt(drawing, 2500, 500, 400, 400, PATCOPY);
    SelectObject(drawing, GetStockObject(BLACK_BRUSH));
    PatBlt(drawing, 2100, 600, 200, 200, WHITENESS);
  });
  return isDone && drawing.end() ? 0 : 1;
}

// Stored printers and journals have this record: no byte of it may move.
TEST_F(DriverStory, ADeviceContextBeginsWithThePrintersSettings) {
  EXPECT_EQ(draw("asksForSettings"), "41f501902332f7301aac654220058771e3172105f13fa1bc0521547b8fc28df2\n");
  EXPECT_EQ(draw("measuresThePaper 1 1"), "203 265 4799 6260 600 ");
  EXPECT_EQ(draw("measuresThePaper 1 2"), "265 203 6260 4799 600 ");
  EXPECT_EQ(draw("measuresThePaper 9 1"), "203 283 4800 6675 600 ");
}

TEST_F(DriverStory, PaperIsBoundAsItGoesThroughThePrinter) {
  EXPECT_EQ(draw("bindsALandscape"), "3: 6600 5100 6260 4799 40 150 40 0 0 0 4371");
}

TEST_F(DriverStory, ADrawingIsKeptUntilThePrinterIsThere) {
  draw("drawsTwoPages");
  const std::string journal = getSpooled();
  EXPECT_EQ(journal.size(), 3252u);
  EXPECT_EQ(sha256(journal), "f9201b3d5991f2c40c53859f67e66f7fc4ece80b79508ea5b7e67f7812d931de");

  plugInAtLast();
  EXPECT_EQ(waitForEnd(1), "printed");
  const std::string pages = getDocument(1);
  EXPECT_EQ(pages.size(), 2978u);
  EXPECT_EQ(sha256(pages), kPages);
}

TEST_F(DriverStory, PaperShowsWhatTheProgramHasDrawn) {
  plugIn();
  print("drawsAsPlottersDo");
  const platform::PrintedPage page = getPage(1);
  const auto isBlack = [&](int x, int y) { return page.at(x, y) == 0; };
  EXPECT_TRUE(isBlack(455, 500) && isBlack(545, 500) && isBlack(500, 455) && isBlack(500, 545));
  EXPECT_FALSE(isBlack(460, 460) || isBlack(540, 540)) << "a dot is as round as its pen";
  int above = 0, beside = 0, white = 0;
  for (int i = 0; i < 200; ++i) {
    above += isBlack(1100, 1300 + i);  // through the middle of a letter that lies on its back
    beside += isBlack(1300 + i, 1600);
    white += !isBlack(2100 + i, 600 + i);
  }
  EXPECT_GT(above, 20);
  EXPECT_EQ(beside, 0);
  EXPECT_EQ(white, 200);
  EXPECT_TRUE(isBlack(2099, 599) && isBlack(2300, 800));
}

/// What the print engine was told by this call since the last look.
class EngineStory : public DriverStory {
protected:
  EngineStory() { forget(); }
  void forget() { std::ofstream(computer().file(kLog), std::ios::binary) << ""; }
  std::vector<std::string> getCalls(const std::string& call) {
    std::istringstream log(computer().read(kLog));
    std::vector<std::string> calls;
    for (std::string line; std::getline(log, line);)
      if (line.starts_with(call))
        calls.push_back(line.substr(call.size() + 1, line.find('\r') - call.size() - 1));
    return calls;
  }

private:
  static constexpr char kLog[] = "C:\\vr__zuda.log";
};

// The last page comes first, with colours; the other one is black.
TEST_F(EngineStory, EachPageIsPrintedByWhatIsOnIt) {
  plugIn();
  print("drawsTwoPages");
  EXPECT_THAT(getCalls("HPEEndPage"), ElementsAre("0 lines 4", "0 lines 100"));
  EXPECT_THAT(getCalls("SetInstalledCartridge 0"), ElementsAre("4 1", "4 0"));
  EXPECT_THAT(getCalls("SetHalftoneAlgorithm"), ElementsAre("1", "3"));
  EXPECT_THAT(getCalls("SetPageIntent"), ElementsAre("1", "2"));

  // What the usage counters say of that document.
  char value[16];
  for (const auto& [key, expected] : {std::pair{"TBD", "30"},
                                      {"TBDN", "30"},
                                      {"TD", "30"},
                                      {"TP", "2"},
                                      {"TPN", "2"},
                                      {"PT1", "2"},
                                      {"PS 1", "2"},
                                      {"TBCP", "1"},
                                      {"TCCP", "1"},
                                      {"TPJ", "1"}}) {
    GetPrivateProfileStringA("Vorn X100 Series, USB001", key, "", value, sizeof value,
                             "C:\\WINDOWS\\vr__cnt.ini");
    EXPECT_STREQ(value, expected) << key;
  }

  // Glossy paper, as the printer has noticed.
  forget();
  RegistryKey("Software\\VornInkJet\\IjPrtSettings\\OFN1").setValue("AutoMediaType", DWORD{2});
  print("drawsTwoPages");
  EXPECT_THAT(getCalls("SetInstalledCartridge 0"), ElementsAre("4 1", "4 1"));
  EXPECT_THAT(getCalls("SetMediaType"), ElementsAre("3", "3"));
}

/// Runs another program of these as a user without any rights.
TEST_PROGRAM(asAGuest) {
  becomeOrdinaryUser();
  return platform::TestProgram::find(words[1])({words.begin() + 1, words.end()});
}

// Who prints may not change the counts, and yet his pages are counted.
TEST_F(DriverStory, EverybodysPagesAreCounted) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  plugIn("--bytes no");
  for (const char* program : {"drawsTwoPages", "asAGuest drawsTwoPages"}) {
    draw(program);
    EXPECT_EQ(waitForEnd(++jobs_), "printed") << program;
  }
  char value[16];
  GetPrivateProfileStringA("Vorn X100 Series, USB001", "TP", "", value, sizeof value,
                           "C:\\WINDOWS\\vr__cnt.ini");
  EXPECT_STREQ(value, "4");
}

// People can have it so, where the spooler's computer is slow.
TEST_F(DriverStory, AProgramCanMakeItsPagesItself) {
  RegistryKey("SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\Office")
      .setValue("Datatype", std::string("RAW"));
  plugIn();
  EXPECT_EQ(sha256(print("drawsTwoPages")),
            "887899429ee0bfb133384d1df0d2f0a6745cf0483b8fcdffbd979e4de8a4ad98");
}

/// The numbers of each page's lines that are not white.
std::vector<std::vector<int>> linesOf(const std::string& document) {
  std::vector<std::vector<int>> pages;
  auto numberAt = [&](size_t at) {
    DWORD number = 0;
    document.copy(reinterpret_cast<char*>(&number), sizeof number, at);
    return number;
  };
  for (size_t at = 2; at + 4 <= document.size();) {
    const std::string_view command = std::string_view(document).substr(at, 4);
    at += 4;
    if (command == bytesOf("1B 2A 70 00")) {
      pages.emplace_back();
      at += 6 * sizeof(DWORD);
    } else if (command == bytesOf("1B 2A 6C 00")) {
      pages.back().push_back(static_cast<int>(numberAt(at)));
      at += 2 * sizeof(DWORD) + numberAt(at + sizeof(DWORD));
    }
  }
  return pages;
}

/// Where the bars of `drawBars` begin, page by page; -1 for an empty one.
std::vector<int> barsOf(const std::string& document) {
  std::vector<int> bars;
  for (const std::vector<int>& lines : linesOf(document)) bars.push_back(lines.empty() ? -1 : lines.front());
  return bars;
}

// A small computer draws its pages in pieces.
TEST_F(DriverStory, TheMemoryChangesNothingOnPaper) {
  constexpr UINT kProgress = 1337;
  const HWND progress = CreateWindowExA(0, "STATIC", "vr__WVTX - Office", WS_POPUP, 0, 0, 0, 0, nullptr,
                                        nullptr, nullptr, nullptr);
  plugIn();
  for (const char* bytes : {"8388608", "67108864", "268435456", "342080"}) {
    setMemory(bytes);
    EXPECT_EQ(sha256(print("drawsTwoPages")), kPages) << bytes;
    int steps = 0;
    for (MSG message; PeekMessageA(&message, progress, kProgress, kProgress, PM_REMOVE);) ++steps;
    EXPECT_EQ(steps, 2 * 20) << bytes;
  }
  DestroyWindow(progress);
  setMemory("342079");
  draw("drawsTwoPages");
  EXPECT_EQ(waitForEnd(5), "error") << "not one row has room";
}

TEST_F(DriverStory, PagesLieAsTheProgramWantsThem) {
  draw("turnsThePaper");
  EXPECT_EQ(getSpooled().size(), 4464u);
  plugInAtLast();
  EXPECT_EQ(waitForEnd(1), "printed");
  const std::string pages = getDocument(1);
  EXPECT_EQ(pages.size(), 49474u);
  EXPECT_EQ(sha256(pages), "cdc7ef65fffac7ce4e544ac685923db82c16d87f0a6b076247ed5095f35db451");
}

TEST_F(DriverStory, PeopleTurnThePaperOfTwoSidedDocuments) {
  // Without the picture on the page that tells how, so that only what was drawn is counted.
  computer().deliver("modules/strn_plain.dll", "spool/drivers/w32x86/3/vr__strn.dll");
  draw("drawsOnBothSides");
  draw("drawsOnBothSides otherwise");
  EXPECT_EQ(getSpooled(1).size(), 3796u);
  plugInAtLast();
  for (int job : {1, 2}) {
    EXPECT_EQ(waitForEnd(job), "printed");
    EXPECT_THAT(barsOf(getDocument(static_cast<size_t>(job))), ElementsAre(300, 100, -1, -1, 200)) << job;
  }
}

}  // namespace
}  // namespace kiv
