#pragma once
// Exceptions. They are thrown as pointers: `catch (CException* exception) { exception->Delete(); }`. A module may throw
// what another one catches, by its own type or by a base.

#include "../winuser/dialogs.h"
#include "text.h"

class AFX_CLASS CException : public CObject {
  DECLARE_DYNAMIC(CException)
public:
  /// FALSE for one that is not on the heap.
  explicit CException(BOOL autoDelete = TRUE) : isOnHeap_(autoDelete) {}
  void Delete();

  /// What a person can be told, cut to `size`; FALSE when there is nothing to tell.
  virtual BOOL GetErrorMessage(LPSTR text, UINT size, UINT* helpContext = nullptr) const;
  /// In a message box; answers the button.
  virtual int ReportError(UINT type = MB_OK, UINT id = 0);

private:
  BOOL isOnHeap_;
};

/// The user has been told already, or shall not be.
class AFX_CLASS CUserException : public CException {
  DECLARE_DYNAMIC(CUserException)
};

/// A resource is missing, or a window or object cannot be made.
class AFX_CLASS CResourceException : public CException {
  DECLARE_DYNAMIC(CResourceException)
public:
  BOOL GetErrorMessage(LPSTR text, UINT size, UINT* helpContext = nullptr) const override;
};

class AFX_CLASS CFileException : public CException {
  DECLARE_DYNAMIC(CFileException)
public:
  enum {
    none = 0,
    genericException = 1,
    fileNotFound = 2,
    badPath = 3,
    accessDenied = 5,
    diskFull = 13,
    endOfFile = 14,
  };

  explicit CFileException(int cause = none, LONG osError = -1, LPCSTR file = nullptr)
      : m_cause(cause), m_lOsError(osError), m_strFileName(file) {}
  static int OsErrorToException(LONG osError);
  BOOL GetErrorMessage(LPSTR text, UINT size, UINT* helpContext = nullptr) const override;

  int m_cause;
  LONG m_lOsError;
  CString m_strFileName;
};

[[noreturn]] AFX_CLASS void AfxThrowUserException();
[[noreturn]] AFX_CLASS void AfxThrowResourceException();
[[noreturn]] AFX_CLASS void AfxThrowFileException(int cause, LONG osError = -1, LPCSTR file = nullptr);
