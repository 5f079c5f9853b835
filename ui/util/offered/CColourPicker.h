#pragma once
#include <memory>

#include "ui/util/offered/CColourPopup.h"
#include "ui/util/offered/ColourMessage.h"

namespace kiv {

/// A button that shows a colour and lets people choose another one. Its parent gets a ColourMessage at each step.
class CColourPicker : public CButton {
  DECLARE_DYNCREATE(CColourPicker)
public:
  /// Which colour is chosen: that of the caption, or with any other number the ground.
  enum SelectionMode : UINT { kText = 1, kGround = 2 };

  COLORREF GetColour() const { return mode_ == kText ? text_ : ground_; }
  void SetColour(COLORREF colour) { mode_ == kText ? SetTextColour(colour) : SetBkColour(colour); }
  COLORREF GetBkColour() const { return ground_; }
  void SetBkColour(COLORREF colour);
  COLORREF GetTextColour() const { return text_; }
  void SetTextColour(COLORREF colour);

  // The captions of the boxes for the default and for all colours. Without a text there is no such box.

  void SetDefaultText(const char* text) { defaultText_ = text; }
  void SetCustomText(const char* text) { customText_ = text; }

  /// The button shows each colour on the way.
  void SetTrackSelection(BOOL tracks) { tracks_ = tracks; }
  BOOL GetTrackSelection() const { return tracks_; }
  void SetSelectionMode(UINT mode) { mode_ = mode; }
  UINT GetSelectionMode() const { return mode_; }

  void DrawItem(DRAWITEMSTRUCT* item) override;

protected:
  void PreSubclassWindow() override;
  int OnCreate(CREATESTRUCTA* creation);
  BOOL OnClicked();
  LRESULT OnColourChanged(WPARAM colour, LPARAM);
  LRESULT OnColourChosen(WPARAM colour, LPARAM);
  LRESULT OnColourCancelled(WPARAM colour, LPARAM);
  DECLARE_MESSAGE_MAP()

private:
  void fitSize();
  void tell(ColourMessage message, COLORREF colour);
  void close(ColourMessage message, COLORREF colour);
  void drawCaption(CDC& dc, CRect area, bool isEnabled);

  COLORREF ground_ = GetSysColor(COLOR_BTNFACE), text_ = GetSysColor(COLOR_BTNTEXT);
  BOOL tracks_ = FALSE;
  UINT mode_ = kGround;
  CString defaultText_ = "Automatic", customText_ = "More Colours...";
  CRect arrow_;
  bool isOpen_ = false;
  std::unique_ptr<CColourPopup> popup_;  // the last one
};

}  // namespace kiv
