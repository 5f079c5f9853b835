#include "platform/gui/sheets/Page.h"

#include "platform/base/LastError.h"
#include "platform/gui/sheets/Layout.h"

using namespace platform;

namespace {

/// What makes a dialog a window of its own has no meaning in a page. Templates have it all the same: they are drawn so.
void becomePage(DialogPlan& plan) {
  constexpr DWORD kKept = WS_CLIPSIBLINGS | WS_CLIPCHILDREN | DS_NOFAILCREATE;
  plan.style = (plan.style & kKept) | WS_CHILD | DS_CONTROL;
}

}  // namespace

HPROPSHEETPAGE__* HPROPSHEETPAGE__::make(const PROPSHEETPAGEA& record) {
  if (record.dwSize < sizeof record) return fail<HPROPSHEETPAGE>(ERROR_INVALID_PARAMETER);
  auto plan = record.dwFlags & PSP_DLGINDIRECT ? DialogPlan::read(record.pResource)
                                               : DialogPlan::load(record.hInstance, record.pszTemplate);
  if (!plan) return nullptr;
  auto title = record.dwFlags & PSP_USETITLE ? sheetText(record.hInstance, record.pszTitle) : plan->title;
  becomePage(*plan);
  auto page = new HPROPSHEETPAGE__{record, std::move(*plan), std::move(title)};
  page->record.dwSize = sizeof record;
  return page;
}

HPROPSHEETPAGE WINAPI CreatePropertySheetPageA(LPCPROPSHEETPAGEA page) {
  return page ? HPROPSHEETPAGE__::make(*page) : fail<HPROPSHEETPAGE>(ERROR_INVALID_PARAMETER);
}

BOOL WINAPI DestroyPropertySheetPage(HPROPSHEETPAGE page) {
  delete page;
  return page != nullptr;
}
