#include "driver/settings/DriverFiles.h"

#include "framework/settings/Brand.h"

namespace kiv {

const DriverFiles& DriverFiles::own() {
  static const DriverFiles files = [] {
    HMODULE module = nullptr;
    GetModuleHandleExA(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS, reinterpret_cast<LPCSTR>(&own), &module);
    const std::string path = getModulePath(module);
    if (module) FreeLibrary(module);
    const size_t name = path.rfind('\\') + 1;
    return DriverFiles{path.substr(0, name), path.substr(name, 4), module};
  }();
  return files;
}

}  // namespace kiv
