/*
 * Prints through a test driver that logs the calls it receives, and compares the log with the
 * calls expected. The fixture registers driver and printer once for the suite; each test then
 * opens contexts with the shared settings, which fix the page's size and, in some tests, the step
 * that fails or the rows of a band. Reading the log also deletes it, so a test sees only what was
 * written since its last look. Whether a document was really finished is told by the print file it
 * leaves.
 */
#include <gmock/gmock.h>
#include <windows.h>
#include <wingdi.h>
#include <winspool.h>

#include <functional>
#include <sstream>

#include "platform/computer/Computer.h"

using platform::Computer;

namespace {

// The log writes colours as blue, green, red, so this one appears there as #0000FF.
constexpr COLORREF kRed = RGB(255, 0, 0);

/// The printer "Office", whose driver writes down what it hears: see plotter/Plotter.cpp.
class Printing : public testing::Test {
protected:
  // The driver must be registered before the printer that refers to it by name. One library serves
  // as driver, data and configuration file. The strings are not const because the records take
  // pointers to writable text.
  static void SetUpTestSuite() {
    Computer::own().deliver("modules/plotter.dll", "spool/drivers/w32x86/3/plotter.dll");
    std::u16string library = u"plotter.dll", driver = u"Plotter", printer = u"Office", port = u"USB001";
    DRIVER_INFO_2W files{3, driver.data(), nullptr, library.data(), library.data(), library.data()};
    ASSERT_TRUE(AddPrinterDriverW(nullptr, 2, reinterpret_cast<LPBYTE>(&files))) << GetLastError();
    PRINTER_INFO_2W record{};
    record.pPrinterName = printer.data();
    record.pPortName = port.data();
    record.pDriverName = driver.data();
    HANDLE added = AddPrinterW(nullptr, 2, reinterpret_cast<LPBYTE>(&record));
    ASSERT_TRUE(added) << GetLastError();
    ClosePrinter(added);
  }

  Printing() {
    // A page of 12 by 7 pixels is small enough to be written out in full as an expected result.
    settings.dmSize = sizeof settings;
    settings.dmPelsWidth = 12;
    settings.dmPelsHeight = 7;
  }
  ~Printing() override {
    // Deleting the context makes the driver write once more, so the log is emptied after it and
    // the next test starts without foreign lines.
    if (context) DeleteDC(context);
    told();
  }

  void create() {
    context = CreateDCW(nullptr, u"Office", nullptr, &settings);
    ASSERT_TRUE(context) << GetLastError();
  }
  /// In a document of its own; what comes before the page is not told.
  void beginPage() {
    create();
    ASSERT_GT(StartDocW(context, &document), 0) << GetLastError();
    ASSERT_GT(StartPage(context), 0);
    told();
  }
  /// What the driver has heard since the last time.
  static std::string told() {
    // Tests also call this without using the answer, just to drop lines that do not matter to
    // them.
    std::string lines = Computer::own().read("C:\\plotter.log");
    DeleteFileA("C:\\plotter.log");
    return lines;
  }

