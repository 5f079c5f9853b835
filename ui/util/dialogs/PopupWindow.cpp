/*
 * Opens a balloon beside an anchor and cuts the window to the shape of its picture. Title, message
 * and corner are kept here and also passed on to an existing dialog, so they can be set before or
 * after it is created. ShowWindow creates the dialog when there is none, and during that the side
 * is chosen, before the window is moved to its corner.
 */
#include "ui/util/dialogs/PopupWindow.h"

#include "ui/util/controls/freeAreaOf.h"
#include "ui/util/dialogs/resource.h"
#include "ui/util/registry/RegistryValues.h"

namespace kiv {

IMPLEMENT_DYNAMIC(PopupWindow, CObject)

static constexpr CSize kTip(10, 6);  // lies over the anchor

void PopupWindow::SetMessage(const CString& message) {
  message_ = message;
  if (dialog_) dialog_->SetMessage(message);
}

void PopupWindow::SetTitle(const CString& title) {
  title_ = title;
  if (dialog_) dialog_->SetTitle(title);
}

void PopupWindow::SetPosition(const RECT* anchor) {
  corner_ = CPoint(anchor->left, anchor->top) - kTip;
  if (dialog_)
    dialog_->SetWindowPos(nullptr, corner_.x, corner_.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

// The size counts only when this call creates the dialog.
int PopupWindow::ShowWindow(int show, CWnd* parent, int isLarge) {
  if (!dialog_) create(parent, isLarge == 1);
  UINT flags = SWP_NOSIZE | (show ? SWP_SHOWWINDOW : SWP_HIDEWINDOW);
  if (!takesFocus()) flags |= SWP_NOACTIVATE;
  dialog_->SetWindowPos(&CWnd::wndTop, corner_.x, corner_.y, 0, 0, flags);
  return 1;
}

void PopupWindow::create(CWnd* parent, bool isLarge) {
  dialog_ = std::make_unique<PopupDialog>(nullptr);
  dialog_->Create(isLarge ? IDD_LARGE_BALLOON : IDD_BALLOON, parent);
  dialog_->SetLarge(isLarge);
  CRect area;
  dialog_->GetClientRect(area);
  CTransparentBmp shape;
  HRGN opaque = shape.LoadTransparent(isLarge ? IDB_LARGE_BALLOON : IDB_BALLOON, kTransparent, &area);
  // Without a region the balloon stays an unturned rectangle.
  if (opaque && turn(area.Width())) {
    dialog_->SetWindowRgn(dialog_->Mirror(shape), TRUE);
  } else if (opaque) {
    // The picture keeps its region, and the window its own.
    HRGN own = CreateRectRgn(0, 0, 0, 0);
    // CombineRgn needs an existing region to copy into.
    CombineRgn(own, opaque, nullptr, RGN_COPY);
    dialog_->SetWindowRgn(own, TRUE);
  }
  dialog_->SetTitle(title_);
  dialog_->SetMessage(message_);
}

// Moves the corner to the other side only if the right has no room and the left has. With the
// other side at 200 and a width of 330, left would be -120, so in an area that begins at 0 the
// balloon stays on the right.
bool PopupWindow::turn(int width) {
  const CRect free = freeAreaOf(dialog_->GetParent());
  const int left = otherSide_ + kTip.cx - width;
  if (corner_.x + width <= free.right || left < free.left) return false;
  corner_.x = left;
  return true;
}

// A missing key or value counts as no, and then the balloon is shown without being activated.
bool PopupWindow::takesFocus() {
  CRegistry key;
  return key.Open(HKEY_LOCAL_MACHINE, product_.getText("IDO_OEM_INKJET_IDENT"), 0, KEY_ALL_ACCESS) &&
         readNumber(key, "EnableBubbleHelp") == 1u;
}

}  // namespace kiv
