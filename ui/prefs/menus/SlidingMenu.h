#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "ui/util/controls/CMenuButton.h"
#include "ui/util/controls/CNavigator.h"
#include "ui/util/controls/CPalette256.h"

namespace kiv {

/// A menu that is a dialog: it slides out from under a button of the main window, and back when it is closed or another window
/// becomes active. Mouse, arrow keys and letters choose. An item's window is gone before it runs.
///
///   made --> open <--> hidden
///              |
///              +--> an item runs; the next opening makes the window anew
///
/// The classes derived from it are members of the main window and say only what is in the menu.
class SlidingMenu : public CDialog {
public:
  void open(CMenuButton& button);

protected:
  explicit SlidingMenu(UINT templateId) : template_(templateId) {}

  struct Entry {
    int control;   // a STATIC with SS_NOTIFY
    CString text;  // the letter behind its first "&" runs it, too
    std::function<void()> run;
    int pictureControl = 0, picture = 0;  // beside it; a click there runs it, too
    char key = 0;                         // in place of a letter
    bool isInColumn = true;               // the arrow keys come to it
  };
  /// Asked when the window is made; those that it has disabled stay so.
  virtual std::vector<Entry> makeEntries() = 0;
  /// After the ground, before the frame.
  virtual void drawOn(CDC&) {}

  /// The rectangle of a control in the menu.
  CRect getPlace(int control) const;

  BOOL OnInitDialog() override;
  BOOL PreTranslateMessage(MSG* message) override;
  void OnCancel() override;
  DECLARE_MESSAGE_MAP()

  CGUIFont font_;

private:
  const UINT template_;
};

}  // namespace kiv
