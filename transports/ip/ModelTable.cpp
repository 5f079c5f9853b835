#include "transports/ip/ModelTable.h"

#include "framework/base/Exception.h"
#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {

ModelTable::ModelTable() {
  addProducts("Software\\Quenlor\\Rud\\Local\\");
  guard([this] { addProducts(Localize::getInstance().getRootPath() + "Local\\"); });
}

void ModelTable::addProducts(const std::string& path) {
  if (!registryKeyExists(path, HKEY_LOCAL_MACHINE)) return;
  std::vector<std::string> products;
  guard([&] { RegistryKey(path).getChildrenNames(products, SIZE_MAX); });
  for (const std::string& product : products)
    guard([&] {
      RegistryKey runtime(path + product + "\\Runtime");
      DWORD id = 0;
      std::string name;
      runtime.getValue("DefaultModelId", id);
      runtime.getValue("DefaultModelName", name);
      if (id != 0 && !name.empty()) models_.set(id, name);
    });
}

}  // namespace kiv
