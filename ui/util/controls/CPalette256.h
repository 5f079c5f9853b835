#pragma once
#include <afxwin.h>

namespace kiv {

/// The colours of a picture, for screens that show 256 at a time. Windows make one of their background picture and
/// realise it when they paint and on the palette messages. Without the picture there is none, and nothing is to be
/// selected.
class CPalette256 : public CPalette {
  DECLARE_DYNAMIC(CPalette256)
public:
  /// Of the current resource module.
  void CreatePalette256(UINT bitmapId);
  /// The bitmap stays the caller's.
  void CreatePalette256(HBITMAP bitmap);

  CPalette* GetPalette() { return &palette_; }

private:
  CPalette palette_;
};

}  // namespace kiv
