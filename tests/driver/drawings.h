#pragma once
// What the programs of these stories draw on the printer Office.

#include <windows.h>

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "tests/kit/documentSettings.h"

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

/// A picture that no packing makes smaller.
class Noise {
public:
  Noise(int width, int height)
      : info_{{sizeof(BITMAPINFOHEADER), width, height, 1, 24, BI_RGB, 0, 0, 0, 0, 0}, {}} {
    uint32_t noise = 1;
    // Rows end at whole numbers of 32 bits.
    pixels_.resize(static_cast<size_t>((3 * width + 3) / 4 * 4 * height));
    for (BYTE& pixel : pixels_) pixel = static_cast<BYTE>((noise = noise * 1664525 + 1013904223) >> 24);
  }
  void draw(HDC context, int x, int y) const {
    const auto width = static_cast<DWORD>(info_.bmiHeader.biWidth),
               height = static_cast<DWORD>(info_.bmiHeader.biHeight);
    SetDIBitsToDevice(context, x, y, width, height, 0, 0, 0, height, pixels_.data(), &info_, DIB_RGB_COLORS);
  }

private:
  const BITMAPINFO info_;
  std::vector<BYTE> pixels_;
};

/// Settings that say no more than this.
inline DEVMODEW wish(DWORD fields) {
  DEVMODEW settings{};
  settings.dmSpecVersion = 0x401;
  settings.dmSize = sizeof settings;
  settings.dmFields = fields;
  return settings;
}

}  // namespace kiv
