#pragma once
#include "ui/util/links/LinkButton.h"

namespace kiv {

/// A link that its parent paints, as it does all CGUIButtons. The control in the template is a BUTTON.
class CGUILink : public LinkButton<CGUIButton> {
  DECLARE_DYNAMIC(CGUILink)
public:
  void SetDisabledBitmap(UINT id, COLORREF transparent, COLORREF text);

  /// Where the caption begins, from the control's corner. Else it stands beside the picture.
  void SetTextStart(int x, int y) { textStart_ = CPoint(x, y); }
  void OffsetTopLeft(int x, int y) { place_.OffsetRect(x, y); }
  /// Only its height, and whether it is bold.
  void SetFont(CGUIFont* font);
  /// Takes the place of the window again, which has moved; the arguments do not matter.
  void SetRect(CDC*, const CRect&, UINT) { place_ = placeInParent(*this); }

  /// Picture and caption, on a context of the parent.
  void DrawButton(CDC* dc) { draw(dc, captionColour()); }
  /// The same, with the caption of a disabled link in its own colour.
  void DrawButton1(CDC* dc) { draw(dc, IsWindowEnabled() ? captionColour() : disabledColour_); }

  /// As if the mouse had left.
  void KillMouseTracking();
  /// Does nothing: the owner acts on the click.
  void FollowLink(UINT) {}

protected:
  void OnMouseMove(UINT flags, CPoint point);
  void OnLButtonUp(UINT flags, CPoint point);
  void OnMouseLeave();
  void OnKillFocus(CWnd* next);
  DECLARE_MESSAGE_MAP()

private:
  void draw(CDC* dc, COLORREF caption);
  void drawCaption(CDC* dc, COLORREF colour);

  COLORREF disabledColour_ = 0xA0A0A0;
  bool isTracked_ = false;  // the system tells when the mouse leaves
};

/// Opens a topic of the application's help.
class CGUIHelpLink : public CGUILink {
  DECLARE_DYNAMIC(CGUIHelpLink)
public:
  void FollowLink(UINT topic) { showHelp(topic); }
};

/// Moves a wizard, which does it itself.
class CGUIWizardLink : public CGUILink {
  DECLARE_DYNAMIC(CGUIWizardLink)
};

}  // namespace kiv
