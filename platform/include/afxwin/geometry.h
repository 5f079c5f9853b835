#pragma once
// Points, sizes and rectangles that can be calculated with.

#include <algorithm>

#include "../windef.h"

struct CSize : SIZE {
  constexpr CSize() : SIZE{0, 0} {}
  constexpr CSize(int cx, int cy) : SIZE{cx, cy} {}
  constexpr CSize(SIZE size) : SIZE(size) {}

  friend constexpr bool operator==(const CSize& a, const CSize& b) { return a.cx == b.cx && a.cy == b.cy; }
  constexpr CSize operator+(SIZE other) const { return {cx + other.cx, cy + other.cy}; }
  constexpr CSize operator-(SIZE other) const { return {cx - other.cx, cy - other.cy}; }
  constexpr CSize operator-() const { return {-cx, -cy}; }
};

struct CPoint : POINT {
  constexpr CPoint() : POINT{0, 0} {}
  constexpr CPoint(int x, int y) : POINT{x, y} {}
  constexpr CPoint(POINT point) : POINT(point) {}
  /// As mouse messages carry it.
  constexpr explicit CPoint(LPARAM packed)
      : POINT{static_cast<SHORT>(LOWORD(static_cast<uintptr_t>(packed))),
              static_cast<SHORT>(HIWORD(static_cast<uintptr_t>(packed)))} {}

  friend constexpr bool operator==(const CPoint& a, const CPoint& b) { return a.x == b.x && a.y == b.y; }
  constexpr void Offset(int dx, int dy) { x += dx, y += dy; }
  constexpr CPoint operator+(SIZE size) const { return {x + size.cx, y + size.cy}; }
  constexpr CPoint operator+(POINT other) const { return {x + other.x, y + other.y}; }
  constexpr CPoint operator-(SIZE size) const { return {x - size.cx, y - size.cy}; }
  constexpr CSize operator-(POINT other) const { return {x - other.x, y - other.y}; }
};

struct CRect : RECT {
  constexpr CRect() : RECT{0, 0, 0, 0} {}
  constexpr CRect(int left, int top, int right, int bottom) : RECT{left, top, right, bottom} {}
  constexpr CRect(const RECT& rect) : RECT(rect) {}
  constexpr CRect(LPCRECT rect) : RECT(*rect) {}
  constexpr CRect(POINT corner, SIZE size)
      : RECT{corner.x, corner.y, corner.x + size.cx, corner.y + size.cy} {}
  constexpr CRect(POINT topLeft, POINT bottomRight)
      : RECT{topLeft.x, topLeft.y, bottomRight.x, bottomRight.y} {}

  constexpr operator LPRECT() { return this; }
  constexpr operator LPCRECT() const { return this; }

  constexpr int Width() const { return right - left; }
  constexpr int Height() const { return bottom - top; }
  constexpr CSize Size() const { return {Width(), Height()}; }
  constexpr CPoint TopLeft() const { return {left, top}; }
  constexpr CPoint BottomRight() const { return {right, bottom}; }
  constexpr CPoint CenterPoint() const { return {(left + right) / 2, (top + bottom) / 2}; }
  constexpr BOOL IsRectEmpty() const { return left >= right || top >= bottom; }
  constexpr BOOL IsRectNull() const { return *this == CRect(); }
  constexpr BOOL PtInRect(POINT point) const {
    return point.x >= left && point.x < right && point.y >= top && point.y < bottom;
  }
  friend constexpr bool operator==(const CRect& a, const CRect& b) {
    return a.left == b.left && a.top == b.top && a.right == b.right && a.bottom == b.bottom;
  }

  constexpr void SetRect(int l, int t, int r, int b) { *this = {l, t, r, b}; }
  constexpr void SetRectEmpty() { *this = {}; }
  constexpr void CopyRect(LPCRECT other) { *this = *other; }
  constexpr void OffsetRect(int x, int y) { left += x, right += x, top += y, bottom += y; }
  constexpr void OffsetRect(SIZE by) { OffsetRect(by.cx, by.cy); }
  constexpr void OffsetRect(POINT by) { OffsetRect(by.x, by.y); }
  constexpr void InflateRect(int x, int y) { InflateRect(x, y, x, y); }
  constexpr void InflateRect(int l, int t, int r, int b) { left -= l, top -= t, right += r, bottom += b; }
  constexpr void DeflateRect(int x, int y) { InflateRect(-x, -y); }
  constexpr void DeflateRect(int l, int t, int r, int b) { InflateRect(-l, -t, -r, -b); }
  constexpr void NormalizeRect() {
    if (left > right) std::swap(left, right);
    if (top > bottom) std::swap(top, bottom);
  }
  /// FALSE, and all zero, when they have nothing in common.
  constexpr BOOL IntersectRect(LPCRECT a, LPCRECT b) {
    *this = {std::max(a->left, b->left), std::max(a->top, b->top), std::min(a->right, b->right),
             std::min(a->bottom, b->bottom)};
    if (IsRectEmpty()) SetRectEmpty();
    return !IsRectEmpty();
  }
  /// An empty one counts for nothing.
  constexpr BOOL UnionRect(LPCRECT a, LPCRECT b) {
    if (CRect(a).IsRectEmpty()) return *this = *b, !IsRectEmpty();
    if (CRect(b).IsRectEmpty()) return *this = *a, TRUE;
    *this = {std::min(a->left, b->left), std::min(a->top, b->top), std::max(a->right, b->right),
             std::max(a->bottom, b->bottom)};
    return TRUE;
  }
  constexpr CRect operator+(POINT by) const { return {left + by.x, top + by.y, right + by.x, bottom + by.y}; }
  constexpr CRect operator-(POINT by) const { return *this + POINT{-by.x, -by.y}; }
};
