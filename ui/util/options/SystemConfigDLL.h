#pragma once
#include <afxwin.h>

#include "driver/settings/ConfigLibrary.h"

namespace kiv {

/// The computer's own configuration for windows; the library is asked for the size of an item first.
class SystemConfigDLL : public CObject {
public:
  // The answers to whatever goes wrong; the other argument is then as it was.
  static constexpr DWORD kFailure = 0xFFFFFFFF;
  static constexpr char kFailureText[] = "ERROR_SYSCONFIGDLL_FAILURE";

  SystemConfigDLL() = default;
  explicit SystemConfigDLL(const CString& fileName) { Initialize(fileName); }

  /// Loads it by the system's search order. TRUE also when another one is loaded already, which stays.
  BOOL Initialize(const CString& fileName);
  DWORD GetItemData(DWORD item, DWORD& value);
  /// Up to 256 characters.
  CString GetItemData(DWORD item, CString& value);

private:
  bool read(DWORD item, void* first, void* buffer, DWORD room);

  ConfigLibrary library_;
  DWORD size_ = 0;
};

}  // namespace kiv
