#pragma once
// Printing: what a program draws on a printer's device context goes through its driver to the spooler.
//
//   wingdi.h          gdi/ resolves it          PrinterPage          DriverCalls           the driver
//   LineTo(dc ...) -> Surface::draw          -> now, or per band  -> DrvStrokePath      -> journal or band
//
// The Eng functions of winddi/services.h draw on the driver's bitmaps with the same raster core.

#include <memory>
#include <optional>
#include <string>

#include "platform/gui/printing/DriverCalls.h"
#include "platform/gui/printing/KeptPage.h"

namespace platform::printing {

/// A printer, opened for one device context.
class PrinterHandle {
public:
  explicit PrinterHandle(const WCHAR* name);
  ~PrinterHandle();
  PrinterHandle(const PrinterHandle&) = delete;

  explicit operator bool() const { return handle_ != nullptr; }
  HANDLE handle() const { return handle_; }
  const std::u16string& name() const { return name_; }
  /// Both empty when nobody knows.
  std::u16string port() const;
  std::string driver() const;

private:
  const std::u16string name_;
  HANDLE handle_ = nullptr;
};

/// What the driver has made for these settings: its PDEV, and the surface once there is a document.
class EnabledDevice {
public:
  /// Null, with the last error, when the driver refuses.
  static std::unique_ptr<EnabledDevice> enable(const Driver& driver, const PrinterHandle& printer,
                                               const DEVMODEW* settings);
  ~EnabledDevice();
  EnabledDevice(const EnabledDevice&) = delete;

  const GDIINFO& info() const { return info_; }
  raster::Rect page() const {
    return {0, 0, static_cast<int>(info_.ulHorzRes), static_cast<int>(info_.ulVertRes)};
  }
  int styleStep() const { return info_.denStyleStep > 0 ? info_.denStyleStep : 1; }
  DHPDEV handle() const { return device_; }

  bool enableSurface();
  /// Null until then.
  DriverCalls* surface() { return surface_ ? &*surface_ : nullptr; }
  /// Until then it knows the device alone: escapes may come at any time.
  SURFOBJ* record() { return surface_ ? surface_->record() : &bare_; }

private:
  EnabledDevice(const Driver& driver, const PrinterHandle& printer)
      : driver_(driver), system_(printer.handle()) {}

  const Driver& driver_;
  Device system_;
  GDIINFO info_{};
  DHPDEV device_ = nullptr;
  SURFOBJ bare_{};
  std::optional<DriverCalls> surface_;
};

/// The surface of a printer's device context, and its document. What is drawn between two pages is drawn nowhere.
class PrinterPage : public gdi::Surface {
public:
  /// Null, with the last error, when there is no such printer or its driver does not want it.
  static HDC open(const WCHAR* printer, const DEVMODEW* settings);

  // Each answers FALSE with the last error. The context's lock is held: the driver's calls come one after the other.

  bool reset(const DEVMODEW* settings);
  DWORD startDocument(const DOCINFOW& document);
  bool startPage();
  bool endPage();
  /// A document that lacks a page is not printed, even when the program has not looked at what the calls before
  /// answered.
  bool endDocument(bool isAborted);
  /// The next part of the page that the program draws itself; empty behind the last one.
  std::optional<raster::Rect> nextBand();
  int escape(int code, std::string_view input, std::span<char> output);

  raster::Rect page() const { return device_->page(); }
  HANDLE printer() const { return printer_.handle(); }

  int styleStep() const override { return device_->styleStep(); }
  int capability(int what) const override;
  void fill(const raster::Region& clip, const raster::Rect& area, const gdi::Fill& fill,
            raster::Operation operation) override;
  void copy(const raster::Region& clip, const gdi::Copy& copy) override;
  void draw(const raster::Region& clip, const gdi::Shape& shape) override;
  void write(const raster::Region& clip, const gdi::TextRun& text) override;
  void leaves(HDC context) override;

  explicit PrinterPage(const WCHAR* printer) : printer_(printer) {}

private:
  /// Where drawing goes now; null: nowhere.
  gdi::Surface* target();
  std::optional<raster::Rect> band(bool isFirst);
  /// Notes the first failure of the document's pages.
  bool noted(bool isDone);

  /// To be called at once: the last error is the driver's then, or none.
  template <class Function>
  Function* find(ULONG index) const {
    SetLastError(ERROR_SUCCESS);
    return (**driver_).find<Function>(index);
  }

  const PrinterHandle printer_;
  std::optional<DriverInUse> driver_;
  std::unique_ptr<EnabledDevice> device_;
  DWORD job_ = 0;
  DWORD failure_ = ERROR_SUCCESS;
  enum class State { kNoPage, kPage, kBand, kBehindLastBand } state_ = State::kNoPage;
  KeptPage kept_;
};

}  // namespace platform::printing
