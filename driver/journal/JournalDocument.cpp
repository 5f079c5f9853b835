/*
 * Carries a program's document from the system's driver calls into document_, whose bytes reach
 * the printer through writeAll(). DrvStartDoc() makes document_ and DrvEndDoc() removes it; the
 * page calls in between hand over the device's current setup and fail without a document. Failures
 * travel as Win32 error codes, 0 being success, until report() turns them into a BOOL.
 */
#include "driver/journal/JournalDocument.h"

#include <winspool.h>

#include <algorithm>
#include <utility>

#include "driver/device/Pdev.h"
#include "driver/settings/DriverFiles.h"
#include "driver/settings/Escapes.h"
#include "driver/settings/PrinterData.h"
#include "driver/settings/ProductFacts.h"
#include "framework/base/Exception.h"
#include "framework/base/Lowercase.h"

namespace kiv {
namespace {

/// Without pixels: the system has the driver draw all.
class RecordedSurface : public DeviceSurface {
public:
  explicit RecordedSurface(PDEV& device) {
    constexpr FLONG kAll = HOOK_BITBLT | HOOK_STRETCHBLT | HOOK_STRETCHBLTROP | HOOK_COPYBITS | HOOK_TEXTOUT |
                           HOOK_STROKEPATH | HOOK_FILLPATH | HOOK_STROKEANDFILLPATH;
    const PageGeometry& page = device.setup.devMode.geometry;
    handle_.reset(EngCreateDeviceSurface(&device, {page.width, page.length}, BMF_32BPP));
    // handle_ owns the surface by the time it is associated, so an exception from here deletes it.
    if (!handle_ || !EngAssociateSurface(handle(), device.handle, kAll)) throwLastError("no surface");
  }
  HSURF handle() const { return handle_.get(); }

private:
  struct Deleter {
    void operator()(HSURF surface) const { EngDeleteSurface(surface); }
  };
  std::unique_ptr<void, Deleter> handle_;
};

DWORD writeAll(HANDLE printer, const char* bytes, DWORD size) {
  // The spooler may take less than it was given: of 10 bytes it takes 4, and the next round offers
  // the other 6. Success with nothing written counts as a failure, or the loop would not end.
  for (DWORD written = 0; size; bytes += written, size -= written) {
    if (!WritePrinter(printer, const_cast<char*>(bytes), size, &written)) return GetLastError();
    if (!written) return ERROR_WRITE_FAULT;
  }
  return ERROR_SUCCESS;
}

// Packing is the rule: only a value whose first byte is 0 forbids it, not a missing or empty one.
bool mayPack(HANDLE printer) {
  const auto wish = readPrinterData(printer, "Compress");
  return !wish || wish->bytes.empty() || wish->bytes[0];
}

BOOL report(DWORD failure) {
  if (failure) SetLastError(failure);
  return !failure;
}

}  // namespace

JournalDocument::JournalDocument(HANDLE printer) : printer_(printer), mayPack_(mayPack(printer)) {}

BOOL JournalDocument::move(PDEV& from, PDEV& to) {
  // Before DrvStartDoc() there is nothing to carry over, as DrvStartPage() hands over the new
  // setup anyway.
  if (document_) document_->change(from.setup, to.setup);
  return TRUE;
}

HSURF JournalDocument::DrvEnableSurface(PDEV& device) {
  auto surface = std::make_unique<RecordedSurface>(device);
  const HSURF handle = surface->handle();
  // The device owns the surface from here on, and the handle is good for as long as it keeps it.
  device.surface = std::move(surface);
  return handle;
}

BOOL JournalDocument::DrvStartDoc(PDEV&, SURFOBJ*, LPWSTR, DWORD) {
  // One document at a time: a second start fails and leaves the first one as it is.
  if (document_) return report(ERROR_NO_SPOOL_SPACE);
  const DriverFiles& files = DriverFiles::own();
  const bool hasOptions =
      ProductFacts(files.folder, files.prefix).getNumber(ProductFacts::kPrinterHasOptions) == 1;
  document_.emplace(
      [printer = printer_](const char* bytes, DWORD size) { return writeAll(printer, bytes, size); },
      hasOptions);
  return TRUE;
}

BOOL JournalDocument::DrvStartPage(PDEV& device, SURFOBJ*) {
  return document_ && report(document_->beginPage(device.setup));
}

BOOL JournalDocument::DrvSendPage(PDEV& device, SURFOBJ*) {
  if (!document_) return FALSE;
  const DWORD failure = document_->beginPage(device.setup);  // unless there is one
  return report(failure ? failure : document_->endPage(device.setup));
}

BOOL JournalDocument::DrvEndDoc(PDEV& device, SURFOBJ*, FLONG flags) {
  if (!document_) return TRUE;
  const bool isWanted = !(flags & ED_ABORTDOC);
  // An aborted document gets no ending. Otherwise the instruction is taken out, so that the next
  // document does not end with it, too.
  const DWORD failure = isWanted ? document_->end(device.setup, std::exchange(instruction_, "")) : 0;
  // Also after a failure, so that a new document can be started.
  document_.reset();
  return report(failure);
}

BOOL JournalDocument::DrvRealizeBrush(PDEV&, BRUSHOBJ* brush, SURFOBJ*, SURFOBJ* pattern, SURFOBJ*,
                                      XLATEOBJ* colours, ULONG hatch) {
  return journal::Brush::RealizeQEMFBrush(brush, pattern, colours, hatch, ++nextBrush_);
}

// ---- what the device context can be asked ---------------------------------------------------------------

ULONG JournalDocument::DrvEscape(PDEV& device, const EscapeCall& call) {
  switch (call.code) {
    case SETCOPYCOUNT:
      return setCopyCount(device, call);
    case SENDBITMAPESC:
      instruction_ = call.input;
      return EscapeCall::kDone;
    case WANTBITMAPESC:
      // 0 tells the caller that no picture is needed; otherwise the answer names the edge, such as
      // 2 for DMDUP_VERTICAL.
      if (!document_ || !document_->wantsInstruction(device.setup)) return 0;
      return static_cast<ULONG>(device.setup.devMode.general.dmDuplex);
    case SENDFONTNAMEESC:
      setFonts(call.input);
      return EscapeCall::kDone;
    case WRITEQEMFTOFILE:
      isRaw_ = true;
      return EscapeCall::kDone;
    case SCANNER_FAST_PATH_COPY:
      return EscapeCall::kBadArguments;
    default:
      return EscapeCall::kNotSupported;
  }
}

ULONG JournalDocument::setCopyCount(PDEV& device, const EscapeCall& call) {
  constexpr SHORT kMost = 99;
  const auto wish = call.read<SHORT>();
  if (!wish) return EscapeCall::kBadArguments;
  SHORT& copies = device.setup.devMode.general.dmCopies;
  // A wish for 200 becomes 99, and the answer below tells the caller what it got. The document
  // only hears of a count that differs from the one before.
  const SHORT before = std::exchange(copies, std::min(*wish, kMost));
  if (copies != before && document_) document_->noteChange();
  call.answer(static_cast<DWORD>(copies));
  return EscapeCall::kDone;
}

void JournalDocument::setFonts(std::string_view names) {
  constexpr size_t kLength = LF_FACESIZE, kSize = kLength * sizeof(WCHAR);
  fonts_.clear();
  // Each name fills 32 characters, 64 bytes, and a shorter rest at the end is ignored. A name
  // without a zero keeps all 32, as find() then answers npos.
  for (; names.size() >= kSize; names.remove_prefix(kSize)) {
    std::u16string name(kLength, u'\0');
    std::memcpy(name.data(), names.data(), kSize);
    fonts_.push_back(toLower(name.substr(0, name.find(u'\0'))));
  }
}

}  // namespace kiv
