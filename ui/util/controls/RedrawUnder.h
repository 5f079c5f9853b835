#pragma once
// How the controls of this room draw.
//
// A top-level window has one picture, and its controls paint into it. What stands on its parent's ground cannot be
// painted again by itself: the old text or picture would show through. So everything is painted in this order:
//
//   the parent's WM_ERASEBKGND   background, pictures, ink tanks, buttons and links, off-screen, copied once; answers 0
//   its controls                 labels, menu items and the buttons that paint themselves, into the same pixels
//
//   class                                     in the template             its own window paints
//   CTransStaticBmp, CGUIInkTank              STATIC, not visible         nothing
//   CGUIButton, CGUILink                      BUTTON                      nothing
//   COwnButton, CTSAButton, CMenuButton       BUTTON                      itself, when asked by WM_DRAWITEM
//   transbkstatic, TransStaticEdit            STATIC, EDIT                text alone; it erases nothing
//   Cstatbk                                   STATIC with SS_NOTIFY       its brush, then its text
//
// No window of ours has WS_CLIPCHILDREN.

#include <afxwin.h>

namespace kiv {

/// A control has changed: its parent's area under it is painted again, and all that lies there.
void RedrawUnder(CWnd& control);

/// The control's window in its parent's client coordinates.
CRect placeInParent(const CWnd& control);

}  // namespace kiv
