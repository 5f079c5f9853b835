#include "ui/status/pages/CTSAPageSheet.h"

#include "ui/status/pages/CTSAAdvancedPage.h"
#include "ui/status/pages/CTSAContactInfoPage.h"
#include "ui/status/pages/CTSAHomePage.h"
#include "ui/status/pages/CTSAInkPage.h"
#include "ui/status/pages/CTSAPrinterFeaturesPage.h"
#include "ui/status/pages/CTSATroubleshootingPage.h"

namespace kiv {

static CRect areaOf(const CWnd& owner) {
  constexpr int kSheetsMargin = 32;
  CRect area;
  owner.GetClientRect(area);
  area.InflateRect(0, 0, kSheetsMargin, kSheetsMargin);
  return area;
}

CTSAPageSheet::CTSAPageSheet(CTSATabDlg& centre, CWnd& owner)
    : CWizardSheet(areaOf(owner), &owner),
      pages_{std::make_unique<CTSAHomePage>(centre),
             std::make_unique<CTSAPrinterFeaturesPage>(centre),
             std::make_unique<CTSATroubleshootingPage>(centre),
             std::make_unique<CTSAInkPage>(centre),
             std::make_unique<CTSAContactInfoPage>(centre),
             std::make_unique<CTSAAdvancedPage>(centre)} {
  NoTabs();
  for (auto& page : pages_) AddPage(page.get());
}

void CTSAPageSheet::showRecords() {
  for (auto& page : pages_) page->showRecords();
}

void CTSAPageSheet::openList(int list) {
  static_cast<CTSAPrinterFeaturesPage&>(*pages_[1]).openList(list);
}

}  // namespace kiv
