#include "ui/prefs/window/drawPicture.h"

#include "ui/util/controls/CTransparentBmp.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

void drawPicture(CDC& dc, CWnd& dialog, int control, UINT picture) {
  const CRect place = placeInParent(*dialog.GetDlgItem(control));
  CTransparentBmp bitmap;
  bitmap.LoadTransparent(picture, kTransparent, &place);
  bitmap.TransBlt(&dc, place.left, place.top, 0, 0);
}

}  // namespace kiv
