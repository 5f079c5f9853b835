/*
 * Lets people pick a slot, type a name and save the current settings there. OnInitDialog() reads
 * the stored names, then marks the first free slot and passes it to choose(), which makes that
 * slot's field the one to type in. Setting or typing a text reports a change, and OnNameChange()
 * then enables the OK button if the chosen field holds a valid name. OnSave() tests this again
 * before it calls SavedSettings::save(). The texts in names_ stay as they were read, so they tell
 * used slots from free ones while people type.
 */
#include "ui/prefs/saved/SaveSettingsDlg.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {
namespace {

constexpr int kFirst = SavedSettings::kFirst, kLast = SavedSettings::kLast;

}  // namespace

IMPLEMENT_DYNAMIC(SaveSettingsDlg, PanelDialog)

BEGIN_MESSAGE_MAP(SaveSettingsDlg, PanelDialog)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_SAVE_SLOT2, IDC_SAVE_SLOT6, &SaveSettingsDlg::OnSlot)
  ON_CONTROL_RANGE(EN_CHANGE, IDC_NAME2, IDC_NAME6, &SaveSettingsDlg::OnNameChange)
  ON_BN_CLICKED(IDC_SAVE_HELP, &SaveSettingsDlg::OnHelp)
  ON_BN_CLICKED(IDOK, &SaveSettingsDlg::OnSave)
END_MESSAGE_MAP()

BOOL SaveSettingsDlg::OnInitDialog() {
  PanelDialog::OnInitDialog();
  SetTexts(TXT_SAVE_TITLE, {{IDC_SAVE_TEXT, TXT_SAVE_TEXT},
                            {IDC_NAME_TEXT, TXT_NAME_TEXT},
                            {IDC_USED_TEXT, TXT_SLOT_IS_USED},
                            {IDC_SAVE_SLOT2, TXT_SLOT2},
                            {IDC_SAVE_SLOT3, TXT_SLOT3},
                            {IDC_SAVE_SLOT4, TXT_SLOT4},
                            {IDC_SAVE_SLOT5, TXT_SLOT5},
                            {IDC_SAVE_SLOT6, TXT_SLOT6}});
  heading_.SubclassDlgItem(IDC_SIZE_SPOT, this);
  heading_.Initialize(getText(TXT_SAVE_HEADING));
  heading_.Highlight();
  warning_.SubclassDlgItem(IDC_USED_TEXT, this);
  warning_.SetTextColor(RGB(255, 0, 0));
  emptyText_ = getText(TXT_EMPTY_SLOT);

  readNames();
  int free = kFirst;
  while (free <= kLast && !nameBefore(free).IsEmpty()) ++free;
  // With slots 2 to 6 all in use the search ends at 7, and the choice falls back to slot 2.
  if (free > kLast) free = kFirst;
  // First, for a button that gets the focus unmarked takes it for a click.
  CheckRadioButton(IDC_SAVE_SLOT2, IDC_SAVE_SLOT6, IDC_SAVE_SLOT2 + free - kFirst);
  choose(free);
  // Who has chosen nothing yet replaces nothing by a mere Enter.
  GetDlgItem(IDOK)->EnableWindow(FALSE);
  return FALSE;  // the name has the focus
}

void SaveSettingsDlg::readNames() {
  SavedSettings saved(settings_);
  for (int slot = kFirst; slot <= kLast; ++slot) {
    const auto name = saved.readName(slot);
    // A name that cannot be read is reported and then treated like that of an empty slot.
    if (!name) AfxMessageBox("CAUGHT");
    nameBefore(slot) = name.value_or("");
    field(slot).SubclassDlgItem(static_cast<UINT>(IDC_NAME2 + slot - kFirst), this);
    field(slot).LimitText(SavedSettings::kLongestName);
  }
}

void SaveSettingsDlg::choose(int slot) {
  // Set before the texts change, since each change makes OnNameChange() read the field of slot_.
  slot_ = slot;
  for (int other = kFirst; other <= kLast; ++other) {
    field(other).SetReadOnly(other != slot);
    const CString& name = nameBefore(other);
    // This also drops what was typed but not saved: "Photo 2" over "Photo" is "Photo" again once
    // another slot is chosen.
    field(other).SetWindowText(name.IsEmpty() ? emptyText_ : name);
  }
  warning_.ShowWindow(nameBefore(slot).IsEmpty() ? SW_HIDE : SW_SHOW);
  field(slot).SetFocus();
  // Marked as a whole, so that typing replaces "<Empty>" or the old name.
  field(slot).SetSel(0, -1);
}

CString SaveSettingsDlg::getName() {
  CString name;
  field(slot_).GetWindowText(name);
  return name;
}

void SaveSettingsDlg::OnSlot(UINT control) {
  const int slot = kFirst + static_cast<int>(control) - IDC_SAVE_SLOT2;
  if (IsDlgButtonChecked(static_cast<int>(control))) choose(slot);
}

void SaveSettingsDlg::OnNameChange(UINT) {
  GetDlgItem(IDOK)->EnableWindow(isName(getName()));
}

void SaveSettingsDlg::OnSave() {
  const CString name = getName();
  // The name alone is not enough: when all slots are in use, the dialog opens with the valid old
  // name of slot 2, while the button is still disabled.
  if (!GetDlgItem(IDOK)->IsWindowEnabled() || !isName(name)) return;
  if (SavedSettings(settings_).save(slot_, name))
    EndDialog(IDOK);
  else
    QnlMessageBox(m_hWnd, getText(TXT_NOT_SAVED), settings_.GetFriendlyName(), MB_OK | MB_ICONWARNING);
}

}  // namespace kiv
