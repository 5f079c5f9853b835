// Who sits at the computer.

#include <algorithm>
#include <memory>

#include "platform/base/Root.h"
#include "platform/include/userenv.h"
#include "platform/include/winbase.h"
#include "platform/include/wtsapi32.h"
#include "platform/security/Accounts.h"
#include "platform/text/CodePage.h"

using namespace platform;

DWORD WINAPI WTSGetActiveConsoleSessionId() {
  return 0;
}

BOOL WINAPI WTSQueryUserToken(ULONG session, PHANDLE token) {
  if (session != WTSGetActiveConsoleSessionId() || !token) return fail(ERROR_INVALID_PARAMETER);
  if (computerSetting("console", "") == "nobody") return fail(ERROR_NO_TOKEN);
  *token = publish(std::make_shared<Token>());
  return *token != nullptr;
}

BOOL WINAPI CreateEnvironmentBlock(LPVOID* environment, HANDLE token, BOOL) {
  if (!environment) return fail(ERROR_INVALID_PARAMETER);
  if (!platform::find<Token>(token)) return FALSE;
  char folder[MAX_PATH];
  GetWindowsDirectoryA(folder, sizeof folder);
  const std::u16string variables = toUtf16(std::string("SystemRoot=") + folder) + u'\0' + u'\0';
  auto block = std::make_unique<WCHAR[]>(variables.size());
  std::ranges::copy(variables, block.get());
  *environment = block.release();
  return TRUE;
}

BOOL WINAPI DestroyEnvironmentBlock(LPVOID environment) {
  const std::unique_ptr<WCHAR[]> block(static_cast<WCHAR*>(environment));
  return TRUE;
}
