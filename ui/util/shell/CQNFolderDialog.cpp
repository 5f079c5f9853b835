#include "ui/util/shell/CQNFolderDialog.h"

#include <string_view>

#include "ui/util/shell/CShellPidl.h"

namespace kiv {

CQNFolderDialog::CQNFolderDialog(const char* title, const char* selected, CWnd* parent, UINT flags)
    : CCommonDialog(parent) {
  question_.hwndOwner = parent ? parent->m_hWnd : nullptr;
  question_.pszDisplayName = name_;
  question_.lpszTitle = title;
  question_.ulFlags = flags;
  question_.lpfn = BrowseCallbackProc;
  question_.lParam = reinterpret_cast<LPARAM>(this);
  if (selected) SetSelectedFolder(selected);
}

BOOL CQNFolderDialog::SetSelectedFolder(const char* path) {
  selected_[std::string_view(path).copy(selected_, sizeof selected_ - 1)] = '\0';
  return TRUE;
}

INT_PTR CQNFolderDialog::DoModal() {
  CWnd* owner = GetSafeOwner(m_pParentWnd);
  question_.hwndOwner = owner ? owner->m_hWnd : nullptr;
  LPITEMIDLIST place = SHBrowseForFolderA(&question_);
  if (!place) return kCancelled;
  const Result result = SHGetPathFromIDListA(place, path_) ? kChosen : kNoFolder;
  CShellPidl::Free(place);
  return result;
}

void CQNFolderDialog::OnInitialized() {
  if (*selected_) SetSelection(selected_);
}

int CALLBACK CQNFolderDialog::BrowseCallbackProc(HWND window, UINT message, LPARAM parameter, LPARAM dialog) {
  auto& self = *reinterpret_cast<CQNFolderDialog*>(dialog);
  const HWND outer = std::exchange(self.m_hWnd, window);  // selecting a folder reports it at once
  if (message == BFFM_INITIALIZED) self.OnInitialized();
  if (message == BFFM_SELCHANGED) self.OnSelChanged(reinterpret_cast<LPCITEMIDLIST>(parameter));
  self.m_hWnd = outer;
  return 0;
}

}  // namespace kiv
