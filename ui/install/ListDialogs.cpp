/*
 * Fills two dialogs with rows that the callback delivers one at a time, and in the check list
 * reports the choice back the same way. A report starts with a null text from beginChoice();
 * choose() then sends the text of each chosen row, and end() closes the dialog after the last.
 */
#include "ui/install/ListDialogs.h"

namespace kiv {

void CStringListDlg::prepare() {
  SetWindowText(getText(IDS_REMOVAL));
  setText(IDC_LINES_TEXT, IDS_LINES_TEXT);
  setText(IDC_LINES_DETAILS, IDS_LINES_DETAILS);
  fill(dialog::kNextLine, [this](const char* line) {
    SendDlgItemMessage(IDC_LINES, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(line));
  });
}

BEGIN_MESSAGE_MAP(CCheckListDlg, ListDialog)
  ON_BN_CLICKED(IDC_CHECK_ALL, &CCheckListDlg::OnCheckAll)
  ON_BN_CLICKED(IDC_CONFIRM, &CCheckListDlg::OnConfirm)
  ON_LBN_DBLCLK(IDC_ITEMS, &CCheckListDlg::OnConfirm)  // where the template has a plain list
  ON_NOTIFY(NM_DBLCLK, IDC_ITEMS, &CCheckListDlg::OnDoubleClick)
END_MESSAGE_MAP()

void CCheckListDlg::prepare() {
  SetWindowText(getText(IDS_REMOVAL));
  setText(IDC_SUBTITLE, IDS_CHECK_LIST);
  items_.SubclassDlgItem(IDC_ITEMS, this);
  items_.SetExtendedStyle(items_.GetExtendedStyle() | LVS_EX_CHECKBOXES);
  fill(dialog::kNextCheckItem, [this](const char* item) { items_.InsertItem(items_.GetItemCount(), item); });
}

void CCheckListDlg::OnCheckAll() {
  for (int row = 0; row < items_.GetItemCount(); ++row) items_.SetCheck(row);
}

void CCheckListDlg::OnConfirm() {
  // Asked before a row is looked at: the dialog stays open when nothing is checked, and the next
  // try has to start a fresh choice.
  beginChoice();
  bool isAnyChecked = false;
  for (int row = 0; row < items_.GetItemCount(); ++row) {
    if (!items_.GetCheck(row)) continue;
    isAnyChecked = true;
    choose(row);
  }
  if (isAnyChecked)
    end(1);
  else
    say(IDS_NOTHING_CHOSEN, IDS_NOTHING_CHOSEN_CAPTION, MB_ICONEXCLAMATION);
}

/// Also beside all items: then there is nothing to tell.
void CCheckListDlg::OnDoubleClick(NMHDR* report, LRESULT* result) {
  *result = 0;
  beginChoice();
  choose(reinterpret_cast<NMITEMACTIVATE*>(report)->iItem);
  end(1);
}

void CCheckListDlg::beginChoice() {
  ask(dialog::kChosen);
}

void CCheckListDlg::choose(int row) {
  // A double-click beside the items gives row -1, which becomes an empty text and is not sent.
  CString text = row < 0 ? CString() : items_.GetItemText(row, 0);
  if (text.IsEmpty()) return;
  char* item = text.GetBuffer(0);
  ask(dialog::kChosen, &item);
  text.ReleaseBuffer();
}

}  // namespace kiv
