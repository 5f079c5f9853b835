/*
 * Creates fonts and bitmaps, and ties device contexts to C++ objects. The contexts for painting,
 * client area and whole window get their handle in the constructor and give it back in the
 * destructor with the matching call. They detach it as well, because the base destructor deletes
 * whatever it still holds.
 */
#include <cstdlib>
#include <cstring>

#include "platform/include/afxwin/window.h"

IMPLEMENT_DYNAMIC(CGdiObject, CObject)
IMPLEMENT_DYNAMIC(CPen, CGdiObject)
IMPLEMENT_DYNAMIC(CBrush, CGdiObject)
IMPLEMENT_DYNAMIC(CFont, CGdiObject)
IMPLEMENT_DYNAMIC(CBitmap, CGdiObject)
IMPLEMENT_DYNAMIC(CPalette, CGdiObject)
IMPLEMENT_DYNAMIC(CRgn, CGdiObject)
IMPLEMENT_DYNAMIC(CDC, CObject)
IMPLEMENT_DYNAMIC(CPaintDC, CDC)
IMPLEMENT_DYNAMIC(CClientDC, CDC)
IMPLEMENT_DYNAMIC(CWindowDC, CDC)

BOOL CFont::CreatePointFontIndirect(const LOGFONTA* description, CDC* context) {
  constexpr int kTenthsInAnInch = 720;
  CClientDC screen(nullptr);
  int dots = (context ? context : &screen)->GetDeviceCaps(LOGPIXELSY);
  LOGFONTA font = *description;
  // Tenths of a point become pixels, rounded to the nearest: 80 at 96 dots per inch gives (80 * 96
  // + 360) / 720 = 11. The minus asks for the height of the characters instead of the cell.
  font.lfHeight = -((std::abs(font.lfHeight) * dots + kTenthsInAnInch / 2) / kTenthsInAnInch);
  return CreateFontIndirect(&font);
}
BOOL CFont::CreatePointFont(int tenthsOfPoint, LPCSTR face, CDC* context) {
  LOGFONTA font{};
  font.lfHeight = tenthsOfPoint;
  font.lfCharSet = DEFAULT_CHARSET;
  std::strncpy(font.lfFaceName, face, LF_FACESIZE - 1);
  return CreatePointFontIndirect(&font, context);
}

BOOL CBitmap::LoadBitmap(UINT id) {
  LPCSTR name = MAKEINTRESOURCEA(id);
  return Attach(::LoadBitmapA(AfxFindResourceHandle(name, RT_BITMAP), name));
}
BOOL CBitmap::CreateCompatibleBitmap(CDC* like, int width, int height) {
  return Attach(::CreateCompatibleBitmap(*like, width, height));
}

CDC::~CDC() {
  if (!isForeign_) DeleteDC();
}

CDC* CDC::FromHandle(HDC context) {
  if (!context) return nullptr;
  auto object = std::make_unique<CDC>();
  CDC* result = object.get();
  result->m_hDC = context;
  // Keeps the destructor from deleting a context that belongs to somebody else.
  result->isForeign_ = true;
  // The object goes when the current message ends, so callers must not store the pointer.
  AfxKeepForMessage(std::move(object));
  return result;
}

CPaintDC::CPaintDC(CWnd* window) : window_(*window) {
  Attach(::BeginPaint(window_, &m_ps));
}
CPaintDC::~CPaintDC() {
  ::EndPaint(window_, &m_ps);
  Detach();
}

CClientDC::CClientDC(CWnd* window) : window_(window ? window->m_hWnd : nullptr) {
  Attach(::GetDC(window_));
}
CClientDC::~CClientDC() {
  ::ReleaseDC(window_, Detach());
}

CWindowDC::CWindowDC(CWnd* window) : window_(window ? window->m_hWnd : nullptr) {
  Attach(::GetWindowDC(window_));
}
CWindowDC::~CWindowDC() {
  ::ReleaseDC(window_, Detach());
}
