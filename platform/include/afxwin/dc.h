#pragma once
// Device contexts. CDC deletes the one that it has created; those of windows go with their object.

#include "gdi.h"

class CWnd;

class AFX_CLASS CDC : public CObject {
  DECLARE_DYNAMIC(CDC)
public:
  CDC() = default;
  ~CDC() override;

  HDC GetSafeHdc() const { return m_hDC; }
  operator HDC() const { return m_hDC; }
  BOOL Attach(HDC context) { return (m_hDC = context) != nullptr; }
  HDC Detach() { return std::exchange(m_hDC, nullptr); }
  BOOL DeleteDC() { return m_hDC && ::DeleteDC(Detach()); }
  /// In memory; null for one like the screen.
  BOOL CreateCompatibleDC(CDC* like) { return Attach(::CreateCompatibleDC(like ? like->m_hDC : nullptr)); }
  /// For a context of somebody else: lives as long as the message that is being handled.
  static CDC* FromHandle(HDC context);
  int GetDeviceCaps(int what) const { return ::GetDeviceCaps(m_hDC, what); }
  /// Whoever prints a document says so in m_bPrinting.
  BOOL IsPrinting() const { return m_bPrinting; }

  // Each answers what was selected before. Null selects nothing.

  CPen* SelectObject(CPen* pen) { return select(pen); }
  CBrush* SelectObject(CBrush* brush) { return select(brush); }
  CFont* SelectObject(CFont* font) { return select(font); }
  CBitmap* SelectObject(CBitmap* bitmap) { return select(bitmap); }
  /// Answers the kind of region.
  int SelectObject(CRgn* region) { return SelectClipRgn(region); }
  CGdiObject* SelectStockObject(int which) {
    return CGdiObject::borrow<CGdiObject>(::SelectObject(m_hDC, ::GetStockObject(which)));
  }
  CPalette* SelectPalette(CPalette* palette, BOOL inBackground) {
    return CPalette::FromHandle(
        ::SelectPalette(m_hDC, palette ? static_cast<HPALETTE>(*palette) : nullptr, inBackground));
  }
  UINT RealizePalette() { return ::RealizePalette(m_hDC); }

  COLORREF SetTextColor(COLORREF colour) { return ::SetTextColor(m_hDC, colour); }
  COLORREF SetBkColor(COLORREF colour) { return ::SetBkColor(m_hDC, colour); }
  int SetBkMode(int mode) { return ::SetBkMode(m_hDC, mode); }
  int SetStretchBltMode(int mode) { return ::SetStretchBltMode(m_hDC, mode); }
  CPoint SetWindowOrg(int x, int y) { return before(::SetWindowOrgEx, x, y); }
  CPoint SetWindowOrg(POINT point) { return SetWindowOrg(point.x, point.y); }
  CPoint SetBrushOrg(int x, int y) { return before(::SetBrushOrgEx, x, y); }
  int GetClipBox(LPRECT box) const { return ::GetClipBox(m_hDC, box); }
  int SelectClipRgn(CRgn* region) {
    return ::SelectClipRgn(m_hDC, region ? static_cast<HRGN>(*region) : nullptr);
  }

