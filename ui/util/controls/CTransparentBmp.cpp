#include "ui/util/controls/CTransparentBmp.h"

#include <cstring>
#include <span>
#include <vector>

#include "ui/util/controls/CPalette256.h"

namespace kiv {

IMPLEMENT_DYNAMIC(CTransparentBmp, CBitmap)

namespace {

/// A context in memory that draws on a bitmap.
class OnBitmap : public CDC {
public:
  OnBitmap(CDC* like, HBITMAP bitmap) {
    CreateCompatibleDC(like);
    before_ = ::SelectObject(*this, bitmap);
  }
  ~OnBitmap() override { ::SelectObject(*this, before_); }

private:
  HGDIOBJ before_;
};

/// On a screen that shows 256 colours at a time: those of a picture, while it is drawn.
class ColoursInUse {
public:
  ColoursInUse(CDC& dc, HBITMAP picture) : dc_(dc) {
    if (!(dc.GetDeviceCaps(RASTERCAPS) & RC_PALETTE)) return;
    palette_.CreatePalette256(picture);
    before_ = ::SelectPalette(dc, *palette_.GetPalette(), TRUE);
    dc.RealizePalette();
  }
  ~ColoursInUse() {
    if (before_) ::SelectPalette(dc_, before_, TRUE);
  }
  ColoursInUse(const ColoursInUse&) = delete;

private:
  CDC& dc_;
  CPalette256 palette_;
  HPALETTE before_ = nullptr;
};

CSize sizeOf(HBITMAP bitmap) {
  BITMAP description{};
  ::GetObjectA(bitmap, sizeof description, &description);
  return {description.bmWidth, description.bmHeight};
}

/// Rectangles that become one region. The system gets them by the thousand, for some versions take no more at once.
class RegionBuilder {
public:
  void add(const RECT& rect) {
    rects_.push_back(rect);
    if (rects_.size() == kAtOnce) flush();
  }
  HRGN finish() {
    flush();
    return static_cast<HRGN>(all_.Detach());
  }

private:
  static constexpr size_t kAtOnce = 2000;

  void flush() {
    std::vector<std::byte> bytes(sizeof(RGNDATAHEADER) + rects_.size() * sizeof(RECT));
    CRect bounds;
    for (const RECT& rect : rects_) bounds.UnionRect(bounds, &rect);
    const RGNDATAHEADER header{sizeof header, RDH_RECTANGLES, static_cast<DWORD>(rects_.size()), 0, bounds};
    std::memcpy(bytes.data(), &header, sizeof header);
    if (!rects_.empty()) std::memcpy(&bytes[sizeof header], rects_.data(), rects_.size() * sizeof(RECT));
    rects_.clear();
    CRgn more;
    more.CreateFromData(nullptr, static_cast<int>(bytes.size()),
                        reinterpret_cast<const RGNDATA*>(bytes.data()));
    if (all_.GetSafeHandle())
      all_.CombineRgn(&all_, &more, RGN_OR);
    else
      all_.Attach(more.Detach());
  }

  std::vector<RECT> rects_;
  CRgn all_;
};

}  // namespace

HRGN CTransparentBmp::BitmapToRegion(HBITMAP bitmap, COLORREF transparent, const CRect* target) {
  if (!bitmap) return nullptr;
  const CSize from = sizeOf(bitmap), size = target ? target->Size() : from;
  BITMAPINFO info{};
  info.bmiHeader.biSize = sizeof info.bmiHeader;
  info.bmiHeader.biWidth = size.cx;
  info.bmiHeader.biHeight = -size.cy;  // the highest row first
  info.bmiHeader.biPlanes = 1;
  info.bmiHeader.biBitCount = 32;
  LPVOID bits = nullptr;
  CBitmap copy;
  if (!copy.Attach(CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0))) return nullptr;
  {
    OnBitmap source(nullptr, bitmap), to(nullptr, copy);
    to.SetStretchBltMode(COLORONCOLOR);
    to.StretchBlt(0, 0, size.cx, size.cy, &source, 0, 0, from.cx, from.cy, SRCCOPY);
  }

