#pragma once
#include <memory>

#include "ui/util/controls/CTransparentBmp.h"

namespace kiv {

/// Marks where a picture goes. Its parent draws it, in each WM_ERASEBKGND; the control's own window paints nothing.
/// Nothing here repaints either, for parents prepare their pictures while they erase: who changes one at another time
/// calls RedrawUnder.
class CTransStaticBmp : public CStatic {
  DECLARE_DYNAMIC(CTransStaticBmp)
public:
  enum Position {
    TopLeft,        // of the parent
    RightOfParent,  // at its top, 6 pixels from its right border
    InParent,       // where the control is
  };

  CTransStaticBmp() = default;

  /// The picture in the control's size, in place of an earlier one. Without a module the search chain is asked.
  void Initialize(UINT id, COLORREF transparent, Position position, HINSTANCE module = nullptr);
  /// The parent has moved or changed its size.
  void Initialize();
  /// These two are for the next picture: whether it keeps its background, and greys become the colours of the desktop.
  void SetSaveBmp(BOOL keepsBackground) { keepsBackground_ = keepsBackground; }
  void SetMapSystemColors(BOOL maps) { mapsColours_ = maps; }
  /// Takes the kept background from the parent's context.
  void ResetBkgnd(CDC* dc);

  // On a context of the parent.

  void DrawBmp(CDC* dc);
  /// On ground in the colour of dialogs.
  void DrawBmpWBkgnd(CDC* dc);

protected:
  void OnPaint();
  DECLARE_MESSAGE_MAP()

private:
  void takePlaces();
  void draw(CDC* dc);

  std::unique_ptr<CTransparentBmp> picture_;
  CRect place_;  // in the parent's client coordinates
  int parentWidth_ = 0;
  Position position_ = TopLeft;
  BOOL keepsBackground_ = FALSE;
  BOOL mapsColours_ = FALSE;
  bool wantsBackground_ = false;
};

}  // namespace kiv
