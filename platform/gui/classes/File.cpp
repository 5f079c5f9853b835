/*
 * Wraps file handles and directory searches. CFile owns one handle, and its operations throw a
 * CFileException pointer with the system's error code and the file name; Open instead returns
 * FALSE and fills the exception it is given. CFileFind reads one entry ahead, so that each step
 * can tell whether another one follows.
 */
#include "platform/include/afxwin/file.h"

#include <algorithm>
#include <utility>

IMPLEMENT_DYNAMIC(CFile, CObject)
IMPLEMENT_DYNAMIC(CFileFind, CObject)

namespace {

[[noreturn]] void fail(LPCSTR file) {
  // Read before anything else, since later system calls could replace the code.
  auto code = static_cast<LONG>(GetLastError());
  AfxThrowFileException(CFileException::OsErrorToException(code), code, file);
}

CString nameIn(const CString& path) {
  // Takes what follows the last slash of either kind: in "C:\office.lst" it is at 2, so the name
  // starts at 3. Without one, -1 + 1 = 0 keeps the whole text.
  return path.Mid(std::max(path.ReverseFind('\\'), path.ReverseFind('/')) + 1);
}

}  // namespace

CFile::CFile(LPCSTR name, UINT flags) {
  CFileException failure;
  if (!Open(name, flags, &failure)) AfxThrowFileException(failure.m_cause, failure.m_lOsError, name);
}
CFile::~CFile() {
  if (m_hFile != INVALID_HANDLE_VALUE) CloseHandle(m_hFile);
}

BOOL CFile::Open(LPCSTR name, UINT flags, CFileException* exception) {
  // Indexed by the two lowest bits of the flags; the last entry lets the value 3 read only.
  constexpr DWORD kAccess[] = {GENERIC_READ, GENERIC_WRITE, GENERIC_READ | GENERIC_WRITE, GENERIC_READ};
  DWORD disposition = !(flags & modeCreate)    ? OPEN_EXISTING
                      : flags & modeNoTruncate ? OPEN_ALWAYS
                                               : CREATE_ALWAYS;
  // An object can be opened again, and the earlier handle would be lost otherwise.
  if (m_hFile != INVALID_HANDLE_VALUE) Close();
  m_hFile = CreateFileA(name, kAccess[flags & 3], FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr, disposition,
                        FILE_ATTRIBUTE_NORMAL, nullptr);
  if (m_hFile != INVALID_HANDLE_VALUE) return m_strFileName = name, TRUE;
  if (exception) {
    exception->m_lOsError = static_cast<LONG>(GetLastError());
    exception->m_cause = CFileException::OsErrorToException(exception->m_lOsError);
    exception->m_strFileName = name;
  }
  return FALSE;
}

void CFile::Close() {
  // The member is reset, so that the destructor does not close the same handle again.
  CloseHandle(std::exchange(m_hFile, INVALID_HANDLE_VALUE));
  m_strFileName.Empty();
}

UINT CFile::Read(void* buffer, UINT size) {
  DWORD done = 0;
  if (!ReadFile(m_hFile, buffer, size, &done, nullptr)) fail(m_strFileName);
  return done;
}
void CFile::Write(const void* data, UINT size) {
  DWORD done = 0;
  if (!WriteFile(m_hFile, data, size, &done, nullptr)) fail(m_strFileName);
  // A write that succeeds but stores less than asked counts as a full disk.
  if (done < size) AfxThrowFileException(CFileException::diskFull, ERROR_DISK_FULL, m_strFileName);
}

ULONGLONG CFile::Seek(LONGLONG offset, UINT from) {
  LONG high = static_cast<LONG>(offset >> 32);
  // The lowest half of a valid position may equal INVALID_SET_FILE_POINTER, as in 0x1FFFFFFFF.
  // Only the error code tells this from a failure, so it is cleared first.
  SetLastError(ERROR_SUCCESS);
  DWORD low = SetFilePointer(m_hFile, static_cast<LONG>(offset), &high, from);
  if (low == INVALID_SET_FILE_POINTER && GetLastError() != ERROR_SUCCESS) fail(m_strFileName);
  return ULONGLONG{static_cast<DWORD>(high)} << 32 | low;
}
ULONGLONG CFile::GetPosition() const {
  return const_cast<CFile*>(this)->Seek(0, current);
}
ULONGLONG CFile::GetLength() const {
  auto& file = const_cast<CFile&>(*this);
  // Finding the length moves the file pointer to the end, so the position is taken first and
  // restored afterwards.
  ULONGLONG position = file.GetPosition(), length = file.SeekToEnd();
  file.Seek(static_cast<LONGLONG>(position), begin);
  return length;
}
CString CFile::GetFileName() const {
  return nameIn(m_strFileName);
}

void CFile::Remove(LPCSTR name) {
  if (!DeleteFileA(name)) fail(name);
}
void CFile::Rename(LPCSTR from, LPCSTR to) {
  if (!MoveFileA(from, to)) fail(from);
}

struct CFileFind::Search {
  CString folder;  // with its last backslash
  HANDLE handle = INVALID_HANDLE_VALUE;
  WIN32_FIND_DATAA current{}, next{};

  ~Search() { FindClose(handle); }
};

CFileFind::CFileFind() = default;
CFileFind::~CFileFind() = default;

// Fetches the first entry into next only; FindNextFile has to be called before the getters
// describe it. A failed search also drops the previous one.
BOOL CFileFind::FindFile(LPCSTR name, DWORD) {
  CString pattern = name ? name : "*.*";
  auto search = std::make_unique<Search>();
  search->folder = pattern.Left(pattern.GetLength() - nameIn(pattern).GetLength());
  search->handle = FindFirstFileA(pattern, &search->next);
  bool found = search->handle != INVALID_HANDLE_VALUE;
  search_ = found ? std::move(search) : nullptr;
  return found;
}

BOOL CFileFind::FindNextFile() {
  if (!search_) return FALSE;
  search_->current = search_->next;
  // Tells whether another entry follows the current one. With two files the second call returns
  // FALSE while the second file is current, so a loop has to use the entry before it stops.
  return FindNextFileA(search_->handle, &search_->next);
}

void CFileFind::Close() {
  search_ = nullptr;
}

CString CFileFind::GetFileName() const {
  return search_ ? search_->current.cFileName : "";
}
CString CFileFind::GetFilePath() const {
  return search_ ? search_->folder + search_->current.cFileName : CString();
}
ULONGLONG CFileFind::GetLength() const {
  return search_ ? ULONGLONG{search_->current.nFileSizeHigh} << 32 | search_->current.nFileSizeLow : 0;
}
BOOL CFileFind::IsDirectory() const {
  return search_ && (search_->current.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY) != 0;
}
BOOL CFileFind::IsDots() const {
  return IsDirectory() && (GetFileName() == "." || GetFileName() == "..");
}
