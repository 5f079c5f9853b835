#include "ui/status/wizard/pages/InstallPage.h"

#include "ui/status/resources/help.h"
#include "ui/status/resources/installation.h"
#include "ui/status/resources/maintenance.h"
#include "ui/status/resources/pages.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/services/Help.h"

namespace kiv {
namespace {

constexpr COLORREF kWhite = RGB(255, 255, 255), kPale = RGB(0x84, 0x84, 0x84);

/// In the order of the steps.
constexpr struct {
  int control;
  UINT text;
} kSteps[] = {{IDC_STEP_1, IDS_STEP_PRINTER},
              {IDC_STEP_2, IDS_STEP_ALIGNMENT},
              {IDC_STEP_3, IDS_STEP_PROGRAMS},
              {IDC_STEP_4, IDS_STEP_SUPPORT},
              {IDC_STEP_5, IDS_STEP_REGISTRATION}};

/// The language of the texts, not the user's.
bool isReadFromRight() {
  constexpr UINT kLanguage = 8003;
  const CString language = getText(kLanguage);
  return !language.CompareNoCase("Hebrew") || !language.CompareNoCase("Arabic");
}

bool hasRegistration() {
  return getOption("IDO_REGISTRATION_URL_OVERRIDE") != "1";
}

}  // namespace

BEGIN_MESSAGE_MAP(InstallPage, CPropertyPage)
  ON_BN_CLICKED(IDC_CONTINUE, &InstallPage::OnContinue)
  ON_BN_CLICKED(IDC_EXIT, &InstallPage::OnExit)
  ON_BN_CLICKED(IDC_BACK, &InstallPage::OnBack)
  ON_BN_CLICKED(IDC_INSTALL_HELP, &InstallPage::OnHelp)
  ON_WM_HELPINFO()
  ON_BN_CLICKED(IDC_REGISTRATION_LINK, &InstallPage::OnRegister)
END_MESSAGE_MAP()

BOOL InstallPage::OnInitDialog() {
  const BOOL result = WhiteWindow::OnInitDialog();
  setPicture(IDC_BANNER, IDB_CHOICE_BANNER, CTransStaticBmp::TopLeft);
  transbkstatic& title = label(IDC_INSTALL_TITLE);
  title.SetBold();
  title.SetSize(getSize(IDS_TITLE_SIZE));
  title.SetTextColor(kPale);
  showSteps();
  setButtons();
  return result;
}

void InstallPage::showSteps() {
  if (isTwoStep()) {
    hide({IDC_STEPS_NAME});
    for (const auto& step : kSteps) hide({step.control});
    return;
  }
  const bool isFromRight = isReadFromRight();
  setPicture(IDC_STEPS, isFromRight ? IDB_STEPS_FROM_RIGHT : IDB_STEPS);
  label(IDC_STEPS_NAME).SetTextColor(kPale);
  constexpr int kLast = std::size(kSteps) - 1;
  for (int step = 0; step <= kLast; ++step) {
    const int control = kSteps[isFromRight ? kLast - step : step].control;
    setLabel(control, kSteps[step].text).SetTextColor(step == step_ ? kWhite : kPale);
    if (step == step_) {
      CWnd& mark = *GetDlgItem(IDC_STEP_MARK);
      const int left = placeInParent(*GetDlgItem(control)).left;
      mark.SetWindowPos(nullptr, left, placeInParent(mark).top, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
      setPicture(IDC_STEP_MARK, IDB_STEP_MARK);  // it stays where it is then
    }
    if (step == kRegistration && !hasRegistration()) hide({control});
  }
}

void InstallPage::setPageButton(int control, UINT text) {
  CGUIButton& button = setButton(control, text, IDB_BACK, IDB_BACK_DOWN);
  if (isOption("IDO_LARGE_CONTINUE_BUTTON_OPTION")) button.SetTextSize(getSize(IDS_HEADING_SIZE));
}

void InstallPage::setButtons() {
  constexpr std::pair<int, UINT> kButtons[] = {{IDC_CONTINUE, IDS_CONTINUE},
                                               {IDC_EXIT, IDS_COMMON_CLOSE},
                                               {IDC_BACK, IDS_BACK},
                                               {IDC_INSTALL_HELP, IDS_HELP}};
  for (auto [control, text] : kButtons)
    if (GetDlgItem(control)) setPageButton(control, text);
}

void InstallPage::setRegistrationLink() {
  constexpr int kBesidePicture = 20;
  setLink(IDC_REGISTRATION_LINK, IDS_REGISTER, IDB_WEB_LINK, kBesidePicture);
  if (!hasRegistration()) hide({IDC_REGISTRATION_LINK});
}

void InstallPage::hide(std::initializer_list<int> controls) {
  for (int control : controls) GetDlgItem(control)->ShowWindow(SW_HIDE);
}

/// Who aligns the cartridges has a button for it.
void InstallPage::OnHelp() {
  const DWORD topic = GetDlgItem(IDC_INSTALL_HELP) ? IDH_ALIGNING : IDH_INSTALLING;
  ZunoWinHelp(::GetParent(m_hWnd), getHelpFile() + ">status", HELP_CONTEXT, topic, centre().serialNumber());
}

void InstallPage::OnRegister() {
  link(IDC_REGISTRATION_LINK).FollowLink(getOption("IDO_REGISTRATION_SUBURL"), centre().serialNumber(), TRUE);
}

}  // namespace kiv
