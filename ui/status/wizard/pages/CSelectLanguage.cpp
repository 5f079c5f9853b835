/*
 * Asks for the language of up to four programs, then installs them from within the Continue
 * handler. OnInitDialog() fills or hides one row per program, either from the folders on the disc
 * or from a fixed list. isSettled_ and the selections in the boxes then decide, through
 * isUnanswered(), whether Continue is enabled. OnContinue() collects the answers, hands them to
 * CompanionInstaller, starts the install helper and shows the next page, as long as the centre has
 * not ended meanwhile.
 */
#include "ui/status/wizard/pages/CSelectLanguage.h"

#include <algorithm>
#include <memory>

#include "ui/status/resources/installation.h"
#include "ui/status/wizard/Languages.h"

namespace kiv {
namespace {

/// In the order of the disc.
std::vector<CString> foldersIn(const CString& folder) {
  // The folder must end with a backslash, because the pattern is appended as it is. A folder that
  // cannot be searched gives an empty list, and its row is hidden later.
  std::vector<CString> names;
  WIN32_FIND_DATAA found;
  const HANDLE search = FindFirstFileA(folder + "*.*", &found);
  if (search == INVALID_HANDLE_VALUE) return names;
  // Made only after the check above: INVALID_HANDLE_VALUE is not null, so the pointer would try to
  // close it.
  const std::unique_ptr<void, decltype(&FindClose)> owner(search, FindClose);
  constexpr DWORD kHidden = 2, kCompressed = 0x800, kNotMeant = kHidden | kCompressed;
  do {
    // Equal to the directory bit alone means a folder that is neither hidden nor compressed: 0x10
    // passes, 0x12 and 0x810 do not. The test for a dot drops "." and ".." and other names that
    // begin with one.
    if ((found.dwFileAttributes & (FILE_ATTRIBUTE_DIRECTORY | kNotMeant)) == FILE_ATTRIBUTE_DIRECTORY &&
        found.cFileName[0] != '.')
      names.push_back(found.cFileName);
  } while (FindNextFileA(search, &found));
  return names;
}

}  // namespace

// The program's number is also its index in isSettled_ and in the languages of the installer's
// choice, so index 0 is not used by these rows.
const CSelectLanguage::Row CSelectLanguage::kRows[4] = {
    {1, IDC_APP1_LABEL, IDC_APP1_LANGUAGE},
    {2, IDC_APP2_LABEL, IDC_APP2_LANGUAGE},
    {3, IDC_APP3_LABEL, IDC_APP3_LANGUAGE},
    {4, IDC_APP4_LABEL, IDC_APP4_LANGUAGE},
};

// One handler serves all controls, since it works out the state of the button anew from all rows.
BEGIN_MESSAGE_MAP(CSelectLanguage, InstallPage)
  ON_BN_CLICKED(IDC_USE_APP1, &CSelectLanguage::UpdateContinueButton)
  ON_CBN_SELCHANGE(IDC_APP1_LANGUAGE, &CSelectLanguage::UpdateContinueButton)
  ON_CBN_SELCHANGE(IDC_APP2_LANGUAGE, &CSelectLanguage::UpdateContinueButton)
  ON_CBN_SELCHANGE(IDC_APP3_LANGUAGE, &CSelectLanguage::UpdateContinueButton)
  ON_CBN_SELCHANGE(IDC_APP4_LANGUAGE, &CSelectLanguage::UpdateContinueButton)
END_MESSAGE_MAP()

CSelectLanguage::CSelectLanguage(CompanionApps& apps, bool hasFixedLists)
    : InstallPage(IDD_LANGUAGES, kPrograms), apps_(apps), hasFixedLists_(hasFixedLists) {}

// ---- what is asked ------------------------------------------------------------------------------------------

BOOL CSelectLanguage::OnInitDialog() {
  const BOOL result = InstallPage::OnInitDialog();
  prepareTexts();
  CheckDlgButton(IDC_USE_APP1, BST_CHECKED);
  // Hidden but still ticked, so isApp1Checked() goes on saying yes.
  if (isOption("IDO_FORCE_INSTALL_APP1")) hide({IDC_USE_APP1});
  if (hasFixedLists_) {
    FillFixedLanguageLists();
  } else {
    for (const Row& row : kRows) prepareRow(row);
    prepareApp1();
    CString heading;
    GetDlgItemText(IDC_PROGRAMS_HEADING, heading);
    const int firstLine = heading.Find('\n');
    // Only the heading's first line stays when program 1 is hidden as preloaded and program 2 is
    // settled. Without a line break the text is left alone.
    if (isApp1Hidden_ && isSettled_[2] && firstLine >= 0)
      SetDlgItemText(IDC_PROGRAMS_HEADING, heading.Left(firstLine));
  }
  // Has to come last: selections made by code send no CBN_SELCHANGE, so nothing else would bring
  // the button up to date.
  UpdateContinueButton();
  return result;
}

void CSelectLanguage::prepareTexts() {
  const bool isAllInOne = isOption("IDO_AIO_FAMILY");
  if (!isAllInOne) SetDlgItemText(IDC_PROGRAMS_HEADING, getText(IDS_PROGRAMS_HEADING));
  if (isAllInOne && !isTwoStep()) return;
  // The labels must have consecutive numbers in the resources: program 1 takes IDS_APP_LABELS
  // itself, program 4 the third one after it.
  for (const Row& row : kRows)
    SetDlgItemText(row.label, getText(IDS_APP_LABELS + static_cast<UINT>(row.app) - 1));
}

/// Whether the program is there for this language and printer.
bool CSelectLanguage::isAsked(int app) const {
  constexpr int kTextRecognition = 2;
  const bool isMissing =
      app == kTextRecognition && (centre().isOnNetwork() || centre().port.iPortType == PORTINFO::kNeverSeen);
  // All of these must hold: the printer's options have the program, it is offered, and it is not
  // excluded. Program 2 also drops out on a network or when the port was never seen.
  return isAppOption("APP#", app) && apps_.isOffered[static_cast<size_t>(app)] && !apps_.isExcluded(app) &&
         !isMissing;
}

void CSelectLanguage::prepareRow(const Row& row) {
  bool& isSettled = isSettled_[static_cast<size_t>(row.app)];
  // Set before the early return, so a program that is not asked for never holds up Continue.
  isSettled = true;
  if (!isAsked(row.app)) return hide({row.label, row.box});
  const CompanionApps::Place place = apps_.CheckBundledApp(row.app);
  isSettled = place.isKnown();
  const bool isAskedAnyway = isAppOption("APP#_COMBO_SHOW_ALL_TIME", row.app);
  // Normally a known place hides the row. With the option that shows it all the time, only a
  // preloaded program does. So a program that is known but not preloaded may show its list while
  // isSettled_ is true, and Continue does not wait for an answer there.
  if (!(isAskedAnyway ? place.appPreloaded() : isSettled))
    return SearchDirectoryAndAddCombo(row, apps_.cdRootPath + getAppText("BUNDLED_APP#_PATH", row.app));
  isApp1Hidden_ |= row.app == 1 && isAskedAnyway;
  hide({row.label, row.box});
}

/// It alone can be left out. The maker of the computer may have words of his own for it, or want no choice.
void CSelectLanguage::prepareApp1() {
  if (!isAsked(1) || isOption("IDO_FOURINONE")) hide({IDC_USE_APP1});
  const CString text = centre().GetPreloadCustomValue(getOption("IDO_SECTIONNAME"),
                                                      getOption("IDO_PRELOAD_KEY_PROGRAM1SELECTSTRING"));
  // The null string means that no choice is wanted, so the box disappears with its tick as it was.
  // An empty text or "Default" keeps the usual words; any other text replaces them and makes the
  // label needless.
  if (text == getOption("IDO_NULLSTRING")) {
    hide({IDC_USE_APP1});
  } else if (!text.IsEmpty() && text != "Default") {
    SetDlgItemText(IDC_USE_APP1, text);
    hide({IDC_APP1_LABEL});
  }
}

// ---- languages ----------------------------------------------------------------------------------------------

void CSelectLanguage::SearchDirectoryAndAddCombo(const Row& row, const CString& folder) {
  CSpy& spy = shared().spy;
  for (const char* text : {"CSelectLanguage::SearchDirectoryAndAddCombo()", "lanDirPath", folder.GetString(),
                           "defaultLanguage", apps_.languageName.GetString(), "languages directories found:"})
    spy.OutputData(text);
  CComboBox& box = *static_cast<CComboBox*>(GetDlgItem(row.box));
  const bool ocrFlag = isTextRecognition(row.app);
  // Stays CB_ERR when the disc has no folder for the current language. Nothing is selected then,
  // and Continue waits until somebody chooses.
  int own = CB_ERR;
  for (const CString& found : foldersIn(folder)) {
    spy.OutputData(found);
    for (const CString& name : getLanguageNames(found, ocrFlag)) {
      spy.OutputData("lang match");
      const int index = box.AddString(name);
      if (found.CompareNoCase(apps_.languageName) == 0) own = index;
    }
  }
  box.SetCurSel(own);
  if (!box.GetCount()) hide({row.label, row.box});  // as of what lies on the second disc
}

void CSelectLanguage::FillFixedLanguageLists() {
  constexpr UINT kNames[] = {10041, 10040, 10039, 10038, 10037, 10035, 10034, 10033,
                             10030, 10029, 10027, 10026, 10025, 10024, 10023, 10022,
                             10036, 10059, 10060, 10058, 10050, 10049, 10048, 10047};
  for (const Row& row : kRows) {
    if (!isAppOption("APP#", row.app)) {
      // Programs 1 and 2 keep their controls even when they are not offered. Their lists stay
      // empty, and an empty list needs no answer.
      if (row.app > 2) hide({row.label, row.box});
      continue;
    }
    CComboBox& box = *static_cast<CComboBox*>(GetDlgItem(row.box));
    // Unlike the search on the disc, this falls back to the first entry, so a filled list has a
    // selection from the start and does not block Continue.
    int own = 0;
    for (const UINT name : kNames) {
      const int index = box.AddString(getText(name));
      // The list holds names to read, while the current language is kept as a folder name, so each
      // name is translated before the comparison.
      if (DisplayNameToFolder(getText(name), false).CompareNoCase(apps_.languageName) == 0) own = index;
    }
    box.SetCurSel(own);
  }
}

// ---- what people do -----------------------------------------------------------------------------------------

bool CSelectLanguage::isApp1Checked() const {
  return IsDlgButtonChecked(IDC_USE_APP1) == BST_CHECKED;
}

/// An empty list has nothing to choose from.
bool CSelectLanguage::isUnanswered(const Row& row) const {
  const bool isWanted = row.app != 1 || isApp1Checked() || !isOption("IDO_FOURINONE", 0);
  auto ask = [&](UINT message) { return GetDlgItem(row.box)->SendMessage(message); };
  return isWanted && !isSettled_[static_cast<size_t>(row.app)] && ask(CB_GETCOUNT) > 0 &&
         ask(CB_GETCURSEL) == CB_ERR;
}

void CSelectLanguage::UpdateContinueButton() {
  GetDlgItem(IDC_CONTINUE)->EnableWindow(std::ranges::none_of(kRows, [&](const Row& row) {
    return isUnanswered(row);
  }));
}

void CSelectLanguage::OnContinue() {
  constexpr int kNextPage = 3;
  CompanionInstaller::Choice choice;
  choice.wantsApp1 = isApp1Checked();
  // Hidden boxes are read as well; one without a selection gives an empty text.
  for (const Row& row : kRows) GetDlgItemText(row.box, choice.languages[static_cast<size_t>(row.app)]);
  if (!choice.wantsApp1 && !isOption("IDO_FORCE_INSTALL_APP1")) apps_.decline(1);
  // The installation runs inside this handler, so the controls are switched off first: a second
  // click must not start it again, and the answers already read must not change on the screen.
  for (const int control : {IDC_CONTINUE, IDC_USE_APP1}) GetDlgItem(control)->EnableWindow(FALSE);
  for (const Row& row : kRows) GetDlgItem(row.box)->EnableWindow(FALSE);

  InstallWizard& sheet = wizard();
  // Declared before the installer, so it lasts through all that follows and is released after the
  // installer is gone.
  const InstallWizard::Work work(sheet);
  CompanionInstaller installer(centre(), apps_, &sheet, choice);
  if (!installer.AreAppsInstalled()) installer.InstallBundledApplications();
  // The centre can end during the installation, and again while the helper runs. It is asked after
  // each of them, so that no further step starts on a centre that has ended.
  if (sheet.centre.hasEnded()) return;
  sheet.LaunchInstallHelperSharing();
  if (!sheet.centre.hasEnded()) sheet.showNext(kNextPage);
}

}  // namespace kiv
