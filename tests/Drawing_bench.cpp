// Pages that programs draw: 3000 letters, 100 lines and a photo on Letter paper, at 600 dots per inch.

#include <windows.h>
#include <wingdi.h>
#include <winspool.h>

#include <fstream>
#include <iostream>
#include <optional>
#include <sstream>
#include <stdexcept>

#include "measure/Bench.h"
#include "outside/qemf/SidePlayer.h"
#include "platform/computer/TestProgram.h"
#include "platform/spooler/Spooler.h"
#include "setup/Installation.h"

using namespace kiv;
using platform::Computer;
using platform::Program;

namespace {

constexpr int kInch = 600;

void check(bool isDone, const char* what) {
  if (!isDone) throw std::runtime_error(what + (" fails with " + std::to_string(GetLastError())));
}

struct Photo {
  static constexpr int kWidth = 1200, kHeight = 900;

  Photo() {
    // Bright and dark places, and the noise that all cameras have.
    uint32_t noise = 1;
    for (size_t i = 0; i < pixels.size(); ++i) {
      noise = noise * 1664525 + 1013904223;
      pixels[i] = static_cast<BYTE>(i / 3 % kWidth / 6 + (noise >> 28));
    }
  }
  const BITMAPINFO info{{sizeof(BITMAPINFOHEADER), kWidth, kHeight, 1, 24, BI_RGB, 0, 0, 0, 0, 0}, {}};
  std::vector<BYTE> pixels = std::vector<BYTE>(3 * kWidth * kHeight);
};

void drawPage(HDC context) {
  static const Photo photo;
  LOGFONTW description{};
  description.lfHeight = -83;
  std::u16string(u"Arial").copy(description.lfFaceName, LF_FACESIZE);
  HFONT font = CreateFontIndirectW(&description);
  const HGDIOBJ before = SelectObject(context, font);
  SetBkMode(context, TRANSPARENT);
  const std::u16string text = u"Sixty letters and blanks are in each of these fifty lines..";
  for (int line = 0; line < 50; ++line) TextOutW(context, 100, 2500 + 70 * line, text.data(), 60);
  DeleteObject(SelectObject(context, before));
  for (int line = 0; line < 100; ++line) {
    MoveToEx(context, 3000, 100 + 20 * line, nullptr);
    LineTo(context, 4700, 2000 - 15 * line);
  }
  StretchDIBits(context, 100, 100, 4 * kInch, 3 * kInch, 0, 0, Photo::kWidth, Photo::kHeight,
                photo.pixels.data(), &photo.info, DIB_RGB_COLORS, SRCCOPY);
}

constexpr int kWidth = 4799, kHeight = 6260;
const BITMAPINFO kWholePage{{sizeof(BITMAPINFOHEADER), kWidth, kHeight, 1, 24, BI_RGB, 0, 0, 0, 0, 0}, {}};

/// The same page, as browsers and viewers print it.
void drawBitmap(HDC context) {
  void* pixels;
  const HDC memory = CreateCompatibleDC(context);
  const HBITMAP page = CreateDIBSection(memory, &kWholePage, DIB_RGB_COLORS, &pixels, nullptr, 0);
  SelectObject(memory, page);
  PatBlt(memory, 0, 0, kWidth, kHeight, WHITENESS);
  drawPage(memory);
  BitBlt(context, 0, 0, kWidth, kHeight, memory, 0, 0, SRCCOPY);
  DeleteDC(memory);
  DeleteObject(page);
}

/// A device context of a printer, for one document after the other.
class Printer {
public:
  explicit Printer(const WCHAR* name = u"Office", const DEVMODEW* settings = nullptr)
      : context_(CreateDCW(nullptr, name, nullptr, settings)) {
    check(context_, "CreateDC");
  }
  ~Printer() { DeleteDC(context_); }
  Printer(const Printer&) = delete;
  operator HDC() const { return context_; }

