#pragma once
#include <afxcmn.h>

#include <vector>

namespace kiv {

/// The drives, or one folder, as a tree. A folder is read whenever it opens. Files dropped on a folder are copied into
/// it.
class CDirTreeCtrl : public CTreeCtrl {
public:
  /// Null or an empty root shows the drives. FALSE when it cannot be shown; see GetErrorText.
  BOOL DisplayTree(const char* root, BOOL showFiles);
  /// Opens the way to a folder and selects it. Below a root that is no drive nothing is found.
  BOOL SetSelPath(const char* path);

  CString GetFullPath(HTREEITEM item) const;
  /// The last part of a path.
  static CString GetSubPath(const char* path);

  /// Opens the closed folder at a point of the parent's client area: for who drags something over the tree.
  void TryToExpand(CPoint point);

  /// The last failure.
  const CString& GetErrorText() const { return error_; }

protected:
  DECLARE_MESSAGE_MAP()
  afx_msg int OnCreate(CREATESTRUCTA* creation);
  afx_msg LRESULT OnDropFiles(WPARAM drop, LPARAM);
  afx_msg void OnItemexpanded(NMHDR* notice, LRESULT* result);

private:
  bool GetSysImgList();
  BOOL DisplayDrives();
  void DisplayPath(HTREEITEM item, const CString& path);
  HTREEITEM AddItem(HTREEITEM parent, const CString& path);
  /// With what makes it one that can be opened, if there is something in it.
  void addFolder(HTREEITEM parent, const CString& path);
  bool FindSubDir(const CString& path) const;

  // A closed folder has one child without a text.

  void putPlaceholder(HTREEITEM item) { InsertItem("", item); }
  bool hasPlaceholder(HTREEITEM item) const;
  void removeChildren(HTREEITEM item);
  void read(HTREEITEM item);
  void openAnew(HTREEITEM item);

  bool IsValidPath(const CString& path) const;
  HTREEITEM SearchSiblingItem(HTREEITEM first, const CString& text) const;

  BOOL fail(const char* error) {
    error_ = error;
    return FALSE;
  }

  bool showsFiles_ = false;
  CString error_;
};

}  // namespace kiv
