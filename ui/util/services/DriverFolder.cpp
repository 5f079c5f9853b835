#include "ui/util/services/DriverFolder.h"

#include "ui/util/registry/CRegistry.h"

namespace kiv {

CString getDriverFolder(QnlProduct& product) {
  char system[MAX_PATH];
  GetSystemDirectoryA(system, sizeof system);
  if (CRegistry::GetOSPlatform() == CRegistry::kWin9xFamily) return CString(system) + "\\";
  return system + product.getText("IDO_WINNTPATH") +
         (CRegistry::GetOSVer() == CRegistry::kNt4 ? "2\\" : "3\\");
}

}  // namespace kiv
