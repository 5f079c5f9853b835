#pragma once
#include <optional>

#include "ui/util/controls/CGUIButton.h"

namespace kiv {

/// A link: a picture, a caption in the colour of links, and a hand over both. A click is reported like that of a button, and
/// the owner follows the link. Its parent paints it, as it does all CGUIButtons; the control in the template is a BUTTON.
///
/// The mouse is over the link when it is over an opaque pixel of the picture or over the caption. Where the caption is for
/// the mouse is measured in the window's own font.
class CGUILink : public CGUIButton {
  DECLARE_DYNAMIC(CGUILink)
public:
  // All replace earlier pictures and take the place of the window, which must exist. Pictures keep their size; number 0 is
  // one that shows nothing. With a picture for it the link changes under the mouse. The text's colour is not used.

  void Initialize(UINT normal, UINT hover, UINT pressed, COLORREF transparent, COLORREF text);
  void Initialize(UINT normal, UINT pressed, COLORREF transparent, COLORREF text);
  void Initialize(UINT normal, COLORREF transparent);
  void SetDisabledBitmap(UINT id, COLORREF transparent, COLORREF text);

  void SetLinkTextColor(COLORREF colour) { linkColour_ = colour; }
  void SetLinkHoverColor(COLORREF colour) { hoverColour_ = colour; }
  /// All flags of DrawText. At first the caption is a single line in the middle of the height.
  void SetTextAlignmentFlags(UINT flags) { format_ = flags; }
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

  BOOL HitTest(CPoint point) override;
  /// Shows that the mouse is there, or no longer.
  void CheckHover(CPoint point);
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
  COLORREF captionColour() const { return isPressed() || isHovering() ? hoverColour_ : linkColour_; }
  void draw(CDC* dc, COLORREF caption);
  void drawCaption(CDC* dc, COLORREF colour);
  CRect captionPlace() const;
  CRect captionForMouse();

  COLORREF linkColour_ = 0;
  COLORREF hoverColour_ = 0xFF0000;
  COLORREF disabledColour_ = 0xA0A0A0;
  std::optional<CPoint> textStart_;
  UINT format_ = DT_SINGLELINE | DT_VCENTER;
  bool hasHoverLook_ = false, hasPressedLook_ = false;
  bool isTracked_ = false;  // the system tells when the mouse leaves
};

/// Opens a topic of the application's help.
class CGUIHelpLink : public CGUILink {
  DECLARE_DYNAMIC(CGUIHelpLink)
public:
  void FollowLink(UINT topic);
};

/// Moves a wizard, which does it itself.
class CGUIWizardLink : public CGUILink {
  DECLARE_DYNAMIC(CGUIWizardLink)
};

}  // namespace kiv
