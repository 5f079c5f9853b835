#pragma once
// The raster core: pictures, regions, paths and letters, and what is drawn with them. It builds on the C++ library and
// base/ alone and knows neither windows nor device contexts: those, and printer drivers, are thin over it. Start with
//
//   Pixels.h   a picture's memory                 Path.h   outlines, which become regions
//   Region.h   any set of pixels                  Font.h   letters
//   Draw.h     fill, copy, stretch, draw lines    Png.h    pictures in files
//
// All functions may be called from any thread. Pictures and regions belong to their caller; fonts are shared.

#include <compare>
#include <cstdint>

namespace platform::raster {

/// 0xRRGGBB. The highest byte has no meaning.
using Colour = uint32_t;

struct Point {
  int x = 0;
  int y = 0;

  bool operator==(const Point&) const = default;
  Point operator+(Point other) const { return {x + other.x, y + other.y}; }
  Point operator-(Point other) const { return {x - other.x, y - other.y}; }
};

struct Size {
  int width = 0;
  int height = 0;

  bool operator==(const Size&) const = default;
};

/// The right and the bottom border lie outside.
struct Rect {
  int left = 0;
  int top = 0;
  int right = 0;
  int bottom = 0;

  bool operator==(const Rect&) const = default;
  int width() const { return right - left; }
  int height() const { return bottom - top; }
  Point corner() const { return {left, top}; }
  bool isEmpty() const { return left >= right || top >= bottom; }
  bool contains(Point point) const {
    return left <= point.x && point.x < right && top <= point.y && point.y < bottom;
  }
  Rect operator+(Point by) const { return {left + by.x, top + by.y, right + by.x, bottom + by.y}; }
  /// What lies in both; empty when nothing does.
  Rect operator&(const Rect& other) const {
    return {left > other.left ? left : other.left, top > other.top ? top : other.top,
            right < other.right ? right : other.right, bottom < other.bottom ? bottom : other.bottom};
  }
};

}  // namespace platform::raster
