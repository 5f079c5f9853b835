#include "platform/gui/sheets/Sheet.h"

#include <algorithm>

#include "platform/gui/sheets/Layout.h"
#include "platform/include/commctrl.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

std::string caption(HINSTANCE module, LPCSTR title, DWORD flags) {
  return sheetText(module, title) + (flags & PSH_PROPTITLE ? " Properties" : "");
}

/// Of a PSBTN_ number.
int idOf(int button) {
  static constexpr std::pair<int, int> kIds[] = {
      {PSBTN_OK, IDOK}, {PSBTN_APPLYNOW, ID_APPLYNOW}, {PSBTN_CANCEL, IDCANCEL}, {PSBTN_HELP, IDHELP}};
  auto found = std::ranges::find(kIds, button, &std::pair<int, int>::first);
  return found == std::end(kIds) ? 0 : found->second;
}

}  // namespace

Sheet::Sheet(const PROPSHEETHEADERA& header)
    : instance_(header.hInstance),
      first_(static_cast<int>(header.nStartPage)),
      isModeless_(header.dwFlags & PSH_MODELESS) {
  auto record = header.ppsp;
  for (UINT i = 0; i < header.nPages; ++i) {
    if (header.dwFlags & PSH_PROPSHEETPAGE) {
      pages_.emplace_back(HPROPSHEETPAGE__::make(*record));
      record = reinterpret_cast<LPCPROPSHEETPAGEA>(reinterpret_cast<const char*>(record) + record->dwSize);
    } else {
      pages_.emplace_back(header.phpage[i]);
    }
  }
}

DialogPlan Sheet::plan(const PROPSHEETHEADERA& header) const {
  DialogPlan plan;
  plan.title = caption(header.hInstance, header.pszCaption, header.dwFlags);
  plan.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME;
  if (header.dwFlags & PSH_USECALLBACK && header.pfnCallback) {
    DLGTEMPLATE record = {plan.style | WS_VISIBLE, 0, 0, 0, 0, 0, 0};
    header.pfnCallback(nullptr, PSCB_PRECREATE, reinterpret_cast<LPARAM>(&record));
    plan.style = record.style;
    plan.extendedStyle = record.dwExtendedStyle;
  }
  SIZE largest = {};
  for (auto& page : pages_)
    largest = {std::max(largest.cx, page->plan.size.cx), std::max(largest.cy, page->plan.size.cy)};
  std::vector<SheetButton> buttons = {{IDOK, "OK", BS_DEFPUSHBUTTON}, {IDCANCEL, "Cancel"}};
  if (!(header.dwFlags & PSH_NOAPPLYNOW))
    buttons.push_back({ID_APPLYNOW, "&Apply", BS_PUSHBUTTON | WS_DISABLED});
  if (header.dwFlags & PSH_HASHELP) buttons.push_back({IDHELP, "Help"});
  layOutSheet(plan, largest, buttons);
  return plan;
}

HWND Sheet::build(const std::shared_ptr<Sheet>& sheet, const PROPSHEETHEADERA& header) {
  if (!std::ranges::all_of(sheet->pages_, [](auto& page) { return page != nullptr; })) return nullptr;
  DialogPlan plan = sheet->plan(header);
  HWND window = buildDialog(plan, header.hInstance, header.hwndParent, procedure);
  if (!window) return nullptr;
  sheet->window_ = window;
  sheet->isShown_ = plan.style & WS_VISIBLE;
  auto dialog = findDialog(window);
  dialog->content = sheet;
  dialog->takeKey = [self = sheet.get()](const MSG& message) { return self->takeKey(message); };
  return window;
}

INT_PTR CALLBACK Sheet::procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  auto dialog = findDialog(window);
  auto sheet = dialog ? std::static_pointer_cast<Sheet>(dialog->content) : nullptr;
  LRESULT answer = 0;
  if (!sheet || !sheet->serve(message, wParam, lParam, answer)) return FALSE;
  SetWindowLongPtrA(window, DWLP_MSGRESULT, answer);
  return TRUE;
}

