#pragma once
#include "ui/util/controls/TransparentLabel.h"

namespace kiv {

/// The same kind of label for an EDIT, whose text people may change. Who drags it moves the window.
class TransStaticEdit : public TransparentLabel<CEdit> {
  DECLARE_DYNAMIC(TransStaticEdit)
protected:
  void OnLButtonDown(UINT flags, CPoint point);
  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
