#pragma once
#include <afxwin.h>
#include <windows.h>

#include <map>
#include <string>

namespace kiv {

/// A refused registry call. The catcher deletes it by its Delete().
class CRegistryException : public CException {
  DECLARE_DYNAMIC(CRegistryException)
public:
  explicit CRegistryException(LONG result) : m_lResult(result) {}
  /// Nobody is told: callers know what to do without the key.
  int ReportError(UINT, UINT) override { return 0; }

  const LONG m_lResult;
};

/// One registry key. With the root 0 the sub-key is short, such as "TSA", and means the key of a printer, or of its
/// model:
///
///   CRegistry settings;
///   settings.SetFriendlyName("Office");
///   if (settings.Open(0, "WVT", 0, KEY_ALL_ACCESS)) settings.Read(...);
///
/// Where these keys lie is told in PrinterKeys.h. Used by one thread.
class CRegistry {
public:
  CRegistry() = default;
  CRegistry(HKEY root, const char* subKey, DWORD options, REGSAM access);
  CRegistry(const CRegistry&) = delete;
  CRegistry& operator=(const CRegistry&) = delete;

  // What is refused throws a CRegistryException, unless the comment says otherwise. Create and Open close the key that
  // was open before.

  /// A new key is open to everyone.
  virtual void Create(DWORD& disposition, HKEY root, const char* subKey, DWORD options, REGSAM access,
                      SECURITY_ATTRIBUTES* unused);
  /// FALSE when it is refused.
  virtual BOOL Open(HKEY root, const char* subKey, DWORD options, REGSAM access);
  /// Throws nothing.
  virtual void Close();
  virtual void Remove(const char* subKey);
  virtual void DeleteValue(const char* name);
  virtual void Write(const char* name, const BYTE* data, DWORD size, DWORD type);
  /// Also throws for a value that is missing (2) or does not fit (234).
  virtual void Read(BYTE* data, DWORD* size, DWORD* type, const char* name);
  /// The registry's code of the last call.
  virtual LONG GetLastError() const { return last_; }
  /// FALSE behind the last one.
  virtual BOOL EnumValue(DWORD index, char* name, DWORD* nameSize, DWORD* type, BYTE* data, DWORD* dataSize);
  virtual BOOL EnumKey(DWORD index, char* name, DWORD* nameSize, FILETIME* written, char* keyClass,
                       DWORD* classSize);

  // Files of keys, with all below them: KeyFile.h. What they hold replaces what was there.

  /// Into a new file.
  virtual void SaveKey(const char* file, SECURITY_ATTRIBUTES* security);
  virtual void RestoreKey(const char* file, DWORD unused);
  /// A new sub-key shows what the file holds, until this object unloads it and brings the file up to date.
  virtual void LoadKey(const char* subKey, const char* file);
  virtual void UnloadKey(const char* subKey);
  virtual ~CRegistry() { Close(); }

  enum Mode : DWORD { kPrinter = 1, kModel = 2 };
  void InitMode(DWORD mode) { mode_ = mode; }
  void SetFriendlyName(const CString& printer) { friendlyName_ = printer; }

  enum OSVersion {
    kUnknown = 0,
    kWin9xFamily = 1,  // these two only GetOSPlatform answers
    kNtFamily = 2,
    kWin32s = 3,
    kWin95 = 4,
    kWin98 = 5,
    kWinMe = 6,
    kNt4 = 7,  // or older
    kWin2000 = 8,
    kWinXp = 9,  // or later
  };
  static OSVersion GetOSVer();
  static OSVersion GetOSPlatform();

private:
  void check(LONG result);

  HKEY key_ = nullptr;
  LONG last_ = ERROR_SUCCESS;
  CString friendlyName_;
  DWORD mode_ = kPrinter;
  std::map<std::string, std::string> loaded_;  // sub-keys and their files
};

}  // namespace kiv
