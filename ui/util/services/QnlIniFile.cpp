#include "ui/util/services/QnlIniFile.h"

#include "ui/util/options/QnlProduct.h"

namespace kiv {

QnlIniFile::QnlIniFile() : default_(QnlProduct().getText("IDO_DEFAULTSTRING")) {}

CString QnlIniFile::ReadINI(const CString& file, const CString& key, const CString& section) {
  if (GetFileAttributesA(file) == INVALID_FILE_ATTRIBUTES) return {};
  char text[256];
  GetPrivateProfileStringA(section, key, default_, text, sizeof text, file);
  return text;
}

CString QnlIniFile::ReadINI(const CString& file, const CString& key, const CString& section,
                            const CString& secondKey) {
  CString value = ReadINI(file, key, section);
  return value == default_ ? ReadINI(file, secondKey, section) : value;
}

BOOL QnlIniFile::WriteINI(const CString& file, const CString& section, const CString& key,
                          const CString& value) {
  if (WritePrivateProfileStringA(section, key, value, file)) return TRUE;
  const DWORD code = GetLastError();
  spy_.OutputData("GetLastError() Return Code (WriteINI)");
  spy_.OutputData(code);
  return FALSE;
}

}  // namespace kiv
