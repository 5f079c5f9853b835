#pragma once
#include <memory>

#include "ui/util/controls/CTransparentBmp.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

/// What all buttons with pictures share: a picture for each state, and how the mouse leads from one to the other.
///
///             enter             press
///   at rest --------> hovering -------> pressed     without a picture for it there is no hovering: pressed from at
///           <--------          <-------             rest, and leaving only raises the button until the mouse is back
///             leave             release: a click
///
/// The opaque pixels of the normal picture are what can be clicked. From entering on the mouse is captured, or leaving
/// would go unnoticed.
///
/// The handlers below stand in the message map of each class; one that has its own way calls the steps instead. Base is
/// the window class that it derives from, CStatic or CButton.
template <class Base>
class PictureButton : public Base {
public:
  // All forms replace earlier pictures and take the place of the window, which must exist: a button that has moved
  // needs it again. Pictures are stretched to the window's size. Hover and pressed pictures are transparent where they
  // are pure green, whatever the colour says; in the second form the normal one, too. The text's colour 0 is that of
  // the desktop's buttons.

  void Initialize(UINT normal, UINT hover, UINT pressed, COLORREF transparent, COLORREF text);
  void Initialize(UINT normal, UINT pressed, COLORREF transparent, COLORREF text);
  void Initialize(UINT normal, COLORREF transparent);

  // Pictures in their own size, all with that transparent colour.

  void InitializeNoStretch(UINT normal, UINT hover, UINT pressed, COLORREF transparent, COLORREF text);
  void InitializeNoStretch(UINT normal, COLORREF transparent);

  virtual BOOL HitTest(CPoint point);
  /// How far the caption moves while the button is pressed.
  void SetTextOffset(int x, int y) { pressedOffset_ = {x, y}; }

protected:
  enum State { kNormal, kHover, kPressed, kDisabled, kStates };
  struct Source {
    UINT id = 0;
    COLORREF transparent = kTransparent;
  };

  // ---- pictures ---------------------------------------------------------------------------------------------

  /// Makes the window a button that others draw, and replaces all pictures but the disabled one.
  virtual void initialize(Source normal, Source hover, Source pressed, bool stretches,
                          HINSTANCE module = nullptr);
  /// Replaces what was there. Number 0 is no picture. Without a size the picture has its own, without a module the
  /// search chain is asked.
  void load(State state, Source source, const CRect* size, HINSTANCE module = nullptr);
  /// Null when that state has no look of its own.
  CTransparentBmp* picture(State state) const { return pictures_[state].get(); }
  /// The opaque pixels of a picture, counted from its corner; null without it.
  HRGN region(State state) const { return regions_[state]; }

  // ---- steps of the mouse -----------------------------------------------------------------------------------

  bool isHovering() const { return isHovering_; }
  void setHovering(bool isHovering, bool redraws = true);
  /// By the mouse a button is pressed until the mouse leaves it or is released, by the program until it or a click
  /// raises it.
  enum Press { kUp, kHeld, kLowered };
  bool isPressed() const { return press_ != kUp; }
  void setPress(Press press);
  /// By the program; shows from the next repaint on.
  void lower() { press_ = kLowered; }
  void capture();
  void letGo();
  /// Follows the mouse, which is there now.
  void track(CPoint point);
  /// Lets the window do what it does by itself, which may report a click. False when it is gone afterwards, and perhaps
  /// this object with it.
  bool passOn();

  /// Something that shows has changed.
  virtual void redraw() { RedrawUnder(*this); }

  // ---- handlers ---------------------------------------------------------------------------------------------

  void OnLButtonDown(UINT flags, CPoint point);
  /// A fast second click is a second press.
  void OnLButtonDblClk(UINT flags, CPoint point) { OnLButtonDown(flags, point); }
  void OnMouseMove(UINT flags, CPoint point);
  void OnLButtonUp(UINT flags, CPoint point);
  /// Without a reason of ours: the release will go elsewhere.
  void OnCaptureChanged(CWnd* window);
  BOOL OnEraseBkgnd(CDC*) { return FALSE; }
  void OnEnable(BOOL isEnabled);
  void OnShowWindow(BOOL isShown, UINT why);
  LRESULT OnSetText(WPARAM, LPARAM text);

  COLORREF textColour_ = 0;
  CPoint pressedOffset_{2, 2};
  BOOL keepsBackground_ = FALSE;  // for pictures to come
  BOOL mapsColours_ = FALSE;      // greys of pictures to come are those of the desktop

private:
  std::unique_ptr<CTransparentBmp> pictures_[kStates];
  HRGN regions_[kStates] = {};  // the pictures'
  Press press_ = kUp;
  bool isHovering_ = false;
  bool isCaptured_ = false;
};

/// The entries of a message map for the handlers above.
#define ON_PICTURE_BUTTON() \
  ON_WM_LBUTTONDOWN()       \
  ON_WM_LBUTTONDBLCLK()     \
  ON_WM_MOUSEMOVE()         \
  ON_WM_LBUTTONUP()         \
  ON_WM_CAPTURECHANGED()    \
  ON_WM_ERASEBKGND()        \
  ON_WM_ENABLE()            \
  ON_WM_SHOWWINDOW()        \
  ON_WM_DRAWITEM_REFLECT()  \
  ON_MESSAGE(WM_SETTEXT, &ThisClass::OnSetText)

}  // namespace kiv
