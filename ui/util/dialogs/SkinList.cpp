/*
 * Finds skins by probing numbered file names, first in the caller's folder and then in one below
 * the Windows directory. Both searches append to the same vector, and the count taken between them
 * is the border by which an index is later matched to its folder, so their order matters.
 */
#include "ui/util/dialogs/SkinList.h"

#include <algorithm>

namespace kiv {

void SkinList::find(QnlProduct& product, const CString& callersFolder) {
  char windows[MAX_PATH] = "";
  if (UINT length = GetWindowsDirectoryA(windows, sizeof windows); !length || length >= sizeof windows) {
    windows[0] = '\0';
    CSpy spy;
    spy.OutputData("WVTOptionsDlg::OnInitDialog1: GetWindowsDirectory failed.\n");
    spy.OutputData(static_cast<int>(length));
  }
  ownFolder_ = callersFolder;
  sharedFolder_ = CString(windows) + product.getText("IDO_WVTALTSKINDIRECTORY");
  names_.clear();
  add(product, "IDO_WVTDEFAULTSKINNAMECONVENTION", ownFolder_);
  ownCount_ = count();
  add(product, "IDO_WVTALTERNATESKINNAMECONVENTION", sharedFolder_);
}

void SkinList::add(QnlProduct& product, const char* beginning, const CString& folder) {
  constexpr int kMost = 100;
  const CString prefix = product.getText(beginning), extension = product.getText("IDO_WVTSKINEXTENSION");
  for (int i = 0; i < kMost; ++i) {
    CString name;
    // Gaps do not end the search: with only the numbers 0 and 3 on the disk, 3 becomes the second
    // entry.
    name.Format("%s%d%s", prefix.GetString(), i, extension.GetString());
    if (GetFileAttributesA(folder + name) != INVALID_FILE_ATTRIBUTES) names_.push_back(name);
  }
}

int SkinList::indexOf(const CString& name) const {
  auto found = std::ranges::find(names_, name);
  return found == names_.end() ? -1 : static_cast<int>(found - names_.begin());
}

}  // namespace kiv
