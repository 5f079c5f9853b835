/*
 * Lets people pick one of slots 2 to 6 and empty it. OnInitDialog() reads the names through
 * SavedSettings and enables the buttons of the slots in use; OnSlot() keeps the chosen number in
 * slot_ and enables the OK button, and OnDelete() hands that number to SavedSettings::erase().
 * Buttons and name fields are found by counting on from the control of slot 2, so both groups of
 * identifiers must follow one another in the order of the slots.
 */
#include "ui/prefs/saved/DeleteSettingsDlg.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/saved/SavedSettings.h"
#include "ui/prefs/window/focusQuietly.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {

IMPLEMENT_DYNAMIC(DeleteSettingsDlg, PanelDialog)

BEGIN_MESSAGE_MAP(DeleteSettingsDlg, PanelDialog)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_DELETE_SLOT2, IDC_DELETE_SLOT6, &DeleteSettingsDlg::OnSlot)
  ON_BN_CLICKED(IDC_DELETE_HELP, &DeleteSettingsDlg::OnHelp)
  ON_BN_CLICKED(IDOK, &DeleteSettingsDlg::OnDelete)
END_MESSAGE_MAP()

BOOL DeleteSettingsDlg::OnInitDialog() {
  PanelDialog::OnInitDialog();
  SetTexts(TXT_DELETE_TITLE, {{IDC_DELETE_TEXT, TXT_DELETE_TEXT},
                              {IDC_DELETE_NAME_TEXT, TXT_NAME_TEXT},
                              {IDC_DELETE_SLOT2, TXT_SLOT2},
                              {IDC_DELETE_SLOT3, TXT_SLOT3},
                              {IDC_DELETE_SLOT4, TXT_SLOT4},
                              {IDC_DELETE_SLOT5, TXT_SLOT5},
                              {IDC_DELETE_SLOT6, TXT_SLOT6},
                              {IDC_DELETE_HELP, TXT_DELETE_HELP},
                              {IDOK, TXT_DELETE},
                              {IDCANCEL, TXT_DELETE_CANCEL}});
  heading_.SubclassDlgItem(IDC_SIZE_SPOT, this);
  heading_.Initialize(getText(TXT_DELETE_HEADING));
  heading_.Highlight();

  CWnd* firstUsed = nullptr;
  SavedSettings saved(settings_);
  for (int slot = SavedSettings::kFirst; slot <= SavedSettings::kLast; ++slot) {
    // Slot 4 gives row 2, hence the third name and the third button.
    const int row = slot - SavedSettings::kFirst;
    auto name = saved.readName(slot);
    if (!name) AfxMessageBox("Error Reading Registry");
    const bool isUsed = name && !name->IsEmpty();
    // Doubled, so that it is shown as a character and does not underline the next one.
    if (isUsed) name->Replace("&", "&&");
    SetDlgItemText(IDC_SLOT2_ITEM + row, isUsed ? *name : getText(TXT_EMPTY_SLOT));
    CWnd* button = GetDlgItem(IDC_DELETE_SLOT2 + row);
    button->EnableWindow(isUsed);
    if (isUsed && !firstUsed) firstUsed = button;
  }
  GetDlgItem(IDOK)->EnableWindow(FALSE);
  if (!firstUsed) return TRUE;
  focusQuietly(*firstUsed);  // nobody has chosen it yet
  return FALSE;
}

void DeleteSettingsDlg::OnSlot(UINT control) {
  // A button can also report a click when it merely gets the focus; that chooses nothing.
  if (!IsDlgButtonChecked(static_cast<int>(control))) return;
  slot_ = SavedSettings::kFirst + static_cast<int>(control) - IDC_DELETE_SLOT2;
  GetDlgItem(IDOK)->EnableWindow(TRUE);
}

void DeleteSettingsDlg::OnDelete() {
  // Still zero until OnSlot() has accepted a choice, so a command that comes earlier deletes
  // nothing.
  if (!slot_) return;
  if (SavedSettings(settings_).erase(slot_))
    EndDialog(IDOK);
  else
    QnlMessageBox(m_hWnd, getText(TXT_NOT_DELETED), settings_.GetFriendlyName(), MB_OK | MB_ICONWARNING);
}

}  // namespace kiv
