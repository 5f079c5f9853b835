#pragma once
#include "ui/status/centre/StatusLibrary.h"
#include "ui/status/resources/resource.h"
#include "ui/util/dialogs/PaintedWindow.h"

namespace kiv {

/// Enter presses the focused button, as Space does, in all of the centre's windows.
template <class Base>
class EnterPresses : public Base {
public:
  using Base::Base;
  BOOL PreTranslateMessage(MSG* message) override {
    if (message->wParam == VK_RETURN) message->wParam = VK_SPACE;
    return Base::PreTranslateMessage(message);
  }
};

/// How most of them look: white, with controls that they paint. Deriving classes name these in OnInitDialog.
template <class Base>
class WhiteWindow : public PaintedWindow<EnterPresses<Base>> {
public:
  using PaintedWindow<EnterPresses<Base>>::PaintedWindow;

  using PaintedControls::setLabel;
  CGUIButton& setButton(int control, UINT text, UINT picture = IDB_BUTTON, UINT pressed = IDB_BUTTON_DOWN) {
    return PaintedControls::setButton(control, getText(text), picture, pressed);
  }
  transbkstatic& setLabel(int control, UINT text, bool isBold = false) {
    return PaintedControls::setLabel(control, getText(text), isBold);
  }

protected:
  BOOL OnInitDialog() override {
    this->useColoursOf(IDB_COLOURS);
    return EnterPresses<Base>::OnInitDialog();
  }
};

}  // namespace kiv
