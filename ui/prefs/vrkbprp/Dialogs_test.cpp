/*
 * Opens the question about conflicting settings, the menu of saved settings and the two dialogs
 * behind it, and hands each to expectControls() with the numbers of its controls. All happens in
 * one session of the preferences, where each dialog is closed with Escape before the next one
 * opens. The main window is cancelled last, before result() is called.
 */
#include "ui/prefs/PlayedPreferences.h"
#include "ui/prefs/expectControls.h"

namespace kiv {
namespace {

using platform::DeskWindow;

TEST_F(PlayedPreferences, DialogsHaveTheirControls) {
  // Both sides on plain paper is the starting point that makes the transparency chosen below clash
  // with the duplex setting and bring up the question.
  record.dmMediaType = LCDEVMODE::kPlainPaper, record.dmDuplex = DMDUP_VERTICAL;
  DeskWindow window = open();
  window.choose(IDC_MEDIA, "Transparency");
  DeskWindow question = desk->window("Settings that do not go together");
  expectControls(question, {IDC_CONFLICT_PICTURE, IDC_CONFLICT_TEXT, IDC_FIRST_SETTING, IDC_AND,
                            IDC_SECOND_SETTING, IDC_KEEP_TEXT, IDC_CHANGES_TEXT, IDC_KEEP_FIRST,
                            IDC_KEEP_SECOND, IDC_KEEP_BOTH, IDC_FIRST_CHANGE, IDC_SECOND_CHANGE, IDOK});
  question.key("Escape");

  // The menu has no title, so it is asked for without one. It is opened twice, because choosing an
  // item closes it.
  auto openMenu = [&] {
    window.click(IDC_SAVED_SETTINGS);
    return desk->window();
  };
  expectControls(openMenu(), {IDC_SAVE_ITEM, IDC_SAVE_PICTURE, IDC_DELETE_ITEM, IDC_DELETE_PICTURE,
                              IDC_RESTORE_TEXT, IDC_DEFAULTS_ITEM, IDC_SLOT2_ITEM, IDC_SLOT3_ITEM,
                              IDC_SLOT4_ITEM, IDC_SLOT5_ITEM, IDC_SLOT6_ITEM, IDC_DEFAULTS_KEY, IDC_SLOT2_KEY,
                              IDC_SLOT3_KEY, IDC_SLOT4_KEY, IDC_SLOT5_KEY, IDC_SLOT6_KEY, IDCANCEL});
  // The menu from the check above is still open and takes the letter; clicking its button again is
  // not needed.
  desk->window().key("s");
  DeskWindow save = desk->window("Save settings");
  expectControls(save, {IDC_TASK_PANEL, IDC_SAVE_TEXT, IDC_NAME_TEXT, IDC_SAVE_SLOT2, IDC_SAVE_SLOT3,
                        IDC_SAVE_SLOT4, IDC_SAVE_SLOT5, IDC_SAVE_SLOT6, IDC_NAME2, IDC_NAME3, IDC_NAME4,
                        IDC_NAME5, IDC_NAME6, IDC_USED_TEXT, IDC_SIZE_SPOT, IDC_SAVE_HELP, IDOK, IDCANCEL});
  save.key("Escape");
  // The save item has closed the menu, so a new one is opened for the letter of the delete item.
  openMenu().key("d");
  DeskWindow erase = desk->window("Delete saved settings");
  expectControls(erase, {IDC_TASK_PANEL, IDC_DELETE_TEXT, IDC_DELETE_NAME_TEXT, IDC_DELETE_SLOT2,
                         IDC_DELETE_SLOT3, IDC_DELETE_SLOT4, IDC_DELETE_SLOT5, IDC_DELETE_SLOT6,
                         IDC_SLOT2_ITEM, IDC_SLOT3_ITEM, IDC_SLOT4_ITEM, IDC_SLOT5_ITEM, IDC_SLOT6_ITEM,
                         IDC_SIZE_SPOT, IDC_DELETE_HELP, IDOK, IDCANCEL});
  erase.key("Escape");
  window.click(IDCANCEL);
  result();
}

}  // namespace
}  // namespace kiv
