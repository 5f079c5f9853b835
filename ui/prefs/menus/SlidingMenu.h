#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "ui/util/controls/CGUIButton.h"
#include "ui/util/controls/CMenuButton.h"
#include "ui/util/controls/CNavigator.h"
#include "ui/util/controls/CPalette256.h"

namespace kiv {

/// A menu that is a dialog: it slides out from under a button of the main window, and back when it is closed or another
/// window becomes active. Mouse, arrow keys and letters choose. An item's window is gone before it runs.
///
///   none --> open <--> hidden
///     ^       |
///     +-------+ an item runs
///
/// The classes derived from it are members of the main window and say only what is in the menu. Keys that it does not
/// know go on to the main window.
class SlidingMenu : public CDialog {
public:
  /// The button belongs to the main window.
  void open(CMenuButton& button);

protected:
  explicit SlidingMenu(UINT templateId) : template_(templateId) {}

  struct Entry {
    int control;   // a STATIC with SS_NOTIFY
    CString text;  // the letter behind its first "&" runs it, too
    std::function<void()> run;
    int pictureControl = 0;  // beside it; a click there runs it, too
    UINT picture = 0, disabledPicture = 0;
    char key = 0;  // in place of a letter
    bool isEnabled = true;
  };
  /// Asked whenever the window is made anew.
  virtual std::vector<Entry> makeEntries() = 0;
  /// On the ground, before the frame.
  virtual void drawOn(CDC&) {}
  virtual void drawFrames(CDC& dc);
  static void drawFrame(CDC& dc, CRect area);
  /// Halfway between two controls.
  void drawLineBetween(CDC& dc, int upper, int lower);

  /// On its way open the menu may rest between these two places, and come on slowly from there.
  struct Rest {
    int above = 0, below = 0;
  };
  virtual Rest getRest() const { return {}; }

  /// The menu's window is gone then.
  void leaveFor(std::function<void()> work);

  BOOL OnInitDialog() override;
  BOOL PreTranslateMessage(MSG* message) override;
  BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
  void OnOK() override { OnCancel(); }
  void OnCancel() override;
  DECLARE_MESSAGE_MAP()

  CGUIFont font_;
  CRgn shape_;  // of a menu that is no rectangle

private:
  BOOL OnEraseBkgnd(CDC* target);
  HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
  void OnActivate(UINT state, CWnd* other, BOOL isMinimized);
  void OnSysColorChange();

  void prepare(const Entry& entry);
  /// Null when no item has it.
  const Entry* findByKey(char key) const;
  void run(const Entry& entry);
  void highlightFocused();

  void SlideOpen(CPoint corner);
  void SlideClosed();
  void cut(int height);

  const UINT template_;
  CMenuButton* button_ = nullptr;
  std::vector<Entry> entries_;
  std::vector<std::unique_ptr<Cstatbk>> items_;
  std::vector<std::unique_ptr<CGUIButton>> pictures_;
  CMenuButton close_;
  CNavigator navigator_;
  CPalette256 palette_;
  CBrush ground_{Cstatbk::kGround};
  bool isSliding_ = false;
};

}  // namespace kiv
