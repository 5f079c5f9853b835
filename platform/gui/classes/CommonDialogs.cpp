#include <algorithm>
#include <cstring>

#include "platform/include/afxdlgs/common.h"

IMPLEMENT_DYNAMIC(CCommonDialog, CDialog)
IMPLEMENT_DYNAMIC(CFileDialog, CCommonDialog)

CFileDialog::CFileDialog(BOOL open, LPCSTR extension, LPCSTR name, DWORD flags, LPCSTR filter, CWnd* parent,
                         DWORD)
    : CCommonDialog(parent), open_(open), extension_(extension), filter_(filter) {
  if (name) std::strncpy(file_, name, sizeof file_ - 1);
  m_ofn.lStructSize = sizeof m_ofn;
  m_ofn.Flags = flags;
}

INT_PTR CFileDialog::DoModal() {
  CString filter = filter_ + '|';  // its texts end in zeros, and the last one in two
  std::replace(filter.GetBuffer(), filter.GetBuffer() + filter.GetLength(), '|', '\0');
  CWnd* owner = GetSafeOwner(m_pParentWnd);
  m_ofn.hwndOwner = owner ? owner->m_hWnd : nullptr;
  m_ofn.lpstrFilter = filter_.IsEmpty() ? nullptr : filter.GetString();
  m_ofn.lpstrDefExt = extension_.IsEmpty() ? nullptr : extension_.GetString();
  m_ofn.lpstrFile = file_;
  m_ofn.nMaxFile = sizeof file_;
  BOOL chosen = open_ ? GetOpenFileNameA(&m_ofn) : GetSaveFileNameA(&m_ofn);
  m_ofn.lpstrFilter = nullptr;
  return chosen ? IDOK : IDCANCEL;
}

CString CFileDialog::GetFileName() const {
  CString path = file_;
  return path.Mid(path.ReverseFind('\\') + 1);
}
CString CFileDialog::GetFileTitle() const {
  CString name = GetFileName();
  int dot = name.ReverseFind('.');
  return dot < 0 ? name : name.Left(dot);
}
CString CFileDialog::GetFileExt() const {
  CString name = GetFileName();
  int dot = name.ReverseFind('.');
  return dot < 0 ? CString() : name.Mid(dot + 1);
}
