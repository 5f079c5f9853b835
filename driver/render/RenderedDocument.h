#pragma once
#include "driver/device/Pdev.h"
#include "driver/render/BandSurface.h"
#include "driver/render/PrintEngine.h"
#include "driver/render/UsageCounters.h"

namespace kiv {

/// A document whose pages are made here. The system draws a page band by band; each band's lines go to the print
/// engine, and its commands to the spooler:
///
///   DrvStartPage   DrvStartBanding (draw  DrvNextBand)*
///   DrvStartPage   draw   DrvSendPage                         one band: a page that is drawn at once
///
/// All that fails cancels the document: its calls answer FALSE from there on, and the engine ends it as cancelled.
class RenderedDocument final : public DrawnDocument {
public:
  explicit RenderedDocument(PDEV& device);
  ~RenderedDocument() override;

  BOOL move(PDEV& from, PDEV& to) override;
  HSURF DrvEnableSurface(PDEV& device) override;

  BOOL DrvStartDoc(PDEV& device, SURFOBJ* surface, LPWSTR name, DWORD job) override;
  BOOL DrvStartPage(PDEV& device, SURFOBJ* surface) override;
  BOOL DrvStartBanding(PDEV& device, SURFOBJ* surface, POINTL* origin) override;
  BOOL DrvNextBand(PDEV& device, SURFOBJ* surface, POINTL* origin) override;
  BOOL DrvSendPage(PDEV& device, SURFOBJ* surface) override;
  BOOL DrvEndDoc(PDEV& device, SURFOBJ* surface, FLONG flags) override;
  ULONG DrvEscape(PDEV& device, const EscapeCall& escape) override;

private:
  /// How far a page is, in twentieths, for the window that shows it.
  struct Progress {
    int step, next, count;
  };

  /// The first failure stays the document's.
  void cancel(DWORD code = ERROR_PRINT_CANCELLED) { failure_ = failure_ ? failure_ : code; }
  bool isCancelled() const { return failure_ != ERROR_SUCCESS; }
  /// Asks the system, too.
  bool isCancelled(SURFOBJ* surface);
  static BOOL refuse(DWORD reason);
  BOOL refuse() const { return refuse(failure_); }

  bool beginEnginePage(PageSetup& setup);
  bool endEnginePage();
  void endEngine();

  /// False when the document is cancelled.
  bool sendBand(PDEV& device, SURFOBJ* surface);
  void sendLine(const PDEV& device, std::span<const unsigned char> line);
  BOOL finishPage(const PageSetup& setup);
  void showProgress(HWND window, int lineCount);
  void sendCommands(std::string_view commands);

  ULONG passThrough(const PDEV& device, const EscapeCall& escape);
  ULONG sendCommands(const EscapeCall& escape);
  ULONG countPages(const EscapeCall& escape);

  const HANDLE spooler_;
  PrinterValues printer_;
  std::unique_ptr<PrintEngine> engine_;  // of a document that is drawn
  std::unique_ptr<UsageCounters> usage_;

  bool isStarted_ = false;
  DWORD failure_ = ERROR_SUCCESS;
  bool isOutputLost_ = false;
  bool isFailureTold_ = false;
  int pageCount_ = 0;
  int line_ = 0;        // of the page that is drawn
  int engineLine_ = 0;  // likewise of the engine's, which may be several of them
  Progress progress_ = {};
  DWORD newPageCount_ = 0;  // since the driver's windows have asked
  bool isOtherPort_ = false;
};

}  // namespace kiv