bool Sheet::serve(UINT message, WPARAM wParam, LPARAM lParam, LRESULT& answer) {
  int index = static_cast<int>(wParam);
  switch (message) {
    case WM_INITDIALOG:
      begin();
      return !IsChild(window_, GetFocus());  // a page may have given it to a control
    case WM_COMMAND:
      if (HIWORD(wParam) == BN_CLICKED) press(LOWORD(wParam));
      return true;
    case WM_NOTIFY:
      if (auto& header = *reinterpret_cast<NMHDR*>(lParam);
          header.idFrom != ID_PSTABCONTROL || header.code != TCN_SELCHANGE)
        return false;
      show(static_cast<int>(SendMessageA(control(ID_PSTABCONTROL), TCM_GETCURSEL, 0, 0)));
      return true;
    case PSM_SETCURSEL:
      for (size_t i = 0; lParam && i < pages_.size(); ++i)
        if (pages_[i].get() == reinterpret_cast<HPROPSHEETPAGE>(lParam)) index = static_cast<int>(i);
      answer = show(index);
      return true;
    case PSM_GETTABCONTROL:
      answer = reinterpret_cast<LRESULT>(control(ID_PSTABCONTROL));
      return true;
    case PSM_INDEXTOHWND:
      answer = page(index) ? reinterpret_cast<LRESULT>(page(index)->window) : 0;
      return true;
    case PSM_GETCURRENTPAGEHWND:
      answer = page(current_) && !isFinished_ ? reinterpret_cast<LRESULT>(page(current_)->window) : 0;
      return true;
    case PSM_ISDIALOGMESSAGE:
      answer = IsDialogMessageA(window_, reinterpret_cast<MSG*>(lParam));
      return true;
    case PSM_SETTITLE:
      SetWindowTextA(window_, caption(instance_, reinterpret_cast<LPCSTR>(lParam), index).c_str());
      return true;
    case PSM_PRESSBUTTON:
      press(idOf(index));
      return true;
    case PSM_CHANGED:
    case PSM_UNCHANGED:
      noteChange(reinterpret_cast<HWND>(wParam), message == PSM_CHANGED);
      return true;
    default:
      return false;
  }
}

void Sheet::begin() {
  HWND tabs = control(ID_PSTABCONTROL);
  for (size_t i = 0; i < pages_.size(); ++i) {
    TCITEMA item = {};
    item.mask = TCIF_TEXT;
    item.pszText = pages_[i]->title.data();
    SendMessageA(tabs, TCM_INSERTITEMA, i, reinterpret_cast<LPARAM>(&item));
  }
  if (!pages_.empty()) show(page(first_) ? first_ : 0);
}

void Sheet::noteChange(HWND page, bool hasChanged) {
  std::erase(changed_, page);
  if (hasChanged) changed_.push_back(page);
  if (HWND button = control(ID_APPLYNOW)) EnableWindow(button, !changed_.empty());
}

void Sheet::press(int id) {
  switch (id) {
    case IDOK:
      if (apply(true)) finish(IDOK);
      break;
    case IDCANCEL:
      for (int i = 0; page(i); ++i) tell(i, PSN_RESET);
      finish(0);
      break;
    case ID_APPLYNOW:
      apply(false);
      break;
    case IDHELP:
      tell(current_, PSN_HELP);
      break;
  }
}

void Sheet::finish(INT_PTR result) {
  isFinished_ = true;
  if (!isModeless_) EndDialog(window_, result);
}

/// For the outermost sheet alone. One whose tabs are hidden leads its pages itself.
bool Sheet::takeKey(const MSG& message) {
  HWND tabs = control(ID_PSTABCONTROL);
  int count = static_cast<int>(pages_.size());
  if (!count || !IsWindowVisible(tabs) || !IsWindowEnabled(tabs)) return false;
  if (message.message == WM_SYSCHAR)
    for (int i = 0; i < count; ++i)
      if (char key = mnemonicOf(pages_[i]->title); key && key == foldCase(static_cast<char>(message.wParam)))
        return show(i), true;
  if (message.message != WM_KEYDOWN || GetKeyState(VK_CONTROL) >= 0) return false;
  bool isBack = message.wParam == VK_PRIOR || (message.wParam == VK_TAB && GetKeyState(VK_SHIFT) < 0);
  if (!isBack && message.wParam != VK_NEXT && message.wParam != VK_TAB) return false;
  show((current_ + (isBack ? count - 1 : 1)) % count);
  return true;
}

}  // namespace platform
