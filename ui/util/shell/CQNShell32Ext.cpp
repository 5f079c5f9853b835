#include "ui/util/shell/CQNShell32Ext.h"

#include "ui/util/shell/CShellPidl.h"

namespace kiv {
namespace {

/// Freed when it goes.
class Place {
public:
  explicit Place(LPITEMIDLIST list = nullptr) : list_(list) {}
  ~Place() { CShellPidl::Free(list_); }
  Place(const Place&) = delete;
  LPITEMIDLIST* out() { return &list_; }
  operator LPCITEMIDLIST() const { return list_; }

private:
  LPITEMIDLIST list_;
};

}  // namespace

CQNShell32Ext::~CQNShell32Ext() {
  for (HICON icon : icons_) DestroyIcon(icon);
  CShellPidl::Free(desktopPlace_);
}

bool CQNShell32Ext::InitializeEnvironment() {
  IShellFolder* folder = nullptr;
  if (!desktop_ && SUCCEEDED(SHGetDesktopFolder(&folder))) desktop_ = ComPointer(folder);
  return static_cast<bool>(desktop_);
}

ComPointer<IShellFolder> CQNShell32Ext::GetNode(int folder) {
  Place place;
  void* object = nullptr;
  if (!InitializeEnvironment() || FAILED(SHGetSpecialFolderLocation(nullptr, folder, place.out())) ||
      FAILED(desktop_->BindToObject(place, nullptr, IID_IShellFolder, &object)))
    return {};
  return ComPointer(static_cast<IShellFolder*>(object));
}

const CQNShell32Ext::Items* CQNShell32Ext::read(int number) {
  auto folder = GetNode(number);
  IEnumIDList* found = nullptr;
  if (!folder || FAILED(folder->EnumObjects(nullptr, SHCONTF_FOLDERS | SHCONTF_NONFOLDERS, &found)))
    return nullptr;
  if (!found) return &items_;  // an empty folder may have none
  ComPointer items(found);
  for (;;) {
    Place item;
    const HRESULT code = items->Next(1, item.out(), nullptr);
    if (FAILED(code)) return nullptr;
    if (code == S_FALSE || !item) return &items_;
    char name[MAX_PATH];
    if (!CShellPidl::GetName(folder.get(), item, SHGDN_INFOLDER, name)) return nullptr;
    add(*folder, item, name);
  }
}

/// What has no icons gets those of the one before.
void CQNShell32Ext::add(IShellFolder& folder, LPCITEMIDLIST item, const char* name) {
  constexpr UINT kSizes = 16 << 16 | 32;
  tagMYFOLDERITEM added{name, nullptr, nullptr};
  void* object = nullptr;
  if (SUCCEEDED(folder.GetUIObjectOf(nullptr, 1, &item, IID_IExtractIconA, nullptr, &object))) {
    ComPointer icons(static_cast<IExtractIconA*>(object));
    char file[MAX_PATH];
    int index = 0;
    UINT flags = 0;
    if (SUCCEEDED(icons->GetIconLocation(0, file, sizeof file, &index, &flags)))
      icons->Extract(file, static_cast<UINT>(index), &added.largeIcon, &added.smallIcon, kSizes);
  }
  for (HICON icon : {added.smallIcon, added.largeIcon})
    if (icon) icons_.push_back(icon);
  if (!added.smallIcon && !items_.IsEmpty()) {
    added.smallIcon = items_.GetHead().smallIcon;
    added.largeIcon = items_.GetHead().largeIcon;
  }
  items_.AddHead(added);
}

std::unique_ptr<tagTREEITEMINFO> CQNShell32Ext::GetDesktopInfo() {
  if (!desktopPlace_ && FAILED(SHGetSpecialFolderLocation(nullptr, CSIDL_DESKTOP, &desktopPlace_)))
    return nullptr;
  return std::make_unique<tagTREEITEMINFO>(desktopPlace_, desktopPlace_, nullptr, 0);
}

}  // namespace kiv