  CPoint MoveTo(int x, int y) { return before(::MoveToEx, x, y); }
  CPoint MoveTo(POINT point) { return MoveTo(point.x, point.y); }
  BOOL LineTo(int x, int y) { return ::LineTo(m_hDC, x, y); }
  BOOL LineTo(POINT point) { return LineTo(point.x, point.y); }
  BOOL Rectangle(int left, int top, int right, int bottom) {
    return ::Rectangle(m_hDC, left, top, right, bottom);
  }
  BOOL Rectangle(LPCRECT area) { return Rectangle(area->left, area->top, area->right, area->bottom); }
  void FillRect(LPCRECT area, CBrush* brush) { ::FillRect(m_hDC, area, *brush); }
  void FillSolidRect(LPCRECT area, COLORREF colour) {
    CBrush brush(colour);
    FillRect(area, &brush);
  }
  void FillSolidRect(int x, int y, int width, int height, COLORREF colour) {
    FillSolidRect(CRect(CPoint(x, y), CSize(width, height)), colour);
  }
  void FrameRect(LPCRECT area, CBrush* brush) { ::FrameRect(m_hDC, area, *brush); }
  void InvertRect(LPCRECT area) { ::InvertRect(m_hDC, area); }
  void DrawFocusRect(LPCRECT area) { ::DrawFocusRect(m_hDC, area); }
  BOOL DrawEdge(LPRECT area, UINT edge, UINT flags) { return ::DrawEdge(m_hDC, area, edge, flags); }
  BOOL DrawFrameControl(LPRECT area, UINT kind, UINT state) {
    return ::DrawFrameControl(m_hDC, area, kind, state);
  }

  BOOL PatBlt(int x, int y, int width, int height, DWORD operation) {
    return ::PatBlt(m_hDC, x, y, width, height, operation);
  }
  BOOL BitBlt(int x, int y, int width, int height, CDC* from, int fromX, int fromY, DWORD operation) {
    return ::BitBlt(m_hDC, x, y, width, height, from ? from->m_hDC : nullptr, fromX, fromY, operation);
  }
  BOOL StretchBlt(int x, int y, int width, int height, CDC* from, int fromX, int fromY, int fromWidth,
                  int fromHeight, DWORD operation) {
    return ::StretchBlt(m_hDC, x, y, width, height, *from, fromX, fromY, fromWidth, fromHeight, operation);
  }

  BOOL TextOut(int x, int y, const CString& text) { return TextOut(x, y, text, text.GetLength()); }
  BOOL TextOut(int x, int y, LPCSTR text, int length) { return ::TextOutA(m_hDC, x, y, text, length); }
  int DrawText(const CString& text, LPRECT area, UINT format) {
    return DrawText(text, text.GetLength(), area, format);
  }
  int DrawText(LPCSTR text, int length, LPRECT area, UINT format) {
    return ::DrawTextA(m_hDC, text, length, area, format);
  }
  CSize GetTextExtent(const CString& text) const { return GetTextExtent(text, text.GetLength()); }
  CSize GetTextExtent(LPCSTR text, int length) const {
    CSize size;
    ::GetTextExtentPoint32A(m_hDC, text, length, &size);
    return size;
  }
  BOOL GetTextMetrics(TEXTMETRICA* metrics) const { return ::GetTextMetricsA(m_hDC, metrics); }

  HDC m_hDC = nullptr;
  BOOL m_bPrinting = FALSE;

private:
  template <class Object>
  Object* select(Object* object) {
    return Object::template borrow<Object>(::SelectObject(m_hDC, object ? object->m_hObject : nullptr));
  }
  CPoint before(BOOL(WINAPI* set)(HDC, int, int, LPPOINT), int x, int y) {
    CPoint previous;
    set(m_hDC, x, y, &previous);
    return previous;
  }

  bool isForeign_ = false;
};

/// In the handler of WM_PAINT, from its beginning to its end.
class AFX_CLASS CPaintDC : public CDC {
  DECLARE_DYNAMIC(CPaintDC)
public:
  explicit CPaintDC(CWnd* window);
  ~CPaintDC() override;

  PAINTSTRUCT m_ps;

private:
  const HWND window_;
};

/// The window without its frame; null is the screen.
class AFX_CLASS CClientDC : public CDC {
  DECLARE_DYNAMIC(CClientDC)
public:
  explicit CClientDC(CWnd* window);
  ~CClientDC() override;

private:
  const HWND window_;
};

/// The window with its frame.
class AFX_CLASS CWindowDC : public CDC {
  DECLARE_DYNAMIC(CWindowDC)
public:
  explicit CWindowDC(CWnd* window);
  ~CWindowDC() override;

private:
  const HWND window_;
};
