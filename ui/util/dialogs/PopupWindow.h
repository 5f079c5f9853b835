#pragma once
#include <memory>

#include "ui/util/dialogs/PopupDialog.h"
#include "ui/util/options/QnlProduct.h"

namespace kiv {

/// Shows a speech balloon beside something, and keeps its texts while it is hidden.
class PopupWindow : public CObject {
  DECLARE_DYNAMIC(PopupWindow)
public:
  /// Does nothing: the balloons have numbers of their own.
  void SetResourceIds(UINT, UINT, UINT) {}

  // Each also reaches a balloon that is there.

  void SetMessage(const CString& message);
  void SetTitle(const CString& title);
  /// A little left of and above this rectangle of the screen.
  void SetPosition(const RECT* anchor);

  /// Where it opens to the left instead, when there is no room on the right.
  void SetOtherSide(int x) { otherSide_ = x; }

  /// Makes the balloon at the first time. It takes the focus only on computers whose registry wants that
  /// ("EnableBubbleHelp" in the product's key).
  int ShowWindow(int show, CWnd* parent, int isLarge);
  void DestroyWindow() { dialog_.reset(); }

private:
  void create(CWnd* parent, bool isLarge);
  /// Whether it opens to the left. Its corner is there then.
  bool turn(int width);
  bool takesFocus();

  std::unique_ptr<PopupDialog> dialog_;
  CPoint corner_;
  int otherSide_ = 0;
  CString title_, message_;
  QnlProduct product_;
};

}  // namespace kiv
