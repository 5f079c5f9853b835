/*
 * Starts the Windows help program on one topic of the driver's help file. On the version called
 * kXP it gets the token and environment of whoever is logged on at the console; on others it is a
 * detached process of the caller. When this reports failure, WinHelpA opens the topic for the
 * given owner window.
 */
#include "driver/render/HelpTopic.h"

#include <processthreadsapi.h>
#include <userenv.h>
#include <winuser.h>
#include <wtsapi32.h>

#include <memory>
#include <string>

#include "driver/settings/DriverFiles.h"
#include "framework/base/Handle.h"
#include "framework/base/OsVersion.h"
#include "framework/base/StringBuilder.h"
#include "framework/libraries/OutsideLibrary.h"

namespace kiv {
namespace {

/// None when nobody has logged on. Not every system has these two functions.
Handle findConsoleUser() {
  const OutsideLibrary system("kernel32.dll"), sessions("wtsapi32.dll");
  // Both are looked up at run time, as a direct import would keep the driver from loading on a
  // system without them. Without the first, session 0 is asked; without the second, there is
  // nobody.
  auto* getSession = system.find<decltype(WTSGetActiveConsoleSessionId)>("WTSGetActiveConsoleSessionId");
  auto* getToken = sessions.find<decltype(WTSQueryUserToken)>("WTSQueryUserToken");
  HANDLE token = nullptr;
  return Handle(getToken && getToken(getSession ? getSession() : 0, &token) ? token : nullptr);
}

// Only the handles go; the program runs on by itself.
void close(const PROCESS_INFORMATION& started) {
  CloseHandle(started.hThread);
  CloseHandle(started.hProcess);
}

/// False when there is nobody, or the program does not start.
bool startForConsoleUser(const std::string& commandLine) {
  const Handle user = findConsoleUser();
  if (!user) return false;
  void* variables = nullptr;
  if (!CreateEnvironmentBlock(&variables, user.get(), FALSE)) return true;
  const std::unique_ptr<void, decltype(&DestroyEnvironmentBlock)> owner(variables, &DestroyEnvironmentBlock);
  // CreateProcessAsUserW may write into its command line, so it gets a buffer of its own.
  // CREATE_UNICODE_ENVIRONMENT is needed below because CreateEnvironmentBlock makes a Unicode
  // block.
  std::u16string line = toWideString(commandLine);
  STARTUPINFOW startup{};
  startup.cb = sizeof startup;
  PROCESS_INFORMATION started;
  if (!CreateProcessAsUserW(user.get(), nullptr, line.data(), nullptr, nullptr, FALSE,
                            CREATE_UNICODE_ENVIRONMENT, variables, nullptr, &startup, &started))
    return false;
  close(started);
  return true;
}

bool startDetached(std::string commandLine) {
  STARTUPINFOA startup{};
  startup.cb = sizeof startup;
  PROCESS_INFORMATION started;
  if (!CreateProcessA(nullptr, commandLine.data(), nullptr, nullptr, FALSE, DETACHED_PROCESS, nullptr,
                      nullptr, &startup, &started))
    return false;
  close(started);
  return true;
}

}  // namespace

void showHelpTopic(HWND owner, int topic) {
  constexpr int kXP = 6;  // the first system that keeps its services and its users apart
  const std::string file = DriverFiles::own().path("NOTE.HLP");
  char folder[MAX_PATH];
  GetWindowsDirectoryA(folder, sizeof folder);
  const std::string commandLine =
      std::string(folder) + "\\winhlp32.exe -n" + std::to_string(topic) + " -wmain2 " + file;
  const bool isShown = OsVersion::getInstance().getVersion() == kXP ? startForConsoleUser(commandLine)
                                                                    : startDetached(commandLine);
  if (!isShown) WinHelpA(owner, file.c_str(), HELP_CONTEXT, static_cast<DWORD>(topic));
}

}  // namespace kiv
