#include "ui/util/services/Help.h"

#include <string>

#include "ui/util/services/ActivityTracker.h"
#include "ui/util/services/startProgram.h"

namespace kiv {
namespace {

void countHelp(const char* serialNumber) {
  ActivityTracker().WriteData(0x6015, serialNumber);
}

}  // namespace

/// The program takes the rest of its line for the file, so nothing is quoted.
bool startHelpProgram(const std::string& file, DWORD_PTR topic) {
  char folder[MAX_PATH];
  GetWindowsDirectoryA(folder, sizeof folder);
  return startProgram(std::string(folder) + "\\winhlp32.exe -n" + std::to_string(topic) + " -wmain2 " +
                      file) == ERROR_SUCCESS;
}

void QnlWinHelp(HWND owner, const char* file, UINT command, DWORD_PTR topic, const char* windowSuffix) {
  if (!startHelpProgram(file, topic))
    WinHelpA(owner, (std::string(file) + windowSuffix).c_str(), command, topic);
}

void QnlZunoWinHelp(HWND owner, const char* file, UINT command, DWORD_PTR topic, const char*,
                    const char* serialNumber) {
  if (startHelpProgram(file, topic))
    countHelp(serialNumber);
  else
    ZunoWinHelp(owner, file, command, topic, serialNumber);
}

void ZunoWinHelp(HWND owner, const char* file, UINT command, DWORD_PTR data, const char* serialNumber) {
  WinHelpA(owner, file, command, data);
  countHelp(serialNumber);
}

}  // namespace kiv
