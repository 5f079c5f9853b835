#include "ui/util/services/CPrinterData.h"

#include <heapapi.h>

#include <algorithm>

#include "framework/base/StringBuilder.h"

namespace kiv {
namespace {

/// A printer for the length of a call: the caller's own handle, or one that ends here.
class OpenPrinter {
public:
  OpenPrinter(const char* name, HANDLE given) : name(toWideString(name)), handle(given) {
    if (!given && OpenPrinterW(this->name.data(), &handle, nullptr)) own_ = handle;
  }
  ~OpenPrinter() {
    if (own_) ClosePrinter(own_);
  }
  OpenPrinter(const OpenPrinter&) = delete;

  std::u16string name;
  HANDLE handle = nullptr;

private:
  HANDLE own_ = nullptr;
};

class LockedSettings {
public:
  explicit LockedSettings(HGLOBAL memory)
      : memory_(memory), settings_(static_cast<DEVMODEW*>(GlobalLock(memory))) {}
  ~LockedSettings() {
    GlobalUnlock(memory_);
    GlobalFree(memory_);
  }
  LockedSettings(const LockedSettings&) = delete;
  DEVMODEW* get() const { return settings_; }

private:
  const HGLOBAL memory_;
  DEVMODEW* const settings_;
};

}  // namespace

std::unique_ptr<PRINTER_INFO_2W, CPrinterData::EndOfBlock> CPrinterData::GetPrinterInfo2(const char* name,
                                                                                         HANDLE handle) {
  OpenPrinter printer(name, handle);
  DWORD needed = 0;
  GetPrinterW(printer.handle, 2, nullptr, 0, &needed);
  std::unique_ptr<PRINTER_INFO_2W, EndOfBlock> info(static_cast<PRINTER_INFO_2W*>(::operator new(needed)));
  if (!GetPrinterW(printer.handle, 2, reinterpret_cast<BYTE*>(info.get()), needed, &needed)) info.reset();
  return info;
}

BOOL CPrinterData::GetPrinterDevMode(const char* name, HGLOBAL* settings, HANDLE handle) {
  *settings = nullptr;
  OpenPrinter printer(name, handle);
  const LONG size = DocumentPropertiesW(nullptr, printer.handle, printer.name.data(), nullptr, nullptr, 0);
  if (size <= 0) return FALSE;
  HGLOBAL memory = GlobalAlloc(GHND, static_cast<SIZE_T>(size));
  if (!memory) return FALSE;
  const LONG answer = DocumentPropertiesW(nullptr, printer.handle, printer.name.data(),
                                          static_cast<DEVMODEW*>(GlobalLock(memory)), nullptr, DM_OUT_BUFFER);
  GlobalUnlock(memory);
  if (answer <= 0) {
    GlobalFree(memory);
    return FALSE;
  }
  *settings = memory;
  return TRUE;
}

BOOL CPrinterData::LoadPaperSizeData(const char* name) {
  if (name == printer_ && !papers_.empty()) return TRUE;
  papers_.clear();
  OpenPrinter printer(name, nullptr);
  HGLOBAL memory;
  if (!printer.handle || !GetPrinterDevMode(name, &memory, printer.handle)) return FALSE;
  const LockedSettings settings(memory);
  const int count = DeviceCapabilitiesW(printer.name.c_str(), nullptr, DC_PAPERS, nullptr, settings.get());
  if (count <= 0) return FALSE;
  std::u16string codes(static_cast<size_t>(count), 0);
  if (DeviceCapabilitiesW(printer.name.c_str(), nullptr, DC_PAPERS, codes.data(), settings.get()) != count)
    return FALSE;
  std::vector<Paper> papers;
  for (const auto code : codes) {
    settings.get()->dmPaperSize = static_cast<SHORT>(code);
    settings.get()->dmFields |= DM_PAPERSIZE;
    if (DocumentPropertiesW(nullptr, printer.handle, printer.name.data(), settings.get(), settings.get(),
                            DM_IN_BUFFER | DM_OUT_BUFFER) <= 0)
      return FALSE;
    HDC context = CreateDCW(nullptr, printer.name.c_str(), nullptr, settings.get());
    if (!context) return FALSE;
    const auto ask = [context](int what) { return GetDeviceCaps(context, what); };
    if (papers.empty()) resolution_ = CPoint(ask(LOGPIXELSX), ask(LOGPIXELSY));
    papers.push_back({static_cast<short>(code), CSize(ask(PHYSICALWIDTH), ask(PHYSICALHEIGHT)),
                      CRect(ask(PHYSICALOFFSETX), ask(PHYSICALOFFSETY), ask(HORZRES), ask(VERTRES))});
    DeleteDC(context);
  }
  printer_ = name;
  papers_ = std::move(papers);
  return TRUE;
}

BOOL CPrinterData::GetPrintableArea(const char* printer, short code, CRect& area, CPoint& resolution) {
  area = CRect();
  resolution = CPoint();
  if (!LoadPaperSizeData(printer)) return FALSE;
  const auto paper =
      std::find_if(papers_.rbegin(), papers_.rend(), [code](const Paper& each) { return each.code == code; });
  if (paper == papers_.rend()) return FALSE;
  area = paper->area;
  resolution = resolution_;
  return TRUE;
}

BOOL CPrinterData::GetBorderlessPaperSize(const char* printer, short& code, CRect& area) {
  const short wanted = std::exchange(code, short{-1});
  area = CRect();
  if (!LoadPaperSizeData(printer)) return FALSE;
  const auto paper = std::ranges::find(papers_, wanted, &Paper::code);
  if (paper == papers_.end()) return FALSE;
  const auto twin = std::find_if(papers_.rbegin(), papers_.rend(), [&paper](const Paper& each) {
    return each.physical == paper->physical && each.area.left == 0 && each.area.top == 0;
  });
  if (twin == papers_.rend()) return FALSE;
  code = twin->code;
  area = twin->area;
  return TRUE;
}

}  // namespace kiv
