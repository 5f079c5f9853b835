// The dialog that asks for a folder: a tree of all drives, read as far as people look.

#include <cstdlib>
#include <memory>
#include <vector>

#include "platform/gui/dialogs/Folder.h"
#include "platform/gui/dialogs/SystemDialog.h"
#include "platform/include/commctrl.h"
#include "platform/shell/Places.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

class FolderBrowser : SystemDialog {
public:
  explicit FolderBrowser(BROWSEINFOA& question) : question_(question) {}
  LPITEMIDLIST ask();

private:
  enum Control { kTree = 100, kStatus };

  DialogPlan plan() const;
  void begin() override;
  bool take(UINT message, WPARAM wParam, LPARAM lParam) override;

  HTREEITEM add(HTREEITEM parent, const std::string& text, const std::string& path);
  /// Reads the folder at its first time.
  void open(HTREEITEM item);
  void choose(const std::string& path);
  void noteChoice();
  void tell(UINT message, LPARAM parameter) const {
    if (question_.lpfn) question_.lpfn(window_, message, parameter, question_.lParam);
  }

  std::string textOf(HTREEITEM item) const;
  std::string* pathOf(HTREEITEM item) const;
  HTREEITEM next(UINT which, HTREEITEM item) const {
    return reinterpret_cast<HTREEITEM>(send(TVM_GETNEXTITEM, which, item));
  }
  LRESULT send(UINT message, WPARAM wParam, const void* lParam) const {
    return SendDlgItemMessageA(window_, kTree, message, wParam, reinterpret_cast<LPARAM>(lParam));
  }

  BROWSEINFOA& question_;
  std::vector<std::unique_ptr<std::string>> paths_;  // of the tree's items
  std::string chosen_;
};

DialogPlan FolderBrowser::plan() const {
  constexpr DWORD kLabel = WS_CHILD | WS_VISIBLE, kStop = kLabel | WS_TABSTOP;
  const bool hasStatus = question_.ulFlags & BIF_STATUSTEXT;
  const int top = hasStatus ? 61 : 43;
  DialogPlan plan;
  plan.title = "Browse for Folder";
  plan.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME | DS_CENTER;
  plan.size = {320, 330};
  plan.controls = {
      {"Static", question_.lpszTitle ? question_.lpszTitle : "", kLabel, 0, {12, 11}, {296, 27}},
      {WC_TREEVIEWA,
       "",
       kStop | WS_BORDER | TVS_HASBUTTONS | TVS_SHOWSELALWAYS,
       0,
       {12, top},
       {296, 283 - top},
       kTree},
      {"Button", "OK", kStop | BS_DEFPUSHBUTTON, 0, {152, 295}, {75, 23}, IDOK},
      {"Button", "Cancel", kStop, 0, {233, 295}, {75, 23}, IDCANCEL},
  };
  if (hasStatus) plan.controls.push_back({"Static", "", kLabel, 0, {12, 42}, {296, 13}, kStatus});
  return plan;
}

LPITEMIDLIST FolderBrowser::ask() {
  return run(plan(), question_.hwndOwner) ? makePlace(chosen_) : nullptr;
}

void FolderBrowser::begin() {
  HTREEITEM computer = add(TVI_ROOT, "My Computer", "");
  for (const std::string& drive : drives()) add(computer, drive, drive);
  send(TVM_EXPAND, TVE_EXPAND, computer);
  send(TVM_SELECTITEM, TVGN_CARET, computer);
  tell(BFFM_INITIALIZED, 0);
}