  RegionBuilder opaque;
  for (int y = 0; y < size.cy; ++y) {
    const std::span row(static_cast<const RGBQUAD*>(bits) + ptrdiff_t{y} * size.cx,
                        static_cast<size_t>(size.cx));
    auto shows = [&](int x) {
      const RGBQUAD pixel = row[static_cast<size_t>(x)];
      return RGB(pixel.rgbRed, pixel.rgbGreen, pixel.rgbBlue) != transparent;
    };
    for (int x = 0; x < size.cx; ++x) {
      const int first = x;
      while (x < size.cx && shows(x)) ++x;
      if (x > first) opaque.add({first, y, x, y + 1});
    }
  }
  return opaque.finish();
}

HRGN CTransparentBmp::LoadTransparent(HINSTANCE module, UINT id, COLORREF transparent, const CRect* target) {
  const LPCSTR name = MAKEINTRESOURCEA(id);
  if (!module) module = AfxFindResourceHandle(name, RT_BITMAP);
  const CSize wanted = target ? target->Size() : CSize();
  Attach(LoadImageA(module, name, IMAGE_BITMAP, wanted.cx, wanted.cy,
                    LR_CREATEDIBSECTION | (mapsColours_ ? LR_LOADMAP3DCOLORS : 0)));
  loadedSize_ = sizeOf(*this);
  size_ = target ? wanted : loadedSize_;
  clip_.DeleteObject();
  opaque_.Attach(BitmapToRegion(*this, transparent, target));

  kept_.DeleteObject();
  isComposed_ = isBackgroundTaken_ = false;
  if (keepsBackground_ && m_hObject) {
    CClientDC screen(nullptr);
    kept_.CreateCompatibleBitmap(&screen, size_.cx, size_.cy);
  }
  return opaque_;
}

void CTransparentBmp::SetClipRgn(HRGN region) {
  if (!opaque_.GetSafeHandle()) return;
  if (!clip_.GetSafeHandle()) clip_.CreateRectRgn(0, 0, 0, 0);
  ::CombineRgn(clip_, opaque_, region, RGN_AND);
}

void CTransparentBmp::takeBackground(CDC& dc, CPoint corner, CSize size) {
  if (!kept_.GetSafeHandle()) return;
  OnBitmap kept(&dc, kept_);
  kept.BitBlt(0, 0, size.cx, size.cy, &dc, corner.x, corner.y, SRCCOPY);
  isBackgroundTaken_ = true;
  isComposed_ = false;
}

void CTransparentBmp::drawPicture(CDC& on, CSize size) {
  OnBitmap picture(nullptr, *this);
  on.SelectClipRgn(clip_.GetSafeHandle() ? &clip_ : &opaque_);
  on.SetStretchBltMode(COLORONCOLOR);  // a mixed green would show as a seam
  on.StretchBlt(0, 0, size.cx, size.cy, &picture, 0, 0, loadedSize_.cx, loadedSize_.cy, SRCCOPY);
  on.SelectClipRgn(nullptr);
}

// The two kinds differ only in where the background comes from, and in whether it is kept with the picture on it.
void CTransparentBmp::TransBlt(CDC* dc, int x, int y, int width, int height) {
  if (!m_hObject) return;
  const bool isKept = kept_.GetSafeHandle() != nullptr;
  CRect seen;
  dc->GetClipBox(seen);
  if (!isKept && !seen.IntersectRect(seen, CRect(CPoint(x, y), size_))) return;

  ColoursInUse colours(*dc, *this);
  CBitmap passing;
  if (!isKept) passing.CreateCompatibleBitmap(dc, size_.cx, size_.cy);
  OnBitmap ground(dc, isKept ? kept_ : passing);
  if (!isKept || !isComposed_ || overlaps_) {
    if (!isBackgroundTaken_) ground.BitBlt(0, 0, size_.cx, size_.cy, dc, x, y, SRCCOPY);
    drawPicture(ground, width || height ? CSize(width, height) : size_);
    isComposed_ = true;
  }
  dc->BitBlt(x, y, size_.cx, size_.cy, &ground, 0, 0, SRCCOPY);
}

}  // namespace kiv
