#pragma once
// The dialogs that all programs share, as objects.

#include "../afxwin/dialog.h"
#include "../commdlg.h"

class AFX_CLASS CCommonDialog : public CDialog {
  DECLARE_DYNAMIC(CCommonDialog)
public:
  explicit CCommonDialog(CWnd* parent) { m_pParentWnd = parent; }
};

/// Asks for a file to open or to save.
class AFX_CLASS CFileDialog : public CCommonDialog {
  DECLARE_DYNAMIC(CFileDialog)
public:
  /// Filters are pairs of text and pattern: "Lists (*.lst)|*.lst|All Files (*.*)|*.*||". The extension is added to
  /// names without one; it may begin with its dot.
  explicit CFileDialog(BOOL open, LPCSTR extension = nullptr, LPCSTR name = nullptr,
                       DWORD flags = OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT, LPCSTR filter = nullptr,
                       CWnd* parent = nullptr, DWORD size = 0);

  /// IDOK or IDCANCEL.
  INT_PTR DoModal() override;

  // Of the chosen file.

  CString GetPathName() const { return file_; }
  CString GetFileName() const;
  /// The name without its extension, and the extension without its dot.
  CString GetFileTitle() const;
  CString GetFileExt() const;

  /// For a title, a first folder, and so on.
  OPENFILENAMEA m_ofn{};

private:
  const BOOL open_;
  CString extension_, filter_;
  char file_[MAX_PATH] = "";
};
