#include "ui/util/shell/CFileName.h"

#include <fileapi.h>
#include <shellapi.h>

#include <algorithm>

namespace kiv {

void CFileName::SetFileName(const CString& name) {
  name_ = name;
  const int drive = name.GetLength() > 1 && name[1] == ':' ? 2 : 0;
  const int title = std::max({drive, name.ReverseFind('\\') + 1, name.ReverseFind('/') + 1});
  const int dot = name.ReverseFind('.'), extension = dot < title ? name.GetLength() : dot;
  drive_ = name.Left(drive);
  folder_ = name.Mid(drive, title - drive);
  title_ = name.Mid(title, extension - title);
  extension_ = name.Mid(extension);
}

CString CFileName::GetDescription() const {
  SHFILEINFOA file{};
  SHGetFileInfoA(name_, 0, &file, sizeof file, SHGFI_TYPENAME);
  return file.szTypeName;
}

BOOL CFileName::IsFolder() const {
  const DWORD attributes = GetFileAttributesA(name_);
  return attributes != INVALID_FILE_ATTRIBUTES && (attributes & FILE_ATTRIBUTE_DIRECTORY) != 0;
}

// A search finds no root of a drive.
bool CFileName::Exist() const {
  if (name_.GetLength() == 3 && !drive_.IsEmpty()) return IsFolder();
  const bool endsInFolder = name_.Right(1) == "\\";
  return CFileFind().FindFile(endsInFolder ? name_.Left(name_.GetLength() - 1) : name_) != FALSE;
}

int CFileName::RemoveDirectoryA(CString& name) {
  const int last = name.ReverseFind('\\');
  if (last < 0 || last + 1 == name.GetLength()) return FALSE;
  name = name.Mid(last + 1);
  return TRUE;
}

int CFileName::ConvertToUserTempPath(CString& name) {
  char folder[MAX_PATH];
  const DWORD length = GetTempPathA(sizeof folder, folder);
  if (length == 0 || length >= sizeof folder) return 0;
  RemoveDirectoryA(name);
  name = folder + name;
  return static_cast<int>(length);
}

}  // namespace kiv