  // Read when a context is created or reset, so a change has to come before that call.
  DEVMODEW settings{};
  const DOCINFOW document{sizeof document, u"Letter", u"C:\\letter.prn", nullptr, 0};
  HDC context = nullptr;
};

TEST_F(Printing, ADriverHearsOfEachStepInItsTurn) {
  create();
  // E and a number stand for a document event. The escape says "bare" because there is no surface
  // before a document starts; the one sent after StartDocW says "surface".
  EXPECT_EQ(told(),
            "E1 without\nEnableDriver\nEnablePDEV Office on USB001\nCompletePDEV\nE2\nEscape 8 0 0 bare\n");
  EXPECT_EQ(GetDeviceCaps(context, HORZRES), 12);
  EXPECT_EQ(GetDeviceCaps(context, PHYSICALOFFSETX), 150);
  EXPECT_EQ(GetDeviceCaps(context, LOGPIXELSY), 600);
  EXPECT_GT(StartDocW(context, &document), 0);
  EXPECT_EQ(told(), "E5\nQuerySpoolType\nEnableSurface\nStartDoc Letter\n");
  EXPECT_EQ(ExtEscape(context, 17, 2, "ab", 0, nullptr), 18);
  EXPECT_EQ(told(), "Escape 17 2 0 surface\n");
  EXPECT_GT(StartPage(context), 0);
  EXPECT_EQ(ResetDCW(context, &settings), nullptr) << "in the middle of a page";
  told();
  EXPECT_GT(EndPage(context), 0);
  // The page is sent before the driver hears of event 7: EndPage tells it afterwards, whereas
  // EndDoc tells it first.
  EXPECT_EQ(told(), "SendPage\nE7\n");
  SetTextColor(context, kRed);
  settings.dmPelsWidth = 20;
  EXPECT_EQ(ResetDCW(context, &settings), context);
  // The old device is disabled only after the new one has been completed and has taken over from
  // it. Events 3 and 4 enclose the whole exchange.
  EXPECT_EQ(told(),
            "E3\nEnablePDEV Office on USB001\nCompletePDEV\nResetPDEV\nDisableSurface\nDisablePDEV\n"
            "EnableSurface\nE4\n");
  // SetTextColor answers with the colour before: 0 shows that the reset has dropped the red.
  EXPECT_EQ(SetTextColor(context, 0), 0U) << "as in a new one";
  RECT box;
  GetClipBox(context, &box);
  EXPECT_EQ(box.right, 20);
  EXPECT_GT(EndDoc(context), 0);
  EXPECT_EQ(told(), "E8\nEndDoc 0\n");
  // The exchange clears the member first, so the destructor does not delete the context a second
  // time.
  EXPECT_TRUE(DeleteDC(std::exchange(context, nullptr)));
  EXPECT_EQ(told(), "E10\nDisableSurface\nDisablePDEV\nDisableDriver\n");
  EXPECT_NE(GetFileAttributesA("C:\\letter.prn"), INVALID_FILE_ATTRIBUTES);
}

TEST_F(Printing, AnUnfinishedDocumentIsForgotten) {
  beginPage();
  EXPECT_TRUE(DeleteDC(std::exchange(context, nullptr)));
  // Deleting the context aborts the open document, which the driver sees as EndDoc 1, and only
  // then is the device taken down. AbortDoc gives the same two first lines but keeps the context.
  EXPECT_EQ(told(), "E9\nEndDoc 1\nE10\nDisableSurface\nDisablePDEV\nDisableDriver\n");
  EXPECT_EQ(GetFileAttributesA("C:\\letter.prn"), INVALID_FILE_ATTRIBUTES);
  beginPage();
  EXPECT_GT(AbortDoc(context), 0);
  EXPECT_EQ(told(), "E9\nEndDoc 1\n");
  EXPECT_EQ(EndDoc(context), SP_ERROR);
}

// Whatever the driver refuses, nothing of it is left over, and the program learns why.
TEST_F(Printing, AFailedStepIsReported) {
  settings.dmPelsWidth = 0;
  // A width of 0 is refused at EnablePDEV. Event 2 still follows, and the driver is released
  // again.
  EXPECT_FALSE(CreateDCW(nullptr, u"Office", nullptr, &settings));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER);
  EXPECT_EQ(told(), "E1 without\nEnableDriver\nEnablePDEV Office on USB001\nE2 without\nDisableDriver\n");
  EXPECT_FALSE(CreateDCW(nullptr, u"Nowhere", nullptr, &settings));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_PRINTER_NAME);
  settings.dmPelsWidth = 12;

  // A program that looks at the last answer alone learns of it, too.
  struct {
    DWORD failing;
    // The answers expected from StartDocW, StartPage and EndPage. Cases 1 and 2 fail at the first,
    // 3 at the second, 4 at the third, and 5 not before EndDoc.
    int document, page, pageEnd;
  } const kCases[] = {{1, SP_ERROR, SP_ERROR, SP_ERROR},
                      {2, SP_ERROR, SP_ERROR, SP_ERROR},
                      {3, 1, SP_ERROR, SP_ERROR},
                      {4, 1, 1, SP_ERROR},
                      {5, 1, 1, 1}};
  for (const auto& [failing, started, page, pageEnd] : kCases) {
    SCOPED_TRACE(failing);
    settings.dmMediaType = failing;
    create();
    // A job's number is not known beforehand, so each positive one is cut down to 1, while
    // SP_ERROR stays as it is.
    EXPECT_EQ(std::min(StartDocW(context, &document), 1), started);
    EXPECT_EQ(StartPage(context), page);
    EXPECT_EQ(EndPage(context), pageEnd);
    // Cleared so that a write fault found below was set by EndDoc itself. In cases 1 and 2 no
    // document was started, so the error is a different one.
    SetLastError(0);
    EXPECT_EQ(EndDoc(context), SP_ERROR);
    EXPECT_EQ(GetLastError() == ERROR_WRITE_FAULT, failing >= 3);
    EXPECT_EQ(GetFileAttributesA("C:\\letter.prn"), INVALID_FILE_ATTRIBUTES);
    DeleteDC(std::exchange(context, nullptr));
  }
}

