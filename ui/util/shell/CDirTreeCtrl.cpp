#include "ui/util/shell/CDirTreeCtrl.h"

#include <fileapi.h>
#include <shellapi.h>

#include <algorithm>
#include <cstring>

#include "ui/util/shell/CFileName.h"

namespace kiv {
namespace {

CString withoutEnd(CString path) {
  return path.TrimRight('\\');
}

void SortStringArray(std::vector<CString>& names) {
  std::ranges::sort(names, [](const CString& a, const CString& b) { return a.CompareNoCase(b) < 0; });
}

std::vector<CString> take(HDROP drop) {
  std::vector<CString> files;
  for (UINT i = 0, count = DragQueryFileA(drop, 0xFFFFFFFF, nullptr, 0); i < count; ++i) {
    char path[MAX_PATH];
    if (DragQueryFileA(drop, i, path, sizeof path)) files.emplace_back(path);
  }
  DragFinish(drop);
  return files;
}

/// Asks before it takes the place of another one. Where nobody can be asked, that one stays.
void copyInto(const CString& folder, const CString& file) {
  const CString name = CDirTreeCtrl::GetSubPath(file), copy = folder + "\\" + name;
  const CFileName source(file);
  if (!source.Exist() || source.IsFolder() || copy.CompareNoCase(file) == 0) return;
  CString question;
  question.Format("File: %s already exists. \r\nDo you want to overwrite it with the new file?",
                  name.GetString());
  if (!CFileName(copy).Exist() || AfxMessageBox(question, MB_YESNO | MB_ICONQUESTION) == IDYES)
    CopyFileA(file, copy, FALSE);
}

}  // namespace

BEGIN_MESSAGE_MAP(CDirTreeCtrl, CTreeCtrl)
  ON_WM_CREATE()
  ON_MESSAGE(WM_DROPFILES, &CDirTreeCtrl::OnDropFiles)
  ON_NOTIFY_REFLECT(TVN_ITEMEXPANDEDA, &CDirTreeCtrl::OnItemexpanded)
END_MESSAGE_MAP()

int CDirTreeCtrl::OnCreate(CREATESTRUCTA*) {
  if (Default() == -1) return -1;
  DragAcceptFiles(m_hWnd, TRUE);
  return 0;
}

// ---- what is shown ----------------------------------------------------------------------------------------

BOOL CDirTreeCtrl::DisplayTree(const char* root, BOOL showFiles) {
  DeleteAllItems();
  if (!GetSysImgList()) return fail("Cannot retrieve the Handle of SystemImageList!");
  showsFiles_ = showFiles != FALSE;
  if (!root || !*root) return DisplayDrives();
  const CString path = withoutEnd(root);
  HTREEITEM item = AddItem(TVI_ROOT, path);
  if (item) DisplayPath(item, path);
  return item != nullptr;
}

bool CDirTreeCtrl::GetSysImgList() {
  SHFILEINFOA file{};
  auto list = reinterpret_cast<HIMAGELIST>(
      SHGetFileInfoA("C:\\", 0, &file, sizeof file, SHGFI_SYSICONINDEX | SHGFI_SMALLICON));
  CImageList pictures;
  if (!pictures.Attach(list)) return false;
  SetImageList(&pictures, 0);
  pictures.Detach();  // they are the system's
  return true;
}

BOOL CDirTreeCtrl::DisplayDrives() {
  char drives[128];
  const DWORD length = GetLogicalDriveStringsA(sizeof drives, drives);
  if (length == 0 || length >= sizeof drives) return fail("Error Getting Logical DriveStrings!");
  for (const char* drive = drives; *drive; drive += std::strlen(drive) + 1)
    addFolder(TVI_ROOT, withoutEnd(drive));
  return TRUE;
}

void CDirTreeCtrl::DisplayPath(HTREEITEM item, const CString& path) {
  CWaitCursor wait;
  std::vector<CString> folders, files;
  CFileFind finder;
  for (BOOL more = finder.FindFile(path + "\\*.*"); more;) {
    more = finder.FindNextFile();
    if (!finder.IsDirectory())
      files.push_back(finder.GetFilePath());
    else if (!finder.IsDots())
      folders.push_back(finder.GetFilePath());
  }
  SortStringArray(folders);
  for (const CString& folder : folders) addFolder(item, folder);
  if (!showsFiles_) return;
  SortStringArray(files);
  for (const CString& file : files) AddItem(item, file);
}

HTREEITEM CDirTreeCtrl::AddItem(HTREEITEM parent, const CString& path) {
  const CString place = path.Right(1) == ":" ? path + "\\" : path;
  SHFILEINFOA closed{}, open{};
  constexpr UINT kSmall = SHGFI_SYSICONINDEX | SHGFI_SMALLICON;
  if (!SHGetFileInfoA(place, 0, &closed, sizeof closed, kSmall) ||
      !SHGetFileInfoA(place, 0, &open, sizeof open, kSmall | SHGFI_OPENICON)) {
    fail("Error Gettting SystemFileInfo!");
    return nullptr;
  }
  return InsertItem(parent == TVI_ROOT ? path : GetSubPath(path), closed.iIcon, open.iIcon, parent);
}

void CDirTreeCtrl::addFolder(HTREEITEM parent, const CString& path) {
  HTREEITEM item = AddItem(parent, path);
  if (item && FindSubDir(path)) putPlaceholder(item);
}

bool CDirTreeCtrl::FindSubDir(const CString& path) const {
  CFileFind finder;
  for (BOOL more = finder.FindFile(path + "\\*.*"); more;) {
    more = finder.FindNextFile();
    if (finder.IsDirectory() ? !finder.IsDots() : showsFiles_) return true;
  }
  return false;
}

// ---- opening and closing ----------------------------------------------------------------------------------

void CDirTreeCtrl::OnItemexpanded(NMHDR* notice, LRESULT* result) {
  const auto& change = *reinterpret_cast<NMTREEVIEWA*>(notice);
  HTREEITEM item = change.itemNew.hItem;
  if (change.action == TVE_EXPAND) {
    read(item);
  } else {
    removeChildren(item);
    putPlaceholder(item);
  }
  *result = 0;
}

bool CDirTreeCtrl::hasPlaceholder(HTREEITEM item) const {
  HTREEITEM child = GetChildItem(item);
  return child && GetItemText(child).IsEmpty();
}

void CDirTreeCtrl::removeChildren(HTREEITEM item) {
  while (HTREEITEM child = GetChildItem(item)) DeleteItem(child);
}

void CDirTreeCtrl::read(HTREEITEM item) {
  removeChildren(item);
  DisplayPath(item, GetFullPath(item));
}

/// Not every opening is reported: a folder that was open already, or has been once, may need to be read here.
void CDirTreeCtrl::openAnew(HTREEITEM item) {
  const bool wasRead = !hasPlaceholder(item);
  Expand(item, TVE_EXPAND);
  if (wasRead || hasPlaceholder(item)) read(item);
}

void CDirTreeCtrl::TryToExpand(CPoint point) {
  GetParent()->ClientToScreen(&point);
  ScreenToClient(&point);
  HTREEITEM item = HitTest(point);
  if (item && hasPlaceholder(item)) openAnew(item);
}

// ---- paths ------------------------------------------------------------------------------------------------

CString CDirTreeCtrl::GetFullPath(HTREEITEM item) const {
  CString path = GetItemText(item);
  while ((item = GetParentItem(item))) path = GetItemText(item) + "\\" + path;
  return withoutEnd(path);
}

CString CDirTreeCtrl::GetSubPath(const char* path) {
  const CString whole = withoutEnd(path);
  return whole.Mid(whole.ReverseFind('\\') + 1);
}

bool CDirTreeCtrl::IsValidPath(const CString& path) const {
  for (HTREEITEM top = GetRootItem(); top; top = GetNextSiblingItem(top)) {
    const CString text = GetItemText(top);
    if (text.CompareNoCase(path.Left(text.GetLength())) == 0) return CFileName(path + "\\").IsFolder();
  }
  return false;
}

HTREEITEM CDirTreeCtrl::SearchSiblingItem(HTREEITEM first, const CString& text) const {
  while (first && GetItemText(first).CompareNoCase(text) != 0) first = GetNextSiblingItem(first);
  return first;
}

BOOL CDirTreeCtrl::SetSelPath(const char* path) {
  const CString whole = withoutEnd(path);
  if (!IsValidPath(whole)) return FALSE;
  HTREEITEM found = nullptr;
  for (int from = 0, end; from < whole.GetLength(); from = end + 1) {
    end = whole.Find('\\', from);
    if (end < 0) end = whole.GetLength();
    found = SearchSiblingItem(found ? GetChildItem(found) : GetRootItem(), whole.Mid(from, end - from));
    if (!found) return FALSE;
    openAnew(found);
  }
  return found && SelectItem(found);
}

// ---- dropped files ----------------------------------------------------------------------------------------

// A question serves messages, and the tree may go meanwhile: nothing of it is used then.
LRESULT CDirTreeCtrl::OnDropFiles(WPARAM wParam, LPARAM) {
  const HDROP drop = reinterpret_cast<HDROP>(wParam);
  CPoint point;
  UINT where = 0;
  HTREEITEM item = DragQueryPoint(drop, &point) ? HitTest(point, &where) : nullptr;
  const std::vector<CString> files = take(drop);
  if (!item || !(where & TVHT_ONITEMLABEL)) return 0;
  const CString folder = GetFullPath(item);
  for (const CString& file : files) copyInto(folder, file);
  return 0;
}

}  // namespace kiv