  /// Answers the job.
  DWORD start(const WCHAR* file = nullptr) {
    const DOCINFOW document{sizeof document, u"page", file, nullptr, 0};
    const int job = StartDocW(context_, &document);
    check(job > 0, "StartDoc");
    return static_cast<DWORD>(job);
  }
  template <class Draw>
  void page(Draw draw) {
    check(StartPage(context_) > 0, "StartPage");
    draw(context_);
    check(EndPage(context_) > 0, "EndPage");
  }
  void end() { check(EndDoc(context_) > 0, "EndDoc"); }

private:
  const HDC context_;
};

constexpr char kJournal[] = "C:\\page.qemf", kBitmapJournal[] = "C:\\bitmap.qemf";

// ---- a journal becomes lines for the engine -------------------------------------------------------------

const Side kPage{.pages = {0}, .isWhole = true};  // the journal's only one

/// The least that it takes: the raster core paints the same calls on a white page.
class PlayedPicture {
public:
  explicit PlayedPicture(const journal::Reader& journal) : journal_(journal) {
    SelectObject(context_, CreateDIBSection(context_, &kWholePage, DIB_RGB_COLORS, nullptr, nullptr, 0));
  }
  void play() {
    PatBlt(context_, 0, 0, kWidth, kHeight, WHITENESS);
    SidePlayer(context_, journal_).play(kPage, {0, 0, kWidth, kHeight});
  }

private:
  const journal::Reader& journal_;
  const HDC context_ = CreateCompatibleDC(nullptr);
};

/// The driver makes lines of the journal's page, for a file.
class PlayedPrinter {
public:
  PlayedPrinter(const journal::Reader& journal, const WCHAR* file)
      : journal_(journal),
        settings_(journal.settings(journal.pages()[0])),
        printer_(u"Office", &settings_.general) {
    printer_.start(file);
  }
  void play() {
    printer_.page([this](HDC context) {
      SidePlayer player(context, journal_);
      for (RECT band{}; Escape(context, NEXTBAND, 0, nullptr, &band) > 0 && band.bottom > band.top;)
        player.play(kPage, band);
    });
  }
  void end() { printer_.end(); }

private:
  const journal::Reader& journal_;
  const DriverDevMode settings_;
  Printer printer_;
};

/// Plays a journal's page whenever it is told to: on the printer, or on a white picture.
TEST_PROGRAM(playsPage) {
  const std::string bytes = Computer::own().read(words[2]);
  const journal::Reader journal(bytes);
  auto playAsTold = [](auto page) {
    for (std::string line; std::getline(std::cin, line);) {
      page.play();
      printf("done: %s\n", line.c_str());
    }
    return 0;
  };
  return words[1] == "printer" ? playAsTold(PlayedPrinter(journal, u"C:\\played"))
                               : playAsTold(PlayedPicture(journal));
}

// ---- the whole road -------------------------------------------------------------------------------------

/// Office is an all-in-one, and Away has the same driver, but no device.
struct Room {
  Room() {
    std::filesystem::remove_all(Computer::own().root() / "spool");  // what an earlier room has left waiting
    installProduct({"system", "driver", "office"});
    spooler.emplace(startPrinting());
    printer.waitForOutput("plugged into port");
    run("spool printer delete Office");
    run("spool driver add \"Vorn X100 Series\" vr__dr5c.dll vr__ui5c.dll");
    for (const char* place : {"Office --port USB001", "Away --port USB009"})
      run("spool printer add " + std::string(place) +
          " --monitor \"" PRODUCT_PORT_MONITOR "\" --driver \"Vorn X100 Series\"");
    Printer office;
    auto record = [&](const WCHAR* file, auto draw) {
      office.start(file);
      office.page(draw);
      office.end();
    };
    record(u"C:\\page.qemf", drawPage);
    record(u"C:\\bitmap.qemf", drawBitmap);
    const std::string bytes = Computer::own().read(kJournal);
    const journal::Reader journal(bytes);
    PlayedPrinter ready(journal, u"C:\\ready");
    ready.play();
    ready.end();
  }

  std::optional<Program> spooler;
  Program printer = Computer::own().start("allinone --bytes no");
};

std::string fileOf(const char* path) {
  return Computer::own().file(path).string();
}

void waitUntilPrinted(DWORD job) {
  platform::SpoolerCall call(platform::SpoolerRequest::kFollow, job);
  for (; call.code() == ERROR_SUCCESS; call.receive()) {
    platform::MessageReader answer = call.answer();
    if (answer.read<platform::JobRecord>().state == platform::JobState::kPrinted) return;
  }
  check(false, "the document");
}

std::optional<Room> room;
std::optional<Program> oneBand, manyBands, picture;

void enterWith(const std::string& journal) {
  room.emplace();
  oneBand.emplace(Computer::own().start("playsPage printer " + journal, "memory=268435456"));
  manyBands.emplace(Computer::own().start("playsPage printer " + journal, "memory=8388608"));
  picture.emplace(Computer::own().start("playsPage picture " + journal));
}
void enter() {
  enterWith(kJournal);
}
void leave() {
  for (auto* program : {&oneBand, &manyBands, &picture}) program->reset();
  room.reset();
}

Bench engine(
    "draw/one band", "play a page on the driver, to the engine", [] { oneBand->order("page"); },
    "make a white picture, and play it there", [] { picture->order("page"); }, enter, leave);
Bench bands(
    "draw/12 bands", "the same in 12 bands", [] { manyBands->order("page"); }, "in one",
    [] { oneBand->order("page"); }, enter, leave);

Bench bitmap(
    "draw/bitmap", "a page that is one bitmap, in 12 bands", [] { manyBands->order("page"); }, "in one",
    [] { oneBand->order("page"); }, [] { enterWith(kBitmapJournal); }, leave);

std::optional<Printer> away, office;

Bench program(
    "draw/document", "a program draws a page, from StartDoc to EndDoc",
    [] {
      away->start();
      away->page(drawPage);
      away->end();
    },
    "queue as many bytes with spool print", [] { run("spool print Away " + fileOf(kJournal)); },
    [] {
      enter();
      away.emplace(u"Away");
    },
    [] {
      away.reset();
      leave();
    });

Bench paper(
    "draw/printed", "the same, until it is printed",
    [] {
      const DWORD job = office->start();
      office->page(drawPage);
      office->end();
      waitUntilPrinted(job);
    },
    "print the ready data of that page", [] { run("spool print Office " + fileOf("C:\\ready") + " --wait"); },
    [] {
      enter();
      office.emplace();
    },
    [] {
      office.reset();
      leave();
    });

}  // namespace
