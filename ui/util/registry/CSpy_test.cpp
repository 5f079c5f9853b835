/*
 * Checks the text form of values and records, and the log as programs and windows use it. The
 * first test compares results of toLogText() directly. The GuiLog tests start with the log
 * switched on by the fixture: two programs write one file at the same time, objects keep the
 * setting they were made with, and a window that logs from its painting and its timer must not
 * pile up boxes.
 */
#include "ui/util/registry/CSpy.h"

#include <gmock/gmock.h>

#include "platform/computer/Desk.h"
#include "platform/computer/TestProgram.h"
#include "ui/util/registry/GuiLogFixture.h"

namespace kiv {
namespace {

using testing::HasSubstr;

// Percentages such as 255, 130 and -1 show that the log writes what it finds, without limiting it
// to 0 to 100.
constexpr INKINFO kInk = {2, 70, 40,   255,  55,   12,   9,    130,  0, 0,         -1,
                          0, 1,  0x81, 0x71, 0x81, 0x71, 0x50, 0x30, 0, 0xFFFFFFFF};

TEST(LogText, TellsTypesAndRecords) {
  EXPECT_EQ(toLogText(DWORD{0xFFFFFFFF}), "(DWORD)-1\n");
  EXPECT_EQ(toLogText(-7), "(int)-7\n");
  EXPECT_EQ(toLogText(1.5f), "(float)1.500000\n");
  // The zero in the middle does not end the bytes, as the count decides; each is written in hex
  // without a leading zero and with two spaces behind it.
  EXPECT_EQ(toLogText(reinterpret_cast<const BYTE*>("\x0A\0\xFF"), 3), "(LPBYTE)a  0  ff  \n");
  EXPECT_EQ(toLogText(static_cast<const BYTE*>(nullptr), 3), "(LPBYTE)NULL\n");

  const std::string ink = toLogText(&kInk);
  EXPECT_EQ(ink.size(), 497u);
  EXPECT_THAT(ink, testing::StartsWith("(LPINKINFO)\n\tInkStyle(DWORD)2\n\tInkPercent1(long)70\n"));
  EXPECT_THAT(ink, testing::EndsWith("\tiCart2AlignRequired(DWORD)-1\n"));

  INKINFO levels = kInk;
  ALIGNINFO align = {};
  align.iAlign17 = 17;
  BYTE alert[] = {1, 0x2A};
  STATUSERROR error = {alert, 2};
  STATUSINFO status = {3, &error, 257, 258, &levels, &align};
  EXPECT_EQ(toLogText(&status),
            "(LPSTATUSINFO)\n\tiStatus(int)3\n\tlpStatusError->lpAlertStatusBytes(LPBYTE)1  2a  \n"
            "\tiMedia(int)257\n\tiMedia2(int)258\n\tlpInk" +
                ink + "\tlpAlign" + toLogText(&align));

  // Without the records behind them, the error bytes become one NULL, while each field of the
  // alignment keeps its line and says NULL.
  status.lpStatusError = nullptr;
  status.lpAlign = nullptr;
  EXPECT_THAT(toLogText(&status), HasSubstr("lpAlertStatusBytes(LPBYTE)NULL\n"));
  EXPECT_THAT(toLogText(&status), HasSubstr("\tiAlign17(DWORD)NULL\n"));

  LCDEVMODE mode = {};
  memset(mode.dmPrinterFriendlyName, 'n', sizeof mode.dmPrinterFriendlyName);  // without its zero
  mode.dmPaperCategory = 0x10000000;
  EXPECT_THAT(toLogText(&mode), testing::StartsWith("(LPLCDEVMODE)\n\tdmPrinterFriendlyName(char)" +
                                                    std::string(256, 'n') + "\n\tdmReturnState(DWORD)0\n"));
  EXPECT_THAT(toLogText(&mode), HasSubstr("\tdmPaperCategory(DWORD)10000000\n"));
  // The fifth text fills reserved, which the log leaves out.
  const PRINTERPORTINFO port = {"USB001", "10.0.0.5", "", "", "", 1, 0};
  EXPECT_THAT(toLogText(&port), HasSubstr("\tIPAddress[16](char)10.0.0.5\n"));
  EXPECT_THAT(toLogText(static_cast<const PRINTERPORTINFO*>(nullptr)),
              HasSubstr("\tMACAddress[32](char)NULL\n\tPrinter_installed(int)NULL\n"));
}

class GuiLog : public GuiLogFixture {};

TEST_PROGRAM(log_writer) {
  CSpy spy;
  for (int i = 0; i < 1000; ++i) spy.trace("%s %d", words[1].c_str(), i);
  return 0;
}

TEST_F(GuiLog, IsWrittenByManyPrograms) {
  auto& computer = platform::Computer::own();
  auto first = computer.start("log_writer first"), second = computer.start("log_writer second");
  EXPECT_EQ(first.wait() + second.wait(), 0u);
  int next[2] = {};
  std::istringstream log(readLog());
  for (std::string line; std::getline(log, line);) {
    const bool isSecond = line.starts_with("(char)second");
    // Lines of the two programs may mix, but those of each have to be whole and in order: after
    // "(char)first 6" its next one must be "(char)first 7".
    EXPECT_EQ(line, (isSecond ? "(char)second " : "(char)first ") + std::to_string(next[isSecond]++));
  }
  EXPECT_EQ(next[0], 1000);
  EXPECT_EQ(next[1], 1000);
}

TEST_F(GuiLog, IsReadWhenTheObjectIsMade) {
  CSpy on;
  // The 4 is not taken as a set of bits: like 0 it turns the log off, while the object made before
  // keeps writing.
  for (DWORD off : {0, 4}) {
    setGuiLog(off);
    CSpy().OutputData(1);
  }
  on.OutputData(2);
  EXPECT_EQ(readLog(), "(int)2\n");
}

/// Logs while it is painted, and then five times by a timer.
class LoggingWindow : public CWnd {
public:
  explicit LoggingWindow(std::atomic<int>& entries) : entries_(entries) {
    CreateEx(0, nullptr, "Logging", WS_OVERLAPPEDWINDOW, CRect(0, 0, 200, 100), nullptr, 0);
    // Painting may open the box and hold this thread until it is closed, so the timer has to be
    // running before the window is shown.
    SetTimer(1, 10, nullptr);
    ShowWindow(SW_SHOW);
  }

private:
  BOOL OnEraseBkgnd(CDC*) {
    CSpy().OutputData("erased");
    return TRUE;
  }
  void OnTimer(UINT_PTR id) {
    CSpy().OutputData("timer");
    if (++entries_ == 5) KillTimer(id);
  }
  DECLARE_MESSAGE_MAP()

  std::atomic<int>& entries_;
};
BEGIN_MESSAGE_MAP(LoggingWindow, CWnd)
  ON_WM_ERASEBKGND()
  ON_WM_TIMER()
END_MESSAGE_MAP()

TEST_F(GuiLog, ShowsOneBoxAtATime) {
  setGuiLog(2);
  platform::Desk desk;
  std::atomic<int> entries = 0;
  auto closed = desk.run([&] {
    LoggingWindow window(entries);
    window.UpdateWindow();  // returns when the box is closed
    MSG message;
    while (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE)) DispatchMessageA(&message);
  });
  auto box = desk.window("GUI debug");
  // The box is still open here, so five counted entries mean that OutputData() returned to the
  // timer without waiting for a second box.
  desk.until([&] { return entries == 5; });
  EXPECT_THAT(box.message(), HasSubstr("(char)erased"));
  box.click(IDOK);
  desk.until([&] { return closed.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
  EXPECT_FALSE(desk.has("GUI debug"));
}

}  // namespace
}  // namespace kiv
