/*
 * Fills the menu of saved settings: saving, deleting, the defaults, and one entry for each of
 * slots 2 to 6. makeEntries() reads the names, widens the window where a name needs it, and ties
 * every entry to the action that it runs. Each action makes its own SavedSettings or dialog from
 * settings_, so SetSettings() must have been called before the entries are made. OnInitDialog()
 * then adds the labels beside the entries and disables those of empty slots.
 */
#include "ui/prefs/saved/SavedSettingsMenuDlg.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/saved/DeleteSettingsDlg.h"
#include "ui/prefs/saved/SaveSettingsDlg.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {
namespace {

// In the order of the slots, starting with slot 2: makeEntries() counts along and does not look
// the number up.
constexpr struct {
  int item, label;
  UINT key;  // what the label says
} kSlots[] = {{IDC_SLOT2_ITEM, IDC_SLOT2_KEY, TXT_SLOT2_KEY},
              {IDC_SLOT3_ITEM, IDC_SLOT3_KEY, TXT_SLOT3_KEY},
              {IDC_SLOT4_ITEM, IDC_SLOT4_KEY, TXT_SLOT4_KEY},
              {IDC_SLOT5_ITEM, IDC_SLOT5_KEY, TXT_SLOT5_KEY},
              {IDC_SLOT6_ITEM, IDC_SLOT6_KEY, TXT_SLOT6_KEY}};

/// For a control in which "&" underlines what follows.
CString toLabel(CString name) {
  name.Replace("&", "&&");
  return name;
}

}  // namespace

std::vector<SlidingMenu::Entry> SavedSettingsMenuDlg::makeEntries() {
  std::vector<Entry> entries = {
      {.control = IDC_SAVE_ITEM,
       .text = getText(TXT_SAVE_ITEM),
       .run = [this] { OnSaveSettings(); },
       .pictureControl = IDC_SAVE_PICTURE,
       .picture = PIC_SAVE_ITEM},
      {.control = IDC_DELETE_ITEM,
       .text = getText(TXT_DELETE_ITEM),
       .run = [this] { OnDeleteSettings(); },
       .pictureControl = IDC_DELETE_PICTURE,
       .picture = PIC_DELETE_ITEM},
      {.control = IDC_DEFAULTS_ITEM,
       .text = getText(TXT_DEFAULTS_ITEM),
       .run = [this] { SavedSettings(*settings_).restoreDefaults(); },
       .key = '1'},
  };
  SavedSettings saved(*settings_);
  for (int slot = SavedSettings::kFirst; const auto& row : kSlots) {
    // This can also write: a slot that has no name yet gets "NULL" in the registry as soon as the
    // menu lists it.
    const CString name = saved.readOrMakeName(slot);
    // Measured with single "&", as it will be seen; the doubled text would come out too wide.
    makeRoomFor(name);
    entries.push_back({.control = row.item,
                       .text = name.IsEmpty() ? getText(TXT_EMPTY_SLOT) : toLabel(name),
                       .run = [this, slot] { OnRestoreSlot(slot); },
                       .key = static_cast<char>('0' + slot),
                       .isEnabled = !name.IsEmpty()});
    ++slot;
  }
  return entries;
}

void SavedSettingsMenuDlg::makeRoomFor(const CString& name) {
  constexpr int kMargins = 8;
  CClientDC dc(this);
  dc.SelectObject(font_.GetFont());
  const int wanted = dc.GetTextExtent(name).cx + kMargins;
  // Takes the menu's font out of the device context before that is destroyed.
  dc.SelectStockObject(DEFAULT_GUI_FONT);
  // The width is taken anew for each name, so the menu grows to fit the longest. If the entry is
  // 100 wide and the names want 120 and then 130, it grows by 20 and then by 10; a shorter name
  // changes nothing.
  const int missing = wanted - placeInParent(*GetDlgItem(IDC_SLOT2_ITEM)).Width();
  if (missing <= 0) return;
  CRect menu;
  GetWindowRect(menu);
  SetWindowPos(nullptr, 0, 0, menu.Width() + missing, menu.Height(),
               SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
  // Shifts the two edges separately: 0 and missing widen a control, missing twice moves it to the
  // right at its old width.
  auto move = [&](int control, int left, int right) {
    CRect place = placeInParent(*GetDlgItem(control));
    place.left += left, place.right += right;
    GetDlgItem(control)->MoveWindow(place, FALSE);
  };
  for (int item : {IDC_SAVE_ITEM, IDC_DELETE_ITEM, IDC_DEFAULTS_ITEM}) move(item, 0, missing);
  for (const auto& slot : kSlots) move(slot.item, 0, missing);
  move(IDCANCEL, missing, missing);
}

BOOL SavedSettingsMenuDlg::OnInitDialog() {
  // Goes first, because the loop below copies from the entries whether they are enabled.
  SlidingMenu::OnInitDialog();
  const auto label = [this](int control, UINT text) {
    SetDlgItemText(control, getText(text));
    GetDlgItem(control)->SetFont(font_.GetFont());
  };
  label(IDC_RESTORE_TEXT, TXT_RESTORE_TEXT);
  label(IDC_DEFAULTS_KEY, TXT_DEFAULTS_KEY);
  for (const auto& slot : kSlots) {
    label(slot.label, slot.key);
    GetDlgItem(slot.label)->EnableWindow(GetDlgItem(slot.item)->IsWindowEnabled());
  }
  return TRUE;
}

void SavedSettingsMenuDlg::drawOn(CDC& dc) {
  drawLineBetween(dc, IDC_DELETE_ITEM, IDC_RESTORE_TEXT);
}

void SavedSettingsMenuDlg::OnSaveSettings() {
  SaveSettingsDlg(*settings_).DoModal();
}

void SavedSettingsMenuDlg::OnDeleteSettings() {
  DeleteSettingsDlg(*settings_).DoModal();
}

void SavedSettingsMenuDlg::OnRestoreSlot(int slot) {
  if (!SavedSettings(*settings_).restore(slot)) AfxMessageBox("CAUGHT");
}

}  // namespace kiv
