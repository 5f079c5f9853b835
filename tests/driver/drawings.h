#pragma once
// What the programs of these stories draw on the printer Office.

#include <winddiui.h>
#include <windows.h>
#include <winspool.h>

#include <functional>
#include <string>

#include "driver/settings/DriverDevMode.h"

namespace kiv {

/// A document of pages on one device context. Answers an exit code: 0, or what failed.
class Drawing {
public:
  explicit Drawing(const DEVMODEW* settings = nullptr)
      : context_(CreateDCW(nullptr, u"Office", nullptr, settings)) {}
  ~Drawing() {
    if (context_) DeleteDC(context_);
  }
  Drawing(const Drawing&) = delete;
  Drawing& operator=(const Drawing&) = delete;
  operator HDC() const { return context_; }

  bool start(const char16_t* output = nullptr) {
    DOCINFOW document{};
    document.cbSize = sizeof document;
    document.lpszDocName = u"drawing";
    document.lpszOutput = output;
    return context_ && StartDocW(context_, &document) > 0;
  }
  bool page(const std::function<void()>& draw) {
    if (StartPage(context_) <= 0) return false;
    draw();
    return EndPage(context_) > 0;
  }
  bool end() { return EndDoc(context_) > 0; }

  /// Black.
  void fill(int x, int y, int width, int height) {
    SelectObject(context_, GetStockObject(BLACK_BRUSH));
    PatBlt(context_, x, y, width, height, PATCOPY);
  }

private:
  const HDC context_;
};

/// The settings that a device context of Office begins with, for programs that know this driver.
inline DriverDevMode getOwnSettings(DEVMODEW* wishes = nullptr) {
  DriverDevMode own{};
  HANDLE printer;
  char16_t name[] = u"Office";
  if (!OpenPrinterW(name, &printer, nullptr)) return own;
  DOCEVENT_CREATEDCPRE input{nullptr, name, wishes, FALSE};
  DEVMODEW* settings = nullptr;
  DocumentEvent(printer, nullptr, DOCUMENTEVENT_CREATEDCPRE, sizeof input, &input, sizeof settings,
                &settings);
  if (settings) {
    own = reinterpret_cast<const DriverDevMode&>(*settings);
    DocumentEvent(printer, nullptr, DOCUMENTEVENT_CREATEDCPOST, sizeof settings, &settings, 0, nullptr);
  }
  ClosePrinter(printer);
  return own;
}

/// Settings that say no more than this.
inline DEVMODEW wish(DWORD fields) {
  DEVMODEW settings{};
  settings.dmSpecVersion = 0x401;
  settings.dmSize = sizeof settings;
  settings.dmFields = fields;
  return settings;
}

}  // namespace kiv
