#pragma once
// Dialogs: windows that are made from a plan, and whose keyboard belongs to the outermost of them. Built on documented
// calls of windows/ and gdi/; sheets/ and the message boxes are dialogs of this room.
//
//   buildDialog     the window and its controls, hidden
//   startDialog     WM_INITDIALOG, focus, show
//   runDialog       the loop of a modal one, until EndDialog; then it is gone
//
// A dialog lives on the thread that made it, and so does all that this room knows about it.

#include <functional>
#include <memory>
#include <utility>

#include "platform/gui/dialogs/Plan.h"

namespace platform {

/// An HFONT of its own, or none.
class OwnFont {
public:
  OwnFont() = default;
  explicit OwnFont(HFONT font) : font_(font) {}
  OwnFont(OwnFont&& other) noexcept : font_(std::exchange(other.font_, nullptr)) {}
  OwnFont& operator=(OwnFont&& other) noexcept {
    std::swap(font_, other.font_);
    return *this;
  }
  ~OwnFont() {
    if (font_) DeleteObject(font_);
  }
  HFONT get() const { return font_; }

private:
  HFONT font_ = nullptr;
};

/// What a dialog's window does not know. Whoever calls out keeps it: any message may end the window.
struct Dialog {
  OwnFont font;
  int defaultButton = 0;         // of DM_SETDEFID; 0: none
  HWND framedButton = nullptr;   // the one that Enter would press now
  HWND disabledOwner = nullptr;  // while a modal one runs
  bool isOver = false;
  INT_PTR result = 0;
  std::shared_ptr<void> content;  // what its maker keeps with it
  /// Keys that only this kind of dialog knows. TRUE: taken.
  std::function<bool(const MSG&)> takeKey;

  /// Lets people use the owner again: before the dialog goes, else another program comes to the front.
  void enableOwner();
};

/// Makes "#32770" known, the class of dialogs; once, before a class is looked for.
void registerDialogClass();

/// Null when that is no dialog of this thread.
std::shared_ptr<Dialog> findDialog(HWND window);
void forgetDialog(HWND window);

/// Null when the window, or a control, cannot be made.
HWND buildDialog(const DialogPlan& plan, HINSTANCE instance, HWND owner, DLGPROC procedure);
/// Into the middle of another window, or of the monitor when that one cannot be seen. All of it stays in sight.
void centreOver(HWND window, HWND over);
/// The dialog may be gone afterwards.
void startDialog(HWND dialog, LPARAM parameter, bool isShown);
/// Builds on the two above. Where nobody can answer it ends by itself: a message box with `unasked`, others by Cancel.
INT_PTR runDialog(HWND dialog, HWND owner, LPARAM parameter, INT_PTR unasked = 0);

/// What another thread posts to end a dialog: wParam is the result.
constexpr UINT kEndDialog = 0x7F01;

/// The control that says what a message box is about.
constexpr int kMessageText = 0xFFFF;

// Keyboard.cpp

HWND outermostDialog(HWND dialog);
/// The letter behind the first single "&", folded; 0 when there is none.
char mnemonicOf(std::string_view text);
/// As the keyboard does it: an edit's text becomes selected.
void focusControl(HWND control);
/// The black frame goes to the button that has the focus, else to the default one.
void frameDefaultButton(HWND outermost);

}  // namespace platform
