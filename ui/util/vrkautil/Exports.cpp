#include "framework/base/Exception.h"
#include "ui/util/dialogs/DialogWindows.h"
#include "ui/util/links/CountryLanguage.h"
#include "ui/util/services/Help.h"
#include "ui/util/services/QnlMessageBox.h"

using kiv::guard;

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID) {
  if (reason == DLL_PROCESS_ATTACH) DisableThreadLibraryCalls(module);
  return TRUE;
}

extern "C" {

__declspec(dllexport) int Get32CountryLanguage(char* locale, char* language) {
  return guard([&] { return kiv::Get32CountryLanguage(locale, language); });
}

__declspec(dllexport) int QnlMessageBox(HWND owner, const char* text, const char* caption, UINT type) {
  return guard([&] { return kiv::QnlMessageBox(owner, text, caption, type); });
}

/// This product never stands in the way of a device's installation.
__declspec(dllexport) int IsDeviceInstallInProgress() {
  return FALSE;
}

__declspec(dllexport) BOOL FindDlgWindow(kiv::UserDataHeader* wanted) {
  BOOL found = FALSE;
  guard([&] { found = kiv::FindDlgWindow(wanted); });
  return found;
}

__declspec(dllexport) BOOL SetUserDefinedData(HWND window, const char* text) {
  BOOL kept = FALSE;
  guard([&] { kept = kiv::SetUserDefinedData(window, text); });
  return kept;
}

__declspec(dllexport) void GetDecimalLangID(const char* hexadecimal, char* decimal) {
  guard([&] { kiv::GetDecimalLangID(hexadecimal, decimal); });
}

__declspec(dllexport) void QnlWinHelp(HWND owner, const char* file, UINT command, DWORD_PTR topic,
                                      const char* windowSuffix) {
  guard([&] { kiv::QnlWinHelp(owner, file, command, topic, windowSuffix); });
}

__declspec(dllexport) void QnlZunoWinHelp(HWND owner, const char* file, UINT command, DWORD_PTR topic,
                                          const char* windowSuffix, const char* serialNumber) {
  guard([&] { kiv::QnlZunoWinHelp(owner, file, command, topic, windowSuffix, serialNumber); });
}

__declspec(dllexport) void ZunoWinHelp(HWND owner, const char* file, UINT command, DWORD_PTR data,
                                       const char* serialNumber) {
  guard([&] { kiv::ZunoWinHelp(owner, file, command, data, serialNumber); });
}

}  // extern "C"
