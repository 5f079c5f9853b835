/*
 * Reads the switches for installations from an INI file in the system folder, once, when the
 * object is made.
 */
#include "ui/driver/setup/Options.h"

#include <windows.h>

#include "driver/settings/DriverFiles.h"

namespace kiv {

Options::Options() {
  char folder[MAX_PATH];
  GetSystemDirectoryA(folder, sizeof folder);
  const std::string path = std::string(folder) + '\\' + DriverFiles::own().prefix + "PLC.INI";
  isThere = GetFileAttributesA(path.c_str()) != INVALID_FILE_ATTRIBUTES;
  auto read = [&](const char* key, bool otherwise) {
    char text[8];
    GetPrivateProfileStringA("Options", key, "", text, sizeof text, path.c_str());
    // Only "1" and "0" decide. A missing file, a missing key or a text such as "yes" gives
    // `otherwise`, so DefaultPrinter is then true and MinimizeStatusInfo false.
    return std::string(text) == "1" || (std::string(text) != "0" && otherwise);
  };
  becomesDefault = read("DefaultPrinter", true);
  minimizesStatus = read("MinimizeStatusInfo", false);
  showsStatus = read("PostInstallDialogs", true);
  showsStatusWithoutTopic = read("DesktopIcon", true);
}

}  // namespace kiv