struct Picture {
  // The height is positive, so the rows run from the bottom up: the first row of bytes, with two
  // red pixels, is the lowest one. Four pixels of three bytes make 12, which needs no padding.
  BITMAPINFOHEADER header{sizeof(BITMAPINFOHEADER), 4, 2, 1, 24, BI_RGB, 0, 0, 0, 0, 0};
  BYTE rows[2][12] = {{0, 0, 255, 0, 0, 255}, {1, 2, 3}};

  const BITMAPINFO* info() const { return reinterpret_cast<const BITMAPINFO*>(&header); }
};

TEST_F(Printing, DrawingBecomesTheDriversCalls) {
  const LOGBRUSH hatch{BS_HATCHED, kRed, HS_CROSS}, black{BS_SOLID, 0, 0};
  const POINT triangle[] = {{1, 1}, {5, 1}, {3, 4}};
  const Picture picture;
  // Each case draws on a fresh page. Rectangles in the log are left, top, right, bottom: 3 by 4
  // pixels at 1,2 become 1,2,4,6. The second case lies beyond the page's 12 columns, so the driver
  // hears nothing.
  const std::pair<std::function<void(HDC)>, std::string> kCases[] = {
      {[](HDC dc) { PatBlt(dc, 1, 2, 3, 4, WHITENESS); }, "BitBlt FFFF 1,2,4,6 #000000"},
      {[](HDC dc) { PatBlt(dc, 40, 2, 3, 4, PATCOPY); }, ""},
      {[&](HDC dc) {
         // The background mode changes the raster operation from F0F0 to AAF0, which leaves the
         // gaps untouched, and the brush is realized anew. The third call changes neither and uses
         // the realized brush again.
         SelectObject(dc, CreateBrushIndirect(&hatch));
         PatBlt(dc, 0, 0, 2, 2, PATCOPY);
         SetBkMode(dc, TRANSPARENT);
         PatBlt(dc, 0, 0, 2, 2, PATCOPY);
         PatBlt(dc, 2, 2, 2, 2, PATCOPY);
       },
       "RealizeBrush\nBitBlt F0F0 0,0,2,2 hatch4 #0000FF on #FFFFFF\n"
       "RealizeBrush\nBitBlt AAF0 0,0,2,2 hatch4 #0000FF on #FFFFFF\n"
       "BitBlt AAF0 2,2,4,4 hatch4 #0000FF on #FFFFFF"},
      {[](HDC dc) {
         SelectObject(dc, CreatePen(PS_SOLID, 0, kRed));
         MoveToEx(dc, 1, 2, nullptr);
         LineTo(dc, 9, 2);
       },
       "StrokePath 0D0D M 1,2 9,2 thin #0000FF"},
      {[](HDC dc) {
         // A transparent dotted line is one call. An opaque one needs two: a solid line in the
         // background colour, then the dots over it.
         SelectObject(dc, CreatePen(PS_DOT, 1, kRed));
         SetBkMode(dc, TRANSPARENT);
         LineTo(dc, 9, 2);
         SetBkMode(dc, OPAQUE);
         LineTo(dc, 0, 0);
       },
       "StrokePath 0B0D M 0,0 9,2 thin/1/1 #0000FF\n"
       "StrokePath 0D0D M 9,2 0,0 thin #FFFFFF\nStrokePath 0B0D M 9,2 0,0 thin/1/1 #0000FF"},
      {[&](HDC dc) {
         // Without a brush only the outline is left. The dashes of a geometric pen grow with its
         // width, so width 3 gives 3/3/3.
         SelectObject(dc, GetStockObject(NULL_BRUSH));
         SelectObject(dc, ExtCreatePen(PS_GEOMETRIC | PS_DOT, 3, &black, 0, nullptr));
         SetROP2(dc, R2_XORPEN);
         Polygon(dc, triangle, 3);
       },
       "StrokePath 0707 M 1,1 5,1 3,4 Z wide 3/3/3 #000000"},
      {[](HDC dc) { Rectangle(dc, 1, 1, 5, 4); },
       "StrokeAndFillPath 0D0D 1 M 1,1 4,1 4,3 1,3 Z thin #000000 #FFFFFF"},
      {[&](HDC dc) {
         BeginPath(dc);
         PolyBezierTo(dc, triangle, 3);
         LineTo(dc, 0, 6);
         EndPath(dc);
         SetPolyFillMode(dc, WINDING);
         FillPath(dc);
       },
       "FillPath 0D0D 2 M 0,0 1,1 5,1 3,4 L 0,6 Z #FFFFFF"},
      {[&](HDC dc) {
         SetDIBitsToDevice(dc, 5, 1, 4, 2, 0, 0, 0, 2, picture.rows, picture.info(), DIB_RGB_COLORS);
       },
       "CopyBits 5,1,9,3 from 0,0 of 4x2 #010203"},
      {[&](HDC dc) {
         // The source is counted from the bottom: row 0 of the program is row 1 for the driver,
         // and its first pixel is red.
         StretchDIBits(dc, 0, 0, 8, 2, 0, 0, 4, 1, picture.rows, picture.info(), DIB_RGB_COLORS, SRCCOPY);
       },
       "StretchBlt 1 0,0,8,2 <- 0,1,4,2 from 0,1 of 4x2 #0000FF"},
      // Mirrored pictures are turned before.
      {[&](HDC dc) {
         // A width of -4 from x = 4 covers columns 0 to 4. The row red, red, black, black is
         // turned round and begins with black; its size now fits, so a plain copy is enough.
         StretchDIBits(dc, 4, 0, -4, 1, 0, 0, 4, 1, picture.rows, picture.info(), DIB_RGB_COLORS, SRCCOPY);
       },
       "CopyBits 0,0,4,1 from 0,0 of 4x1 #000000"},
      // Drivers never see what lies beyond a picture's borders.
      {[&](HDC dc) {
         // Six source columns from -1 fill 12, two for each. Only columns 0 to 4 exist, which land
         // on 2 to 10; of the four rows the lower two exist, which land on 2 to 4.
         StretchDIBits(dc, 0, 0, 12, 4, -1, 0, 6, 4, picture.rows, picture.info(), DIB_RGB_COLORS, SRCCOPY);
       },
       "StretchBlt 1 2,2,10,4 <- 0,0,4,2 from 0,0 of 4x2 #010203"},
      {[&](HDC dc) {
         StretchDIBits(dc, 0, 0, 4, 2, 0, 0, 4, 2, picture.rows, picture.info(), DIB_RGB_COLORS, SRCAND);
       },
       "StretchBltROP 8888 0,0,4,2 <- 0,0,4,2 -"},
  };
  for (const auto& [draw, expected] : kCases) {
    beginPage();
    draw(context);
    EXPECT_EQ(told(), expected.empty() ? "" : expected + "\n");
    DeleteDC(std::exchange(context, nullptr));
  }
}

