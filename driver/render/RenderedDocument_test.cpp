/*
 * Prints small documents through a driver context and compares the bytes for the printer, the
 * engine's log and the counter file with what is expected. makeSettings() prepares the printer,
 * paintBars() and paintAll() draw fixed rectangles, and expectedDocument() builds the bytes of the
 * same rectangles by hand. To set the memory, drawWith() starts the program `draws` as a process
 * of its own and then reads the document that it left. The fixture installs the engine before each
 * test and removes the files at fixed paths afterwards.
 */
#include "driver/render/RenderedDocument.h"

#include <gmock/gmock.h>
#include <wingdi.h>
#include <winuser.h>

#include <fstream>

#include "driver/settings/Escapes.h"
#include "platform/computer/Bytes.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/OfficeContext.h"

namespace kiv {
namespace {

using namespace std::string_literals;
using platform::Computer;
using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;

constexpr char kLog[] = "C:\\vr__zuda.log", kOrders[] = "C:\\vr__zuda.txt",
               kCounters[] = "C:\\WINDOWS\\vr__cnt.ini";
const std::string kDrivers = "spool/drivers/w32x86/3/vr__";

/// Pages that are made where they are drawn, without a journal.
DriverDevMode makeSettings(int orientation = DMORIENT_PORTRAIT, int mirror = 0, int halftoning = 5) {
  DriverDevMode settings = makeOfficePrinter(installOfficeFacts());
  settings.printPath = DriverDevMode::kRendering;
  settings.general.dmOrientation = static_cast<SHORT>(orientation);
  settings.preferences.dmMirror = mirror;
  settings.preferences.dmHalftoning = halftoning;
  settings.geometry = ComputePageGeometry(Paper::get(DMPAPER_LETTER), settings, orientation, 0);
  return settings;
}

// Only EndPage() tells whether the page has worked. FillRect() leaves out the right and bottom
// edges, so {100, 200, 400, 250} covers dots 100 to 399 in rows 200 to 249.
bool paint(HDC context, COLORREF colour, const std::vector<RECT>& areas) {
  const HBRUSH brush = CreateSolidBrush(colour);
  StartPage(context);
  for (const RECT& area : areas) FillRect(context, &area, brush);
  DeleteObject(brush);
  return EndPage(context) > 0;
}
bool paintBars(HDC context) {
  return paint(context, RGB(0, 0, 0), {{100, 200, 400, 250}, {100, 300, 400, 350}});
}
/// Two bars, and a page with a little red.
bool paintAll(OfficeContext& context) {
  return context.startDoc() && paintBars(context) &&
         paint(context, RGB(255, 0, 0), {{10, 20, 60, 21}, {10, 40, 60, 41}, {505, 600, 508, 602}}) &&
         EndDoc(context) > 0;
}

}  // namespace

/// With the memory that the computer has for it; the words are orientation and mirror.
TEST_PROGRAM(draws) {
  OfficeContext context(makeSettings(std::stoi(words[1]), std::stoi(words[2])));
  return paintAll(context) ? 0 : 1;
}

namespace {

std::string number(DWORD value) {
  return {reinterpret_cast<const char*>(&value), sizeof value};
}
/// As the printer gets it: white up to `first`, then in one colour. A run has 128 dots at most.
std::string line(DWORD y, int first, int last, const char* colour) {
  std::string runs;
  auto add = [&](int count, const std::string& dot) {
    // A run is a byte 257 - count and the dot's three bytes. 300 dots become 128, 128 and 44, with
    // the count bytes 129, 129 and 213; a count of 0 adds nothing.
    for (; count > 0; count -= 128) runs += static_cast<char>(257 - std::min(count, 128)) + dot;
  };
  add(first, "\xFF\xFF\xFF");
  add(last - first, platform::bytesOf(colour));
  // The suffix s keeps the zero byte, at which a plain C string would end. For dots 100 to 400 the
  // second number is 16: one white run and three coloured ones of four bytes each.
  return "\x1B*l\0"s + number(y) + number(static_cast<DWORD>(runs.size())) + runs;
}

std::string expectedDocument() {
  std::string head = "\x1B*p\0"s;
  for (DWORD value : {4799, 6260, 150, 40, 600, 5100}) head += number(value);
  std::string document = "\x1B@" + head;
  // Only rows with something on them are expected; the white ones above, between and below the
  // bars are left out.
  for (DWORD top : {200, 300})
    for (DWORD y = top; y < top + 50; ++y) document += line(y, 100, 400, "00 00 00");
  document += "\x1B*e\0"s + head;
  for (DWORD y : {20, 40}) document += line(y, 10, 60, "FF 00 00");
  for (DWORD y : {600, 601}) document += line(y, 505, 508, "FF 00 00");
  return document + "\x1B*e\0"s + "\x1B*\x82\0\0\0\0\xAC"s;
}

class RenderedDocuments : public testing::Test {
protected:
  RenderedDocuments() {
    install("zuda");
    TestKey("Software\\VornInkJet\\IJPrtSettings\\OFN1");
  }
  ~RenderedDocuments() {
    // Orders left behind would make the engine fail in the next test, too. A file that a test has
    // not made is merely not found.
    for (const char* file : {kLog, kOrders, kCounters, "C:\\help.txt"}) DeleteFileA(file);
  }

