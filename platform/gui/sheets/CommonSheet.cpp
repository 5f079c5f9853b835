#include <algorithm>
#include <deque>
#include <memory>
#include <vector>

#include "platform/gui/sheets/Page.h"
#include "platform/include/compstui.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

LONG_PTR CALLBACK serve(HANDLE sheet, UINT function, LPARAM first, LPARAM second);

struct CommonSheet;

/// One of those who have brought pages; its address is the handle that it gets.
struct Party {
  CommonSheet& sheet;
  Party* const before;  // who has brought it along
  const PFNPROPSHEETUI function;
  PROPSHEETUI_INFO info;

  Party(CommonSheet& sheet, Party* before, PFNPROPSHEETUI function, LPARAM parameter)
      : sheet(sheet), before(before), function(function), info{} {
    info.cbSize = sizeof info;
    info.Version = PROPSHEETUI_INFO_VERSION;
    info.hComPropSheet = this;
    info.pfnComPropSheet = serve;
    info.lParamInit = parameter;
  }
  LONG call(WORD reason, LPARAM parameter) {
    info.Reason = reason;
    return function(&info, parameter);
  }
};

struct CommonSheet {
  std::deque<Party> parties;  // they stay where they are
  std::vector<std::pair<HPROPSHEETPAGE, Party*>> pages;

  Party* add(Party* before, PFNPROPSHEETUI function, LPARAM parameter) {
    const size_t place = parties.size();
    Party& party = parties.emplace_back(*this, before, function, parameter);
    if (party.call(PROPSHEETUI_REASON_INIT, parameter) > 0) return &party;
    // It has nothing to say, nor have those that it has brought along.
    while (parties.size() > place) {
      std::erase_if(pages, [&](auto& page) {
        return page.second == &parties.back() && DestroyPropertySheetPage(page.first);
      });
      parties.pop_back();
    }
    return nullptr;
  }

  LONG_PTR setResult(Party* party, HPROPSHEETPAGE page, ULONG_PTR result) {
    if (page) {
      auto found = std::ranges::find(pages, page, [](auto& known) { return known.first; });
      if (found == pages.end()) return 0;
      party = found->second;
    }
    SETRESULT_INFO told{sizeof told, 0, page ? static_cast<HANDLE>(page) : party, result};
    LONG_PTR count = 0;
    for (bool goesOn = true; party && goesOn; party = party->before, ++count)
      goesOn = party->call(PROPSHEETUI_REASON_SET_RESULT, reinterpret_cast<LPARAM>(&told)) > 0;
    return count;
  }
};

LONG_PTR CALLBACK serve(HANDLE handle, UINT function, LPARAM first, LPARAM second) {
  auto* party = static_cast<Party*>(handle);
  if (!party) return 0;
  CommonSheet& sheet = party->sheet;
  auto page = reinterpret_cast<HPROPSHEETPAGE>(first);
  switch (function) {
    case CPSFUNC_ADD_HPROPSHEETPAGE:
      if (!page) return 0;
      sheet.pages.emplace_back(page, party);
      return first;
    case CPSFUNC_ADD_PFNPROPSHEETUI:
      return reinterpret_cast<LONG_PTR>(
          first ? sheet.add(party, reinterpret_cast<PFNPROPSHEETUI>(first), second) : nullptr);
    case CPSFUNC_SET_RESULT:
      return sheet.setResult(party, page, static_cast<ULONG_PTR>(second));
    default:
      return 0;
  }
}

INT_PTR show(HWND owner, Party& first, const std::vector<std::pair<HPROPSHEETPAGE, Party*>>& pages) {
  PROPSHEETUI_INFO_HEADER wanted{};
  wanted.cbSize = sizeof wanted;
  wanted.hWndParent = owner;
  first.call(PROPSHEETUI_REASON_GET_INFO_HEADER, reinterpret_cast<LPARAM>(&wanted));

  std::vector<HPROPSHEETPAGE> handles;
  PROPSHEETHEADERA header{};
  header.dwSize = sizeof header;
  for (auto& [page, party] : pages) {
    handles.push_back(page);
    if (page->record.dwFlags & PSP_HASHELP) header.dwFlags |= PSH_HASHELP;
  }
  if (wanted.Flags & PSUIHDRF_NOAPPLYNOW) header.dwFlags |= PSH_NOAPPLYNOW;
  if (wanted.Flags & PSUIHDRF_PROPTITLE) header.dwFlags |= PSH_PROPTITLE;
  const std::string title = wanted.pTitle ? fromUtf16(wanted.pTitle) : "";
  header.pszCaption = title.c_str();
  header.hwndParent = owner;
  header.hInstance = wanted.hInst;
  header.nPages = static_cast<UINT>(handles.size());
  header.phpage = handles.data();
  return PropertySheetA(&header);
}

}  // namespace

LONG WINAPI CommonPropertySheetUIW(HWND owner, PFNPROPSHEETUI pages, LPARAM parameter, LPDWORD result) {
  if (result) *result = CPSUI_CANCEL;
  if (!pages) return ERR_CPSUI_INVALID_PDATA;
  CommonSheet sheet;
  Party* first = sheet.add(nullptr, pages, parameter);
  if (!first) return ERR_CPSUI_INVALID_PDATA;
  const bool isShown = !sheet.pages.empty() && show(owner, *first, sheet.pages) >= 0;
  for (auto party = sheet.parties.rbegin(); party != sheet.parties.rend(); ++party)
    party->call(PROPSHEETUI_REASON_DESTROY, 0);
  if (result) *result = static_cast<DWORD>(first->info.Result);
  return isShown ? CPSUI_OK : ERR_CPSUI_NO_PROPSHEETPAGE;
}
