/*
 * Fills the dialog about two conflicting settings, paints it and turns the checked radio button
 * into its answer. OnInitDialog spreads the texts of question_ over the controls and checks the
 * first choice, so that Enter alone already gives a valid answer. OnOK ends the dialog with the
 * matching kKeep value, which DoModal hands to the caller. The warning picture is not painted by
 * its own control but by OnEraseBkgnd, together with the ground.
 */
#include "ui/prefs/conflicts/SettingsConflictDlg.h"

#include <algorithm>

#include "driver/settings/LocaleLanguage.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/util/links/CMemDC.h"

namespace kiv {
namespace {

/// Where letters cannot stand in the word, they follow it: "(&T)".
CString removeLetter(CString text) {
  // These are the numbers that getUserLocale() counts by, not the LANG_ constants of Windows,
  // which have other values.
  constexpr int kJapanese = 12, kSimplifiedChinese = 13, kTraditionalChinese = 14, kKorean = 19;
  constexpr int kLanguages[] = {kJapanese, kSimplifiedChinese, kTraditionalChinese, kKorean};
  const int length = text.GetLength();
  // With "Duplex(&D)", length 10, the mark is found at 6 and Left(6) leaves "Duplex". A text of
  // four characters or fewer is never cut, so the result cannot become empty here.
  const bool isBehind = length > 4 && text.Mid(length - 4, 2) == "(&" && text[length - 1] == ')';
  if (isBehind && std::ranges::find(kLanguages, getUserLocale().number) != std::end(kLanguages))
    return text.Left(length - 4);
  text.Remove('&');
  return text;
}

}  // namespace

IMPLEMENT_DYNAMIC(SettingsConflictDlg, CDialog)

BEGIN_MESSAGE_MAP(SettingsConflictDlg, CDialog)
  ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

BOOL SettingsConflictDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  SetWindowText(getText(TXT_CONFLICT_TITLE));
  const CString first = getText(question_.first), second = getText(question_.second);
  const CString firstNote = getText(question_.firstNote), secondNote = getText(question_.secondNote);
  // Normally a button names the setting to keep, and the line beside it what changes in return.
  // When swapped, the button carries the note and the line names the setting.
  const bool isSwapped = question_.isSwapped;
  const struct {
    int control;
    CString text;
  } kTexts[] = {
      {IDC_CONFLICT_TEXT, getText(TXT_CONFLICT_TEXT)},
      {IDC_FIRST_SETTING, removeLetter(first)},
      {IDC_AND, getText(TXT_AND)},
      {IDC_SECOND_SETTING, removeLetter(second)},
      {IDC_KEEP_TEXT, getText(TXT_KEEP_TEXT)},
      {IDC_CHANGES_TEXT, getText(TXT_CHANGES_TEXT)},
      {IDC_KEEP_FIRST, isSwapped ? firstNote : first},
      {IDC_KEEP_SECOND, isSwapped ? secondNote : second},
      {IDC_KEEP_BOTH, getText(TXT_KEEP_BOTH)},
      {IDC_FIRST_CHANGE, isSwapped ? first : firstNote},
      {IDC_SECOND_CHANGE, isSwapped ? second : secondNote},
  };
  // The dialog template must have each control of the table, as GetDlgItem's result is used at
  // once.
  for (const auto& [control, text] : kTexts) {
    SetDlgItemText(control, text);
    GetDlgItem(control)->SetFont(font_.GetFont());
  }
  GetDlgItem(IDOK)->SetFont(font_.GetFont());
  // Clears the buttons from the first id to the last before checking one, so the ids of the three
  // must follow each other.
  CheckRadioButton(IDC_KEEP_FIRST, IDC_KEEP_BOTH, IDC_KEEP_FIRST);
  picture_.SubclassDlgItem(IDC_CONFLICT_PICTURE, this);
  picture_.Initialize(PIC_WARNING, kTransparent, CTransStaticBmp::InParent);
  return TRUE;
}

void SettingsConflictDlg::OnOK() {
  // Keeping both is what remains when neither of the first two is checked.
  EndDialog(IsDlgButtonChecked(IDC_KEEP_FIRST)    ? SettingsWindow::kKeepFirst
            : IsDlgButtonChecked(IDC_KEEP_SECOND) ? SettingsWindow::kKeepSecond
                                                  : SettingsWindow::kKeepBoth);
}

BOOL SettingsConflictDlg::OnEraseBkgnd(CDC* target) {
  CMemDC dc(target);
  CRect area;
  GetClientRect(area);
  dc.FillSolidRect(area, GetSysColor(COLOR_BTNFACE));
  // After the ground, which would otherwise cover it.
  picture_.DrawBmp(dc);
  return FALSE;
}

}  // namespace kiv