  static void install(const std::string& engine) {
    Computer::own().deliver("modules/" + engine + ".dll", kDrivers + "ZUDA.DLL");
  }
  static std::string drawWith(const std::string& memory, const std::string& words) {
    const DWORD code = Computer::own().start("draws " + words, "memory=" + memory).wait();
    return code == 0 ? OfficeContext::document() : "failed";
  }
  static void write(const char* file, const std::string& text) {
    std::ofstream(Computer::own().file(file), std::ios::binary) << text;
  }
  static std::string log() { return Computer::own().read(kLog); }
};

TEST_F(RenderedDocuments, AreTheSameInBandsOfAnySize) {
  const std::string expected = expectedDocument();
  // The last number is the least that still works; the next check takes one less, so the two pin
  // the limit exactly.
  for (const char* memory : {"268435456", "67108864", "8388608", "342080"})
    EXPECT_TRUE(drawWith(memory, "1 0") == expected) << memory;
  EXPECT_EQ(drawWith("342079", "1 0"), "failed") << "no room for one row";
  // These layouts have no handmade document, so a run with little memory is compared with one that
  // has plenty.
  for (const char* words : {"1 1", "2 0", "2 1"})
    EXPECT_TRUE(drawWith("8388608", words) == drawWith("268435456", words)) << words;
}

TEST_F(RenderedDocuments, AreTheSameWithOneBitADot) {
  std::string documents[2];
  for (int i : {0, 1}) {
    OfficeContext context(makeSettings(DMORIENT_LANDSCAPE, 0, i ? 4 : 5));
    ASSERT_TRUE(context.startDoc() && paintBars(context) && EndDoc(context) > 0);
    documents[i] = context.document();
  }
  EXPECT_TRUE(documents[0] == documents[1]);
}

TEST_F(RenderedDocuments, GoOnWithOtherSettings) {
  write(kLog, "");
  OfficeContext context(makeSettings());
  ASSERT_TRUE(context.startDoc() && paintBars(context));
  ASSERT_TRUE(context.reset(makeSettings(DMORIENT_LANDSCAPE)));
  EXPECT_TRUE(paintBars(context));
  EXPECT_GT(EndDoc(context), 0);
  // Upright, the bars fill 2 * 50 = 100 rows. Turned, they lie side by side in the same 300 rows,
  // hence 300 and not 600.
  EXPECT_THAT(log(), AllOf(HasSubstr("HPEEndPage 0 lines 100\r\n"), HasSubstr("HPEEndPage 0 lines 300\r\n"),
                           EndsWith("HPEEndDoc 0\r\nDestroyHostPrintEngine\r\n")));
  // Both searches find the same place only when the name occurs once, so the engine has outlived
  // the change of settings.
  EXPECT_EQ(log().find("CreateHostPrintEngine"), log().rfind("CreateHostPrintEngine"))
      << "it is one document";
}

// What a printer has got of them is no whole document.
TEST_F(RenderedDocuments, EndAsCancelledWhenTheyCannotBeFinished) {
  Computer::own().deliver("programs/winhlp32.exe", "../winhlp32.exe");
  for (const char* orders : {"HPESendBand 47 3", "HPESendBand 5 1", "HPEEndPage 5 1", "HPEStartPage 5 2"}) {
    SCOPED_TRACE(orders);
    write(kOrders, orders);
    write(kLog, "");
    OfficeContext context(makeSettings());
    ASSERT_TRUE(context.startDoc());
    // Either page may be the one that fails; after a failed first page the second is not drawn.
    EXPECT_FALSE(paintBars(context) && paintBars(context));
    EXPECT_LE(EndDoc(context), 0) << "though the program goes on";
    EXPECT_THAT(log(), EndsWith("HPEEndDoc 1\r\nDestroyHostPrintEngine\r\n"));
  }
  // The help program runs on its own, so its file may come late. This waits for up to 6000 * 10
  // ms, a minute, and stops as soon as there is text.
  for (int look = 0; look < 6000 && Computer::own().read("C:\\help.txt").empty(); ++look) Sleep(10);
  EXPECT_EQ(Computer::own().read("C:\\help.txt"),
            "-n1205 -wmain2 C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\vr__NOTE.HLP\r\n");
}

TEST_F(RenderedDocuments, EndWithTheirContext) {
  write(kLog, "");
  {
    // Nobody calls EndDoc() here, so the document has to be ended when the context goes. It then
    // ends with 1, as cancelled, where a finished one has 0.
    OfficeContext context(makeSettings());
    ASSERT_TRUE(context.startDoc() && paintBars(context));
  }
  EXPECT_THAT(log(), EndsWith("HPEEndDoc 1\r\nDestroyHostPrintEngine\r\n"));
}

TEST_F(RenderedDocuments, NeedAnEngineThatCanDoTheLeast) {
  auto print = [] {
    OfficeContext context(makeSettings());
    return paintAll(context);
  };
  // Each step changes the same installed file: a damaged engine, none at all, then a plain one.
  // The fixture's constructor puts the usual one back for the next test.
  install("zuda_damaged");
  EXPECT_FALSE(print());
  std::filesystem::remove(
      Computer::own().file("C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\vr__ZUDA.DLL"));
  EXPECT_FALSE(print());
  install("zuda_plain");
  EXPECT_TRUE(print());
  TestKey holders("Software\\VornInkJet\\IJPrtSettings\\OFN1");
  // The bytes are the DWORD 1. getCartridge() finds no family in it, as 1 & ~0xF is 0, and answers
  // kNone for both holders.
  for (const char* holder : {"CartID1", "CartID2"}) holders.set(holder, "\1\0\0\0"s, REG_DWORD);
  EXPECT_FALSE(print()) << "there is nothing to print with";
  for (const char* holder : {"CartID1", "CartID2"}) RegDeleteValueA(holders, holder);
}

// Another program has the window, and its title is all that is known of it.
TEST_F(RenderedDocuments, ShowHowFarTheyAre) {
  OfficeContext::setData("WVTX TITLE", "Printing on ");
  const HWND window =
      CreateWindowExA(0, "STATIC", "Printing on Office", 0, 0, 0, 10, 10, nullptr, nullptr, nullptr, nullptr);
  ASSERT_TRUE(window);
  OfficeContext context(makeSettings());
  ASSERT_TRUE(context.startDoc() && paintBars(context));
  // First 1336 tells the number of steps, then 1337 tells each step from 1 to 20 once and in
  // order, although there is only one page.
  std::vector<std::pair<UINT, LPARAM>> told, expected = {{1336, 20}};
  for (LPARAM step = 1; step <= 20; ++step) expected.push_back({1337, step});
  // The window belongs to this thread, so what was posted to it waits in the queue until it is
  // fetched here.
  for (MSG message; PeekMessageA(&message, window, 1336, 1337, PM_REMOVE);)
    told.push_back({message.message, message.lParam});
  EXPECT_EQ(told, expected);
  DestroyWindow(window);
  OfficeContext::setData("WVTX TITLE", "");
}

TEST_F(RenderedDocuments, TakeThePrintersOwnCommands) {
  OfficeContext context(makeSettings());
  DWORD answer = 0;
  EXPECT_EQ(context.escape(kCountPages, 0, &answer), 0) << "there is no document";
  ASSERT_TRUE(context.startDoc() && paintBars(context) && paintBars(context));
  EXPECT_EQ(context.escape(kCountPages, 0, &answer), 2);
  EXPECT_EQ(context.escape(kCountPages, 0, &answer), 0) << "it was told already";
  EXPECT_EQ(context.escape(kSendCommands, std::array{'r', 'a', 'w'}, &answer), 1);
  EXPECT_EQ(answer, 3u);
  StartPage(context);
  // The count says 100 bytes, but only two follow; just these are sent, and the answer is their
  // number.
  struct {
    SHORT count = 100;
    char commands[2] = {'o', 'k'};
  } tooShort;
  EXPECT_EQ(context.escape(PASSTHROUGH, tooShort), 2) << "what was promised is not there";
  EndPage(context);
  EndDoc(context);
  EXPECT_THAT(context.document(), AllOf(HasSubstr("\x1B*e\0raw"s), HasSubstr("ok\x1B*e\0"s)));
}

TEST_F(RenderedDocuments, AddToWhatThePrinterHasUsed) {
  for (int times : {1, 2}) {
    // The file is read while the context still lives, so the counts have to be written by the end
    // of EndDoc(). The second round must find those of the first and double them.
    OfficeContext context(makeSettings());
    ASSERT_TRUE(paintAll(context));
    // The bars have 2 * 300 * 50 = 30000 black dots, and TBD is 30 thousand drops. The red page
    // counts for the colour cartridge (TCCP), but its inks stay below a thousand drops and get no
    // line.
    std::string expected = "[Vorn X100 Series, FILE:]\r\n";
    for (auto [key, count] : {std::pair{"PS 1", 2},
                              {"PT1", 2},
                              {"TBCP", 1},
                              {"TBD", 30},
                              {"TBDN", 30},
                              {"TCCP", 1},
                              {"TD", 30},
                              {"TP", 2},
                              {"TPJ", 1},
                              {"TPN", 2}})
      expected += key + ("=" + std::to_string(times * count)) + "\r\n";
    EXPECT_EQ(Computer::own().read(kCounters), expected);
  }
}

}  // namespace
}  // namespace kiv