TEST_F(Printing, TextsComeWithEachLettersPlace) {
  beginPage();
  LOGFONTW font{};
  font.lfHeight = -100;
  font.lfUnderline = TRUE;
  std::u16string(u"courier").copy(font.lfFaceName, LF_FACESIZE);
  SelectObject(context, CreateFontIndirectW(&font));
  SetTextAlign(context, TA_BASELINE);
  SetBkMode(context, TRANSPARENT);
  // The second letter stands at 1 + 70 = 71, and the underline ends at 71 + 5 = 76. Its height
  // depends on the font, so the pattern leaves it open.
  const INT advances[] = {70, 5};
  ExtTextOutW(context, 1, 2, 0, nullptr, u"Hi", 2, advances);
  EXPECT_THAT(told(), testing::MatchesRegex(
                          "TextOut 0D0D 'Hi' at 1,2 71,2 Courier New 100 line 1,[0-9]+,76,[0-9]+ #000000\n"));
}

TEST_F(Printing, ClipRegionsHaveANumberThatChangesWithThem) {
  beginPage();
  const auto clipTo = [this](std::initializer_list<RECT> parts) {
    HRGN region = CreateRectRgn(0, 0, 0, 0);
    for (auto [left, top, right, bottom] : parts) {
      HRGN part = CreateRectRgn(left, top, right, bottom);
      CombineRgn(region, region, part, RGN_OR);
      DeleteObject(part);
    }
    SelectClipRgn(context, region);
    DeleteObject(region);
    PatBlt(context, 0, 0, 9, 9, BLACKNESS);
  };
  // A single rectangle is logged without a number. The two regions after it have the same bounds,
  // 0,0,6,6, so only the number tells them apart; drawing twice with an unchanged region keeps it.
  clipTo({{0, 0, 6, 5}});
  clipTo({{0, 0, 2, 2}, {4, 4, 6, 6}});
  PatBlt(context, 0, 0, 9, 9, BLACKNESS);
  clipTo({{0, 0, 2, 2}, {3, 4, 6, 6}});
  SelectClipRgn(context, nullptr);
  PatBlt(context, 0, 0, 9, 9, BLACKNESS);
  EXPECT_EQ(told(),
            "BitBlt 0000 0,0,9,9 #000000 clip 0,0,6,5\n"
            "BitBlt 0000 0,0,9,9 #000000 clip1 0,0,6,6\n"
            "BitBlt 0000 0,0,9,9 #000000 clip1 0,0,6,6\n"
            "BitBlt 0000 0,0,9,9 #000000 clip2 0,0,6,6\n"
            "BitBlt 0000 0,0,9,9 #000000\n");
}

