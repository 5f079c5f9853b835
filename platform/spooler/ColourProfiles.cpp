#include "platform/base/LastError.h"
#include "platform/include/icm.h"
#include "platform/spooler/PrintKey.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

constexpr char kFolder[] = "C:\\WINDOWS\\system32\\spool\\drivers\\color\\";
constexpr char kOwnProfile[] = "srgb color space profile.icm";  // every computer knows it without a file
constexpr char kValue[] = "Color Profiles";

}  // namespace

BOOL WINAPI AssociateColorProfileWithDeviceA(LPCSTR machine, LPCSTR profile, LPCSTR device) {
  if (machine || !profile || !device) return fail(ERROR_INVALID_PARAMETER);
  const std::string path = profile, name = foldCase(path.substr(path.rfind('\\') + 1));
  if (name != kOwnProfile && GetFileAttributesA((kFolder + name).c_str()) != FILE_ATTRIBUTE_NORMAL)
    return fail(ERROR_PROFILE_NOT_FOUND);
  const PrinterSettings printer = findPrinter(device);
  if (!printer) return fail(ERROR_INVALID_PRINTER_NAME);
  // Texts, each with its end, and an empty one behind the last.
  std::string all = MachineKey(printerPath(printer.name)).bytes(kValue, REG_MULTI_SZ);
  if (all.empty()) all = '\0';
  if (('\0' + all).find('\0' + name + '\0') != all.npos) return TRUE;
  all.insert(all.size() - 1, name + '\0');
  const DWORD code = MachineKey::create(printerPath(printer.name)).set(kValue, REG_MULTI_SZ, all).code();
  return code ? fail(code) : TRUE;
}
