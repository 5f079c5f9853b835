#pragma once
#include <optional>

#include "ui/util/controls/CGUIButton.h"
#include "ui/util/controls/COwnButton.h"

namespace kiv {

/// What makes a picture button a link, whether its parent paints it (CGUIButton) or it does so itself (COwnButton): a
/// caption in the colour of links, and a hand over picture and caption. A click is reported like that of a button, and
/// the owner follows the link.
///
/// The mouse is over the link when it is over an opaque pixel of the picture or over the caption.
template <class Button>
class LinkButton : public Button {
public:
  // All replace earlier pictures and take the place of the window, which must exist. Pictures keep their size; number 0
  // is one that shows nothing. With a picture for it the link changes under the mouse. The text's colour is not used.

  void Initialize(UINT normal, UINT hover, UINT pressed, COLORREF transparent, COLORREF text);
  void Initialize(UINT normal, UINT pressed, COLORREF transparent, COLORREF text);
  void Initialize(UINT normal, COLORREF transparent);

  void SetLinkTextColor(COLORREF colour) { linkColour_ = colour; }
  void SetLinkHoverColor(COLORREF colour) { hoverColour_ = colour; }
  /// All flags of DrawText. At first the caption is a single line in the middle of the height.
  void SetTextAlignmentFlags(UINT flags) { format_ = flags; }

  BOOL HitTest(CPoint point) override;
  /// Shows that the mouse is there, or no longer.
  void CheckHover(CPoint point);

protected:
  /// Blue and underlined, as people know links into the web.
  void lookLikeWebLink() {
    linkColour_ = hoverColour_ = 0xFF0000;
    this->SetTextUnderline();
    this->SetTextOffset(0, 0);
  }
  COLORREF captionColour() const {
    return this->isPressed() || this->isHovering() ? hoverColour_ : linkColour_;
  }
  /// With the direction in which people read, as the window's style says.
  UINT captionFormat();
  /// Where the caption begins in `link`, the window's place on the context that it is drawn on.
  CPoint captionCorner(const CRect& link) const;

  void OnMouseMove(UINT flags, CPoint point);
  void OnLButtonUp(UINT, CPoint point) { release(point); }
  /// False when nothing was clicked, or the window has gone with it.
  bool release(CPoint point);

  /// Of the caption, from the window's corner; else it stands beside the picture.
  std::optional<CPoint> textStart_;

private:
  /// Measured in the window's own font; without a start it is at the window's edge. Several lines share the text as far
  /// as there is room for them.
  CRect captionForMouse();

  COLORREF linkColour_ = 0;
  COLORREF hoverColour_ = 0xFF0000;
  UINT format_ = DT_SINGLELINE | DT_VCENTER;
  bool hasHoverLook_ = false, hasPressedLook_ = false;
};

/// A topic of the application's help, in the numbering of commands.
void showHelp(UINT topic);

}  // namespace kiv
