#include "ui/util/controls/TransStaticEdit.h"

namespace kiv {

IMPLEMENT_DYNAMIC(TransStaticEdit, CEdit)
BEGIN_MESSAGE_MAP(TransStaticEdit, CEdit)
  ON_WM_PAINT()
  ON_WM_LBUTTONDOWN()
END_MESSAGE_MAP()

void TransStaticEdit::OnLButtonDown(UINT, CPoint point) {
  moveParent(point);
  Default();
}

}  // namespace kiv