/// All that a band could shift: places, patterns, dashes, clips, pictures and letters.
void drawPage(HDC context) {
  SetBkMode(context, TRANSPARENT);
  const LOGBRUSH hatch{BS_HATCHED, kRed, HS_FDIAGONAL};
  HBRUSH lines = CreateBrushIndirect(&hatch);
  HGDIOBJ before = SelectObject(context, lines);
  SetBrushOrgEx(context, 1, 0, nullptr);
  PatBlt(context, 0, 0, 12, 7, PATCOPY);
  DeleteObject(SelectObject(context, before));
  const LOGBRUSH black{BS_SOLID, 0, 0};
  // This pen sets every other pixel, so column 11 is black in rows 0, 2, 4 and 6. A band that
  // starts at row 3 has to begin with a gap.
  HPEN thin = ExtCreatePen(PS_ALTERNATE, 1, &black, 0, nullptr);
  SelectObject(context, thin);
  MoveToEx(context, 11, 0, nullptr);
  LineTo(context, 11, 7);
  SelectObject(context, GetStockObject(BLACK_PEN));
  DeleteObject(thin);
  // Each row holds three pixels in its highest bits, filled up to four bytes. From the bottom up
  // they are black throughout, white-black-white, and black-white-black.
  const BYTE rows[3][4] = {{0x00}, {0xA0}, {0x40}};
  struct {
    BITMAPINFOHEADER header{sizeof(BITMAPINFOHEADER), 3, 3, 1, 1, BI_RGB, 0, 0, 0, 0, 0};
    RGBQUAD colours[2]{{0, 0, 0, 0}, {255, 255, 255, 0}};
  } picture;
  SetDIBitsToDevice(context, 4, 1, 3, 3, 0, 0, 0, 3, rows, reinterpret_cast<BITMAPINFO*>(&picture),
                    DIB_RGB_COLORS);
  LOGFONTW underlined{};
  underlined.lfHeight = -11;
  underlined.lfUnderline = TRUE;
  HGDIOBJ font = SelectObject(context, CreateFontIndirectW(&underlined));
  // The text starts six rows above the page, so only its lower part and the underline are seen.
  TextOutW(context, 1, -6, u"I", 1);
  DeleteObject(SelectObject(context, font));
}

TEST_F(Printing, APageIsTheSameInAnyNumberOfBands) {
  std::string whole;
  for (DWORD rows : {7, 3, 1}) {
    settings.dmNup = rows;
    for (bool isAskedFor : {false, true}) {
      SCOPED_TRACE(testing::Message() << rows << " rows, " << isAskedFor);
      beginPage();
      if (isAskedFor) {
        RECT band{};
        int bands = 0;
        // The call still succeeds behind the last band, so it is the empty rectangle that ends the
        // loop.
        while (Escape(context, NEXTBAND, 0, nullptr, &band) > 0 && band.bottom > band.top) {
          EXPECT_EQ(band.top, static_cast<LONG>(rows) * bands++);
          drawPage(context);
        }
        // Rounded up, as the last band may be shorter: 7 rows in bands of 3 make (7 + 2) / 3 = 3
        // bands.
        EXPECT_EQ(bands, (7 + static_cast<int>(rows) - 1) / static_cast<int>(rows));
      } else {
        drawPage(context);
      }
      EXPECT_GT(EndPage(context), 0);
      std::string page;
      // Rows of the picture are recognised by their 12 characters, one for each pixel.
      // "StartBanding" happens to be as long and is left out by name.
      std::istringstream lines(told());
      for (std::string line; std::getline(lines, line);)
        if (line.size() == 12 && line != "StartBanding") page += line + '\n';
      if (whole.empty()) whole = page;
      EXPECT_EQ(page, whole);
      EXPECT_GT(EndDoc(context), 0);
      DeleteDC(std::exchange(context, nullptr));
    }
  }
  // Comparing the runs with each other would not notice a mistake common to all, so the picture
  // itself is checked, too. The hatch starts at column 1 because of the brush origin and repeats
  // after 8: row 1 has it at columns 2 and 10.
  EXPECT_EQ(whole,
            ".#.......r.#\n"
            ".#r.#.#...r.\n"
            ".#.r.#.....#\n"
            ".#..###.....\n"
            ".....r.....#\n"
            ".##...r.....\n"
            ".......r...#\n");
}

}  // namespace
