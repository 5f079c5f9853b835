#pragma once
#include <afxwin.h>

namespace kiv {

/// Behind each picture of the system: what is pure green in it lets show what lies there.
constexpr COLORREF kTransparent = 0x00FF00;

/// A picture out of a module's resources of which one colour is transparent. It is drawn on the pixels that are there;
/// when it keeps its background, on those that were there at first.
class CTransparentBmp : public CBitmap {
  DECLARE_DYNAMIC(CTransparentBmp)
public:
  CTransparentBmp() = default;

  /// Without a module the search chain is asked. The target stretches the picture to its size. Answers the opaque
  /// pixels, counted from the picture's corner, or null without such a picture; the region stays this object's.
  HRGN LoadTransparent(HINSTANCE module, UINT id, COLORREF transparent, const CRect* target);
  HRGN LoadTransparent(UINT id, COLORREF transparent, const CRect* target) {
    return LoadTransparent(nullptr, id, transparent, target);
  }
  HRGN LoadTransparent(UINT id, COLORREF transparent, int keepsBackground, const CRect* target) {
    SetSaveBmp(keepsBackground);
    return LoadTransparent(id, transparent, target);
  }

  /// Draws it with its corner there, stretched unless both lengths are 0.
  void TransBlt(CDC* dc, int x, int y, int width, int height);

  /// For the next LoadTransparent.
  void SetSaveBmp(BOOL keepsBackground) { keepsBackground_ = keepsBackground; }
  /// Greys become the colours of the desktop, from the next LoadTransparent on.
  void SetMapSystemColors(BOOL maps) { mapsColours_ = maps; }
  /// Takes the background from there, when it is to be kept: by the second form from the context's corner.
  void SetBkgnd(CDC* dc, const CRect* area) { takeBackground(*dc, area->TopLeft(), area->Size()); }
  void SetBkgnd(CPaintDC* dc, const CRect* area) { takeBackground(*dc, {}, area->Size()); }
  /// Puts picture and background together anew at each drawing: for pictures that lie on others that change.
  void SetOverlap(BOOL overlaps) { overlaps_ = overlaps; }
  /// Shows no more of the picture than lies in the region, which is counted like that of the opaque pixels.
  void SetClipRgn(HRGN region);

  int ReturnWidth() const { return size_.cx; }
  int ReturnHeight() const { return size_.cy; }
  void SetWidth(int width) { size_.cx = width; }
  void SetHeight(int height) { size_.cy = height; }

  /// The pixels of the bitmap, stretched to the target's size if there is one, that have another colour. The region is
  /// the caller's; null without a bitmap.
  static HRGN BitmapToRegion(HBITMAP bitmap, COLORREF transparent, const CRect* target);

private:
  void takeBackground(CDC& dc, CPoint corner, CSize size);
  /// Only where it is opaque, with its corner at (0, 0).
  void drawPicture(CDC& on, CSize size);

  CSize loadedSize_, size_;  // as it is, as it is drawn
  CRgn opaque_, clip_;
  bool mapsColours_ = false;

  bool keepsBackground_ = false;
  CBitmap kept_;  // the background, and from the first drawing on the picture with it
  bool isBackgroundTaken_ = false;
  bool isComposed_ = false;
  bool overlaps_ = false;
};

}  // namespace kiv
