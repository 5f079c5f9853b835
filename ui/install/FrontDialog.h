#pragma once
#include <afxwin.h>

#include "ui/install/CInterface.h"
#include "ui/install/resource.h"

namespace kiv {

/// A dialog of the installation, which asks the callback that it was shown with. It comes up in front of all windows,
/// for installers have many, and can be covered as soon as it has been seen.
class FrontDialog : public CDialog {
protected:
  explicit FrontDialog(UINT id, dialog::Callback* callback = nullptr, CWnd* parent = nullptr)
      : CDialog(id, parent), callback_(callback) {}

  /// The controls are there and get their texts and states.
  virtual void prepare() = 0;
  virtual BOOL paintGround(CDC* dc);
  /// It is painted, and so has been seen.
  void letBeCovered();

  void setText(int control, UINT text) { SetDlgItemText(control, getText(text)); }
  bool isChecked(int control) const { return IsDlgButtonChecked(control) == BST_CHECKED; }
  void enable(int control, bool isEnabled) { GetDlgItem(control)->EnableWindow(isEnabled); }
  void hide(std::initializer_list<int> controls);
  /// In a box that belongs to the dialog.
  int say(UINT text, UINT caption, UINT type = MB_OK);

  /// `item` points to the pointer to the item.
  int ask(int question, void* item, int number = 0) {
    return installation->MakeCallback(callback_, question, item, number);
  }
  /// For questions without an item.
  bool ask(int question) {
    void* nothing = nullptr;
    return ask(question, &nothing) != 0;
  }
  dialog::Callback* callback() const { return callback_; }

  /// All dialogs end here, once: what has ended while a question was under way neither asks nor shows again.
  void end(int result);
  bool hasEnded() const { return hasEnded_; }

  DECLARE_MESSAGE_MAP()

private:
  BOOL OnInitDialog() final;
  BOOL OnEraseBkgnd(CDC* dc);

  dialog::Callback* const callback_;
  bool isNew_ = false;  // nobody has seen it
  bool hasEnded_ = false;
};

}  // namespace kiv
