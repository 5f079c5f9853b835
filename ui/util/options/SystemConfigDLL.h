#pragma once
#include <afxwin.h>

#include "framework/libraries/OutsideLibrary.h"

namespace kiv {

// What the configuration library answers.
constexpr int ERROR_CONFIG_SUCCESS = 0;
constexpr int ERROR_CONFIG_UNDEFINED_ITEM = -1;
constexpr int ERROR_CONFIG_OUT_OF_RANGE = -2;
constexpr int ERROR_CONFIG_INSUFFICIENT_BUFFER_SIZE = -3;

/// Its only export: says the size that the item needs (-3) when there is no buffer or a smaller one. Items with several
/// values have an index.
using GetConfigDataFunction = int(DWORD, DWORD item, DWORD index, void* buffer, DWORD* size);

/// The computer's own configuration, by numbered items; the library comes with the printer's driver and may be missing.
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

  OutsideLibrary library_;
  GetConfigDataFunction* getConfigData_ = nullptr;
  DWORD size_ = 0;
};

}  // namespace kiv
