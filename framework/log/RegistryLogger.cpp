#include "framework/log/RegistryLogger.h"

#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {
namespace {

constexpr char kSubKey[] = "Logger";
constexpr char kStartLog[] = "startLog";
constexpr DWORD kStartLogAge = 10000;

}  // namespace

RegistryLogger::RegistryLogger() : BasicLogger(Localize::getInstance().getLocalId() + ".log") {}

// Not in the base: a plain logger, for failures that have to be told, writes on when the module's is off.
void RegistryLogger::writeLine(const LogCategory& category, DWORD level, const char* text) {
  if (!isDisabled()) BasicLogger::writeLine(category, level, text);
}

void RegistryLogger::getSetting(const std::string& name, DWORD& value, DWORD otherwise) {
  if (name == kStartLog) {
    getStartLog(value);
  } else if (!settings_.getLong(kSubKey, name, value, kProductKey) && isProductInstalled()) {
    settings_.getLongDefault(kSubKey, name, value, otherwise, kProductKey);
  }
}

void RegistryLogger::getStartLog(DWORD& value) {
  // Most lines are off, and many threads ask at once: that answer needs no registry.
  CachedRegistryLong* startLog = startLog_.find();
  if (startLog && startLog->peek(kStartLogAge) == 0u) {
    value = 0;
  } else if (isProductInstalled()) {
    value = startLog_.get([] { return new CachedRegistryLong(kSubKey, kStartLog, 0, kProductKey); })
                .get(kStartLogAge);
  }
}

// Asked before each read that creates what is missing: a module that is still loaded after its product was
// uninstalled would bring the product's key back, and the brand's shared keys would never be removed.
bool RegistryLogger::isProductInstalled() const {
  return registryKeyExists(settings_.keyPath(kProductKey), HKEY_LOCAL_MACHINE);
}

}  // namespace kiv
