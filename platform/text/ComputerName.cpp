#include "platform/text/ComputerName.h"

#include <unistd.h>

#include <algorithm>

#include "platform/base/LastError.h"
#include "platform/base/Root.h"
#include "platform/text/CodePage.h"

using namespace platform;

static std::string machineName() {
  char name[256] = "";
  gethostname(name, sizeof(name) - 1);
  return std::string(name, std::find(name, name + sizeof(name) - 1, '.')).c_str();
}

std::string platform::computerName() {
  return fromUtf8(computerSetting("name", machineName()));
}

BOOL WINAPI GetComputerNameA(LPSTR buffer, LPDWORD size) {
  if (!buffer || !size) return fail(ERROR_INVALID_PARAMETER);
  std::string name = computerName().substr(0, MAX_COMPUTERNAME_LENGTH);
  auto length = static_cast<DWORD>(name.size());
  if (*size <= length) {
    *size = length + 1;
    return fail(ERROR_BUFFER_OVERFLOW);
  }
  buffer[name.copy(buffer, length)] = '\0';
  *size = length;
  return TRUE;
}
