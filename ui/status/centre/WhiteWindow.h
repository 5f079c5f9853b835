#pragma once
#include <cstdlib>
#include <initializer_list>
#include <utility>

#include "ui/status/centre/StatusLibrary.h"
#include "ui/status/resources/resource.h"
#include "ui/util/dialogs/PaintedWindow.h"

namespace kiv {

/// A size out of the library of texts, as fonts want it: in tenths of a point.
inline int getSize(UINT id, int factor = 10) {
  return std::atoi(getText(id)) * factor;
}

/// Gives the controls of a dialog their texts.
inline void setTexts(CWnd& dialog, std::initializer_list<std::pair<int, UINT>> texts) {
  for (auto [control, text] : texts) dialog.SetDlgItemText(control, getText(text));
}

/// In front of all windows, where others may cover it again.
inline void comeToFront(CWnd& window) {
  for (const CWnd::Place* place : {&CWnd::wndTopMost, &CWnd::wndNoTopMost})
    window.SetWindowPos(place, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}

/// Enter presses the focused button, as Space does, in all of the centre's windows. Elsewhere it does nothing, but for
/// a list that is open.
template <class Base>
class EnterPresses : public Base {
public:
  using Base::Base;
  BOOL PreTranslateMessage(MSG* message) override {
    const bool isKey = message->message >= WM_KEYFIRST && message->message <= WM_KEYLAST;
    if (!isKey || message->wParam != VK_RETURN) return Base::PreTranslateMessage(message);
    const LRESULT wants =
        SendMessageA(message->hwnd, WM_GETDLGCODE, VK_RETURN, reinterpret_cast<LPARAM>(message));
    if (wants & DLGC_BUTTON)
      message->wParam = VK_SPACE;
    else if (!(wants & DLGC_WANTMESSAGE))
      return TRUE;
    return Base::PreTranslateMessage(message);
  }
};

/// How most of them look: white, with controls that they paint. Deriving classes name these in OnInitDialog.
template <class Base>
class WhiteWindow : public PaintedWindow<EnterPresses<Base>> {
public:
  using PaintedWindow<EnterPresses<Base>>::PaintedWindow;

  using PaintedControls::setButton;
  using PaintedControls::setLabel;
  CGUIButton& setButton(int control, UINT text, UINT picture = IDB_BUTTON, UINT pressed = IDB_BUTTON_DOWN) {
    return PaintedControls::setButton(control, getText(text), picture, pressed);
  }
  transbkstatic& setLabel(int control, UINT text, bool isBold = false) {
    return PaintedControls::setLabel(control, getText(text), isBold);
  }
  CGUIUrlLink& setLink(int control, UINT text, UINT picture, int textStart) {
    return PaintedControls::setLink(control, getText(text), picture, textStart);
  }

protected:
  BOOL OnInitDialog() override {
    this->useColoursOf(IDB_COLOURS);
    return EnterPresses<Base>::OnInitDialog();
  }
};

}  // namespace kiv
