/*
 * Paints a balloon as the background of a dialog and can turn it round. OnEraseBkgnd draws the
 * small or large picture until Mirror has made a reversed copy, and from then on that copy. Mirror
 * works with the client area and the text controls, so it needs the created window.
 */
#include "ui/util/dialogs/PopupDialog.h"

#include "ui/util/dialogs/resource.h"

namespace kiv {

IMPLEMENT_DYNAMIC(PopupDialog, CDialog)

BEGIN_MESSAGE_MAP(PopupDialog, CDialog)
  ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

void PopupDialog::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_BALLOON_TITLE, title_);
  DDX_Control(exchange, IDC_BALLOON_TEXT, message_);
  DDX_Control(exchange, IDC_BALLOON_PICTURE, picture_);
}

BOOL PopupDialog::OnInitDialog() {
  CDialog::OnInitDialog();
  message_.SetTextColor(GetSysColor(COLOR_INFOTEXT));
  return TRUE;
}

// For one call per dialog, since the bitmap it creates is kept for painting.
HRGN PopupDialog::Mirror(CBitmap& picture) {
  CRect all;
  GetClientRect(all);
  for (CWnd* text : {static_cast<CWnd*>(&title_), static_cast<CWnd*>(&message_)}) {
    CRect place;
    text->GetWindowRect(place);
    ScreenToClient(place);
    // Only the places are mirrored, not the texts: in a width of 330, a text from 20 to 300 moves
    // to 30 to 310.
    text->MoveWindow(all.right - place.right, place.top, place.Width(), place.Height());
  }
  CClientDC screen(this);
  CDC from, to;
  from.CreateCompatibleDC(&screen);
  to.CreateCompatibleDC(&screen);
  // Made for the screen's DC, because a fresh memory DC would give a monochrome bitmap.
  mirrored_.CreateCompatibleBitmap(&screen, all.Width(), all.Height());
  CBitmap *oldFrom = from.SelectObject(&picture), *oldTo = to.SelectObject(&mirrored_);
  // The negative width draws from the right edge to the left, which reverses the picture.
  to.StretchBlt(all.right, 0, -all.Width(), all.Height(), &from, 0, 0, all.Width(), all.Height(), SRCCOPY);
  // A bitmap can be in only one DC at a time, and both are used again after this.
  from.SelectObject(oldFrom);
  to.SelectObject(oldTo);
  return CTransparentBmp::BitmapToRegion(static_cast<HBITMAP>(mirrored_.GetSafeHandle()), kTransparent,
                                         nullptr);
}

BOOL PopupDialog::OnEraseBkgnd(CDC* dc) {
  if (mirrored_.GetSafeHandle()) {
    CRect all;
    GetClientRect(all);
    CDC from;
    from.CreateCompatibleDC(dc);
    CBitmap* before = from.SelectObject(&mirrored_);
    dc->BitBlt(0, 0, all.Width(), all.Height(), &from, 0, 0, SRCCOPY);
    from.SelectObject(before);
    return FALSE;
  }
  // Chosen while painting, because SetLarge is called only after the window has been created.
  picture_.Initialize(isLarge_ ? IDB_LARGE_BALLOON : IDB_BALLOON, kTransparent, CTransStaticBmp::TopLeft);
  picture_.DrawBmp(dc);
  return FALSE;
}

}  // namespace kiv
