/*
 * Turns failures into exceptions and exceptions into sentences for the user. The throwing
 * functions allocate the exception and throw a pointer, so whoever catches it has to call Delete.
 * ReportError asks the virtual GetErrorMessage for the text and shows it in a box. For files, a
 * system error is first reduced to a cause, and the cause then selects the sentence.
 */
#include "platform/include/afxwin/exceptions.h"

#include <algorithm>

#include "platform/include/winuser.h"

namespace {

// Cuts the sentence so that it fits with its terminating null: size 4 leaves "The" of "The disk".
// With size 0 nothing is written.
BOOL tell(const CString& sentence, LPSTR text, UINT size) {
  if (size == 0) return FALSE;
  CString cut = sentence.Left(static_cast<int>(size) - 1);
  std::copy_n(cut.GetString(), cut.GetLength() + 1, text);
  return TRUE;
}

}  // namespace

IMPLEMENT_DYNAMIC(CException, CObject)
IMPLEMENT_DYNAMIC(CUserException, CException)
IMPLEMENT_DYNAMIC(CResourceException, CException)
IMPLEMENT_DYNAMIC(CFileException, CException)

void CException::Delete() {
  // Exceptions may also be local variables, as in the constructor of CFile, and those must not be
  // deleted.
  if (isOnHeap_) delete this;
}

BOOL CException::GetErrorMessage(LPSTR text, UINT size, UINT* helpContext) const {
  if (size > 0) *text = 0;
  if (helpContext) *helpContext = 0;
  return FALSE;
}

int CException::ReportError(UINT type, UINT) {
  char text[512];
  // An exception without a sentence shows no box and gives 0.
  if (!GetErrorMessage(text, sizeof text)) return 0;
  return MessageBoxA(GetActiveWindow(), text, nullptr, type);
}

BOOL CResourceException::GetErrorMessage(LPSTR text, UINT size, UINT*) const {
  return tell("A required resource is not available.", text, size);
}

BOOL CFileException::GetErrorMessage(LPSTR text, UINT size, UINT*) const {
  CString file = m_strFileName.IsEmpty() ? CString("The file") : m_strFileName;
  switch (m_cause) {
    case fileNotFound:
      return tell(file + " was not found.", text, size);
    case badPath:
      return tell(file + " has a path that does not exist.", text, size);
    case accessDenied:
      return tell("Access to " + file + " was denied.", text, size);
    case diskFull:
      return tell("The disk is full while writing " + file + ".", text, size);
    case endOfFile:
      return tell(file + " ends too early.", text, size);
    default:
      return tell(file + " cannot be used.", text, size);
  }
}

int CFileException::OsErrorToException(LONG osError) {
  switch (static_cast<DWORD>(osError)) {
    case ERROR_SUCCESS:
      return none;
    case ERROR_FILE_NOT_FOUND:
      return fileNotFound;
    case ERROR_PATH_NOT_FOUND:
    case ERROR_INVALID_NAME:
      return badPath;
    case ERROR_ACCESS_DENIED:
      return accessDenied;
    case ERROR_DISK_FULL:
      return diskFull;
    // Codes without a cause of their own end up in the general sentence; the code itself stays in
    // the exception.
    default:
      return genericException;
  }
}

void AfxThrowUserException() {
  throw new CUserException;
}
void AfxThrowResourceException() {
  throw new CResourceException;
}
void AfxThrowFileException(int cause, LONG osError, LPCSTR file) {
  throw new CFileException(cause, osError, file);
}
