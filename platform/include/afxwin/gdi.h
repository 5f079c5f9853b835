#pragma once
// Pens, brushes, fonts, bitmaps, regions and palettes. An object deletes what it holds; each Create... first deletes
// what was there. FromHandle answers an object for a handle of somebody else, which lives as long as the message that
// is being handled.

#include <memory>
#include <utility>

#include "../winuser.h"
#include "geometry.h"
#include "text.h"

/// Keeps an object until the message that this thread handles has ended; without one, until the thread ends.
AFX_CLASS void AfxKeepForMessage(std::unique_ptr<CObject> object);

class AFX_CLASS CGdiObject : public CObject {
  DECLARE_DYNAMIC(CGdiObject)
public:
  CGdiObject() = default;
  ~CGdiObject() override {
    if (!isForeign_) DeleteObject();
  }

  HGDIOBJ GetSafeHandle() const { return m_hObject; }
  BOOL Attach(HGDIOBJ object) {
    if (object != m_hObject) DeleteObject();
    return (m_hObject = object) != nullptr;
  }
  HGDIOBJ Detach() { return std::exchange(m_hObject, nullptr); }
  BOOL DeleteObject() { return m_hObject && ::DeleteObject(Detach()); }
  BOOL CreateStockObject(int which) { return Attach(::GetStockObject(which)); }
  int GetObject(int size, LPVOID description) const { return ::GetObjectA(m_hObject, size, description); }

  template <class Object>
  static Object* borrow(HGDIOBJ handle) {
    if (!handle) return nullptr;
    auto object = std::make_unique<Object>();
    auto* result = object.get();
    result->m_hObject = handle;
    result->isForeign_ = true;
    AfxKeepForMessage(std::move(object));
    return result;
  }

  HGDIOBJ m_hObject = nullptr;

private:
  bool isForeign_ = false;
};

class AFX_CLASS CPen : public CGdiObject {
  DECLARE_DYNAMIC(CPen)
public:
  CPen() = default;
  CPen(int style, int width, COLORREF colour) { CreatePen(style, width, colour); }
  BOOL CreatePen(int style, int width, COLORREF colour) { return Attach(::CreatePen(style, width, colour)); }
  static CPen* FromHandle(HPEN pen) { return borrow<CPen>(pen); }
  operator HPEN() const { return static_cast<HPEN>(m_hObject); }
};

class AFX_CLASS CBrush : public CGdiObject {
  DECLARE_DYNAMIC(CBrush)
public:
  CBrush() = default;
  explicit CBrush(COLORREF colour) { CreateSolidBrush(colour); }
  BOOL CreateSolidBrush(COLORREF colour) { return Attach(::CreateSolidBrush(colour)); }
  BOOL CreateSysColorBrush(int which) { return Attach(::CreateSolidBrush(::GetSysColor(which))); }
  static CBrush* FromHandle(HBRUSH brush) { return borrow<CBrush>(brush); }
  operator HBRUSH() const { return static_cast<HBRUSH>(m_hObject); }
};

class AFX_CLASS CFont : public CGdiObject {
  DECLARE_DYNAMIC(CFont)
public:
  BOOL CreateFontIndirect(const LOGFONTA* description) { return Attach(::CreateFontIndirectA(description)); }
  /// The height is in tenths of a point, above or below 0 alike.
  BOOL CreatePointFontIndirect(const LOGFONTA* description, class CDC* context = nullptr);
  BOOL CreatePointFont(int tenthsOfPoint, LPCSTR face, class CDC* context = nullptr);
  int GetLogFont(LOGFONTA* description) const { return GetObject(sizeof(LOGFONTA), description); }
  static CFont* FromHandle(HFONT font) { return borrow<CFont>(font); }
  operator HFONT() const { return static_cast<HFONT>(m_hObject); }
};

class AFX_CLASS CBitmap : public CGdiObject {
  DECLARE_DYNAMIC(CBitmap)
public:
  /// Out of the search chain of the current module state, as all that is loaded by number.
  BOOL LoadBitmap(UINT id);
  BOOL CreateCompatibleBitmap(class CDC* like, int width, int height);
  int GetBitmap(BITMAP* description) const { return GetObject(sizeof(BITMAP), description); }
  static CBitmap* FromHandle(HBITMAP bitmap) { return borrow<CBitmap>(bitmap); }
  operator HBITMAP() const { return static_cast<HBITMAP>(m_hObject); }
};

class AFX_CLASS CPalette : public CGdiObject {
  DECLARE_DYNAMIC(CPalette)
public:
  BOOL CreatePalette(const LOGPALETTE* description) { return Attach(::CreatePalette(description)); }
  static CPalette* FromHandle(HPALETTE palette) { return borrow<CPalette>(palette); }
  operator HPALETTE() const { return static_cast<HPALETTE>(m_hObject); }
};

class AFX_CLASS CRgn : public CGdiObject {
  DECLARE_DYNAMIC(CRgn)
public:
  BOOL CreateRectRgn(int left, int top, int right, int bottom) {
    return Attach(::CreateRectRgn(left, top, right, bottom));
  }
  BOOL CreateRectRgnIndirect(LPCRECT area) {
    return CreateRectRgn(area->left, area->top, area->right, area->bottom);
  }
  BOOL CreateFromData(const XFORM* transformation, int size, const RGNDATA* data) {
    return Attach(::ExtCreateRegion(transformation, static_cast<DWORD>(size), data));
  }
  /// This one must be a region already.
  int CombineRgn(const CRgn* first, const CRgn* second, int how) {
    return ::CombineRgn(*this, *first, second ? static_cast<HRGN>(*second) : nullptr, how);
  }
  int OffsetRgn(int x, int y) { return ::OffsetRgn(*this, x, y); }
  int OffsetRgn(POINT by) { return OffsetRgn(by.x, by.y); }
  int GetRgnBox(LPRECT box) const { return ::GetRgnBox(*this, box); }
  BOOL PtInRegion(int x, int y) const { return ::PtInRegion(*this, x, y); }
  BOOL PtInRegion(POINT point) const { return PtInRegion(point.x, point.y); }
  static CRgn* FromHandle(HRGN region) { return borrow<CRgn>(region); }
  operator HRGN() const { return static_cast<HRGN>(m_hObject); }
};
