/*
 * Prints a spooled document on a port, either by playing its journal or by passing its bytes on as
 * they are. A journal is arranged into sides, and each side is played once for every band that the
 * driver asks for. Pausing and cancelling come from other threads and take hold where
 * checkCancelled is called: before each side, band and piece of raw data. Failures leave as
 * exceptions, after the begun document has been aborted or its handles closed.
 */
#include "outside/qemf/PrintJob.h"

#include <cstring>

#include "framework/base/Exception.h"

namespace kiv {
namespace {

using journal::Reader;

/// A page that nobody has ended yet is lost with the context.
class PrinterContext {
public:
  PrinterContext(const std::u16string& printer, const DriverDevMode& settings)
      : context_(CreateDCW(nullptr, printer.c_str(), nullptr, &settings.general)), settings_(settings) {
    if (!context_) throwLastError("PrinterContext CreateDC");
  }
  ~PrinterContext() { DeleteDC(context_); }
  PrinterContext(const PrinterContext&) = delete;
  PrinterContext& operator=(const PrinterContext&) = delete;
  operator HDC() const { return context_; }

  void change(const DriverDevMode& settings) {
    // Sides with equal settings, byte for byte, need no reset. A reset has to come between pages,
    // so play() calls this before StartPage.
    if (std::memcmp(&settings, &settings_, sizeof settings) == 0) return;
    if (!ResetDCW(context_, &settings.general)) throwLastError("PrinterContext ResetDC");
    settings_ = settings;
  }

private:
  const HDC context_;
  DriverDevMode settings_;
};

// For GDI calls that answer with zero or less when they fail.
void check(int answer, const char* what) {
  if (answer <= 0) throwLastError(what);
}

/// Somebody has printed into a file, and prints that.
std::optional<Reader> openJournal(const SpooledDocument& document, bool isRaw) {
  try {
    return std::optional<Reader>(std::in_place, document.size(), [&document](uint64_t offset, size_t size) {
      std::string bytes = document.read(offset, size);
      bytes.resize(size);  // it cannot have become shorter
      return bytes;
    });
  } catch (const Reader::Damaged&) {
    // A document said to be QEMF has to be a journal, so the damage is reported. With another
    // datatype it only means that print() passes the bytes on.
    if (!isRaw) throw;
    return {};
  }
}

}  // namespace

void PrintJob::print(const std::u16string& name) {
  const SpooledDocument document(name);
  if (const auto journal = openJournal(document, datatype_ != u"QEMF"))
    play(*journal);
  else
    passOn(&document);
}

void PrintJob::play(const Reader& journal) {
  if (journal.pages().empty()) return passOn(nullptr);  // which is done when the port has heard of it
  PrinterContext context(port_, getSettings(journal, 0));
  SidePlayer player(context, journal);
  const std::vector<Side> sides = player.arrange();
  tellPages(sides.size());
  DOCINFOW description{};
  description.cbSize = sizeof description;
  description.lpszDocName = title_.c_str();
  // The context was made with the settings of the first page, but its side may want others, such
  // as turned paper.
  context.change(player.settingsOf(sides.front()));
  check(StartDocW(context, &description), "PrintJob::play() StartDoc");
  try {
    for (const Side& side : sides) {
      checkCancelled();
      context.change(player.settingsOf(side));
      playSide(context, player, side);
    }
  } catch (...) {
    // Also reached when the job is cancelled. The document is given up before the context is
    // deleted.
    AbortDoc(context);
    throw;
  }
  check(EndDoc(context), "PrintJob::play() EndDoc");
}

/// With copies and empty ones, so that people see how far it is.
void PrintJob::tellPages(size_t count) {
  const PrinterHandle port(port_);
  JOB_INFO_1A info{};
  info.TotalPages = static_cast<DWORD>(count);
  SetJobA(port, id_, 1, reinterpret_cast<LPBYTE>(&info), 0);
}

void PrintJob::playSide(HDC context, SidePlayer& player, const Side& side) {
  check(StartPage(context), "PrintJob::playSide() StartPage");
  for (RECT band{};;) {
    checkCancelled();
    // NEXTBAND hands over what was drawn for the last band and tells the next one. An empty
    // rectangle ends the page, so the side is played again from its beginning for each band.
    check(::Escape(context, NEXTBAND, 0, nullptr, &band), "PrintJob::playSide() NEXTBAND");
    if (band.left >= band.right || band.top >= band.bottom) break;
    player.play(side, band);
  }
  check(EndPage(context), "PrintJob::playSide() EndPage");
}

void PrintJob::passOn(const SpooledDocument* document) {
  const PrinterHandle port(port_);
  // Copies, because DOC_INFO_1W takes pointers that are not const.
  std::u16string title = title_, datatype = u"RAW";
  DOC_INFO_1W description{title.data(), nullptr, datatype.data()};
  if (!StartDocPrinterW(port, 1, reinterpret_cast<LPBYTE>(&description)))
    throwLastError("PrintJob::passOn() StartDocPrinter");
  constexpr size_t kPiece = 1 << 16;
  std::string piece;
  DWORD written = 0;
  // Goes on by what was taken, not by what was read: if the port takes 40000 of 65536 bytes, the
  // next piece is read from 40000. Without a document nothing is written between start and end.
  for (uint64_t at = 0; document && !(piece = document->read(at, kPiece)).empty(); at += written) {
    checkCancelled();
    if (!WritePrinter(port, piece.data(), static_cast<DWORD>(piece.size()), &written))
      throwLastError("PrintJob::passOn() WritePrinter");
    if (!written) throw Win32Exception("the port takes nothing", ERROR_WRITE_FAULT, SourcePlace::here());
  }
  if (!EndDocPrinter(port)) throwLastError("PrintJob::passOn() EndDocPrinter");
}

void PrintJob::cancel() {
  // The flag comes first, so that a paused thread finds it set when resume() wakes it.
  isCancelled_ = true;
  resume();
}

void PrintJob::checkCancelled() {
  goesOn_.wait(INFINITE);
  if (isCancelled_)
    throw Win32Exception("the document is cancelled", ERROR_PRINT_CANCELLED, SourcePlace::here());
}

}  // namespace kiv