bool FolderBrowser::take(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_COMMAND:
      if (int id = LOWORD(wParam); id == IDOK || id == IDCANCEL) {
        if (question_.pszDisplayName) {
          std::string name = textOf(next(TVGN_CARET, nullptr));
          question_.pszDisplayName[name.copy(question_.pszDisplayName, MAX_PATH - 1)] = '\0';
        }
        EndDialog(window_, id);
      }
      return true;
    case WM_NOTIFY:
      if (auto& notice = *reinterpret_cast<NMTREEVIEWA*>(lParam); notice.hdr.idFrom == kTree) {
        if (notice.hdr.code == TVN_ITEMEXPANDINGA) open(notice.itemNew.hItem);
        if (notice.hdr.code == TVN_SELCHANGEDA) noteChoice();
      }
      return true;
    case BFFM_SETSTATUSTEXTA:
      SetDlgItemTextA(window_, kStatus, reinterpret_cast<LPCSTR>(lParam));
      return true;
    case BFFM_ENABLEOK:
      EnableWindow(GetDlgItem(window_, IDOK), wParam != 0);
      return true;
    case BFFM_SETSELECTIONA:
      choose(wParam ? reinterpret_cast<LPCSTR>(lParam)
                    : platform::pathOf(reinterpret_cast<LPCITEMIDLIST>(lParam)));
      return true;
    default:
      return false;
  }
}

HTREEITEM FolderBrowser::add(HTREEITEM parent, const std::string& text, const std::string& path) {
  paths_.push_back(std::make_unique<std::string>(path));
  TVINSERTSTRUCTA item{};
  item.hParent = parent;
  item.hInsertAfter = TVI_LAST;
  item.item.mask = TVIF_TEXT | TVIF_PARAM | TVIF_CHILDREN;
  item.item.pszText = const_cast<LPSTR>(text.c_str());
  item.item.lParam = reinterpret_cast<LPARAM>(paths_.back().get());
  item.item.cChildren = path.empty() || !Folder::read(path, "").folders.empty();
  return reinterpret_cast<HTREEITEM>(send(TVM_INSERTITEMA, 0, &item));
}

std::string* FolderBrowser::pathOf(HTREEITEM item) const {
  TVITEMA found{};
  found.mask = TVIF_PARAM | TVIF_HANDLE;
  found.hItem = item;
  return item && send(TVM_GETITEMA, 0, &found) ? reinterpret_cast<std::string*>(found.lParam) : nullptr;
}

std::string FolderBrowser::textOf(HTREEITEM item) const {
  char text[MAX_PATH] = "";
  TVITEMA found{};
  found.mask = TVIF_TEXT | TVIF_HANDLE;
  found.hItem = item;
  found.pszText = text;
  found.cchTextMax = sizeof text;
  if (item) send(TVM_GETITEMA, 0, &found);
  return text;
}

void FolderBrowser::open(HTREEITEM item) {
  const std::string* path = pathOf(item);
  if (!path || path->empty() || next(TVGN_CHILD, item)) return;
  for (const std::string& name : Folder::read(*path, "").folders) add(item, name, pathTo(*path, name));
}

/// Down to the last folder that is there.
void FolderBrowser::choose(const std::string& path) {
  HTREEITEM item = next(TVGN_ROOT, nullptr);
  auto leadsTo = [&](HTREEITEM child) {
    const std::string begin = foldCase(*pathOf(child)), whole = foldCase(path);
    return whole.starts_with(begin) &&
           (whole.size() == begin.size() || begin.ends_with('\\') || whole[begin.size()] == '\\');
  };
  while (item) {
    open(item);
    HTREEITEM child = next(TVGN_CHILD, item);
    while (child && !leadsTo(child)) child = next(TVGN_NEXT, child);
    if (!child) break;
    send(TVM_EXPAND, TVE_EXPAND, item);
    item = child;
  }
  send(TVM_SELECTITEM, TVGN_CARET, item);
  send(TVM_ENSUREVISIBLE, 0, item);
}

void FolderBrowser::noteChoice() {
  const std::string* path = pathOf(next(TVGN_CARET, nullptr));
  if (!path) return;
  chosen_ = *path;
  if (question_.ulFlags & BIF_RETURNONLYFSDIRS) EnableWindow(GetDlgItem(window_, IDOK), !chosen_.empty());
  LPITEMIDLIST place = makePlace(chosen_);
  tell(BFFM_SELCHANGED, reinterpret_cast<LPARAM>(place));
  std::free(place);
}

}  // namespace
}  // namespace platform

LPITEMIDLIST WINAPI SHBrowseForFolderA(BROWSEINFOA* question) {
  return question ? platform::FolderBrowser(*question).ask() : nullptr;
}
