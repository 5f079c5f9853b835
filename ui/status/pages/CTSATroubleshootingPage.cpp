#include "ui/status/pages/CTSATroubleshootingPage.h"

#include "ui/status/centre/StatusTexts.h"
#include "ui/status/maintenance/printing.h"
#include "ui/status/resources/pages.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CTSATroubleshootingPage, CentrePage)
  ON_BN_CLICKED(IDC_CANCEL_JOB, &CTSATroubleshootingPage::OnCancelJob)
  ON_BN_CLICKED(IDC_RESUME_JOB, &CTSATroubleshootingPage::OnResumeJob)
END_MESSAGE_MAP()

CTSATroubleshootingPage::CTSATroubleshootingPage(CTSATabDlg& centre) : CentrePage(IDD_TROUBLE, centre) {}

void CTSATroubleshootingPage::prepare() {
  prepareStatus();
  label(IDC_JOB_HEADING).SetBold();
}

void CTSATroubleshootingPage::showStatus() {
  constexpr struct {
    UINT first, second;
  } kAdvice[] = {{IDS_ADVICE_READY, IDS_MORE_READY},         {IDS_ADVICE_WORKING, IDS_MORE_WORKING},
                 {IDS_ADVICE_NEEDS_YOU, IDS_MORE_NEEDS_YOU}, {IDS_ADVICE_SILENT, IDS_MORE_SILENT},
                 {IDS_ADVICE_ASKED, IDS_MORE_ASKED},         {IDS_ADVICE_REPLACED, IDS_MORE_REPLACED}};
  CentrePage::showStatus();
  const auto [first, second] = kAdvice[getStatusKind(centre)];
  show(IDC_ADVICE, getText(first));
  show(IDC_MORE_ADVICE, getText(second));
}

// A document may belong to somebody else, who alone can say so.

void CTSATroubleshootingPage::OnCancelJob() {
  hasSucceeded(*this, centre.DoCallback(CBCancelJob), IDS_NOTHING_PRINTED);
}

void CTSATroubleshootingPage::OnResumeJob() {
  hasSucceeded(*this, centre.DoCallback(CBResumeJob), IDS_NOTHING_PAUSED);
}

}  // namespace kiv
