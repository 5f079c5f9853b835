#pragma once
// Files, and looking for them.

#include <memory>

#include "exceptions.h"

class AFX_CLASS CFile : public CObject {
  DECLARE_DYNAMIC(CFile)
public:
  enum OpenFlags : UINT {
    modeRead = 0,
    modeWrite = 1,
    modeReadWrite = 2,
    shareCompat = 0,
    shareExclusive = 0x10,
    shareDenyWrite = 0x20,
    shareDenyRead = 0x30,
    shareDenyNone = 0x40,
    modeCreate = 0x1000,      // and makes an old one empty
    modeNoTruncate = 0x2000,  // but not with this
    typeText = 0x4000,        // without meaning here
    typeBinary = 0x8000,
  };
  enum SeekPosition { begin = 0, current = 1, end = 2 };

  CFile() = default;
  /// Throws CFileException, as all do that answer nothing else.
  CFile(LPCSTR name, UINT flags);
  ~CFile() override;

  /// FALSE when it fails; the exception, if given, is filled and not thrown.
  virtual BOOL Open(LPCSTR name, UINT flags, CFileException* exception = nullptr);
  virtual void Close();

  /// Fewer bytes only at the end of the file.
  virtual UINT Read(void* buffer, UINT size);
  virtual void Write(const void* data, UINT size);
  virtual void Flush() {}

  virtual ULONGLONG Seek(LONGLONG offset, UINT from);
  void SeekToBegin() { Seek(0, begin); }
  ULONGLONG SeekToEnd() { return Seek(0, end); }
  virtual ULONGLONG GetPosition() const;
  virtual ULONGLONG GetLength() const;
  virtual CString GetFilePath() const { return m_strFileName; }
  virtual CString GetFileName() const;

  static void Remove(LPCSTR name);
  static void Rename(LPCSTR from, LPCSTR to);

  HANDLE m_hFile = INVALID_HANDLE_VALUE;

protected:
  CString m_strFileName;
};

/// `for (BOOL more = finder.FindFile("C:\\*.ini"); more;) { more = finder.FindNextFile(); ... finder.GetFileName() }`
class AFX_CLASS CFileFind : public CObject {
  DECLARE_DYNAMIC(CFileFind)
public:
  CFileFind();
  ~CFileFind() override;

  /// With "*" and "?" in the name; null looks for all. FALSE when there is none.
  virtual BOOL FindFile(LPCSTR name = nullptr, DWORD unused = 0);
  /// Goes on to the next one, or first to the first. FALSE when that was the last.
  virtual BOOL FindNextFile();
  void Close();

  // Of the one that FindNextFile went to.

  virtual CString GetFileName() const;
  virtual CString GetFilePath() const;
  virtual ULONGLONG GetLength() const;
  BOOL IsDirectory() const;
  /// "." or "..".
  virtual BOOL IsDots() const;

private:
  struct Search;
  std::unique_ptr<Search> search_;
};
