#pragma once
#include <afxcmn.h>

#include "ui/install/FrontDialog.h"

namespace kiv {

/// A list whose rows the caller delivers.
class ListDialog : public FrontDialog {
protected:
  using FrontDialog::FrontDialog;

  /// Asks for one text after the other. An answer without one ends the list, like 0.
  template <class Add>
  void fill(int question, Add add) {
    for (int number = 0;; number = 1) {
      const char* text = nullptr;
      if (!ask(question, &text, number) || !text) return;
      add(text);
    }
  }
};

/// Lines to read: IDOK or IDCANCEL.
class CStringListDlg : public ListDialog {
public:
  explicit CStringListDlg(dialog::Callback* callback) : ListDialog(IDD_STRING_LIST, callback) {}

private:
  void prepare() override;
};

/// Items to be checked. Those that are, or the one that was double-clicked, go to the caller one by one; then it ends
/// with 1.
class CCheckListDlg : public ListDialog {
public:
  explicit CCheckListDlg(dialog::Callback* callback) : ListDialog(IDD_CHECK_LIST, callback) {}

private:
  void prepare() override;
  void OnCheckAll();
  void OnConfirm();
  void OnDoubleClick(NMHDR* report, LRESULT* result);
  void OnCancel() override { end(0); }
  void beginChoice();
  void choose(int row);

  CListCtrl items_;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
