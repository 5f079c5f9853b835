#pragma once
// For tests: a picture that they paint on, or that shows a window, and read as letters.

#include <string>

#include "platform/gui/look/Look.h"

namespace platform {

class Sheet {
public:
  Sheet(int width, int height) : width_(width), height_(height), dc_(CreateCompatibleDC(nullptr)) {
    BITMAPINFO info{};
    info.bmiHeader = {sizeof(BITMAPINFOHEADER), width, -height, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    void* bits = nullptr;
    bitmap_ = CreateDIBSection(dc_, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
    pixels_ = static_cast<DWORD*>(bits);
    old_ = SelectObject(dc_, bitmap_);
    SelectObject(dc_, look::font());
    RECT all = area();
    FillRect(dc_, &all, look::brush(COLOR_BTNFACE));
  }
  /// What a window's client area shows now.
  Sheet(HWND window, int width, int height) : Sheet(width, height) {
    HDC shown = GetDC(window);
    BitBlt(dc_, 0, 0, width, height, shown, 0, 0, SRCCOPY);
    ReleaseDC(window, shown);
  }
  ~Sheet() {
    SelectObject(dc_, old_);
    DeleteObject(bitmap_);
    DeleteDC(dc_);
  }
  Sheet(const Sheet&) = delete;
  operator HDC() const { return dc_; }
  RECT area() const { return {0, 0, width_, height_}; }

  /// Red first, as people write it.
  DWORD at(int x, int y) const { return pixels_[y * width_ + x] & 0xFFFFFF; }

  /// A line of text for each of pixels: . face, W white, g grey, D dark grey, # black, H highlight, ? another.
  std::string asText() const {
    std::string text;
    for (int y = 0; y < height_; ++y) {
      for (int x = 0; x < width_; ++x) text += letterOf(at(x, y));
      text += '\n';
    }
    return text;
  }

private:
  static char letterOf(DWORD colour) {
    switch (colour) {
      case 0xD4D0C8:
        return '.';
      case 0xFFFFFF:
        return 'W';
      case 0x808080:
        return 'g';
      case 0x404040:
        return 'D';
      case 0x000000:
        return '#';
      case 0x0A246A:
        return 'H';
      default:
        return '?';
    }
  }

  int width_, height_;
  HDC dc_;
  HBITMAP bitmap_;
  HGDIOBJ old_;
  DWORD* pixels_;
};

}  // namespace platform
