#include "ui/prefs/window/PrinterNumbers.h"

#include "ui/util/registry/RegistryValues.h"

namespace kiv {

bool PrinterNumbers::open(const char* subKey) try {
  DWORD disposition = 0;
  key_.Create(disposition, nullptr, subKey, 0, KEY_ALL_ACCESS, nullptr);
  return true;
} catch (CRegistryException* refusal) {
  refusal->Delete();
  return false;
}

std::optional<LONG> PrinterNumbers::readOrStore(const char* subKey, const char* name, LONG otherwise) {
  if (open(subKey))
    if (auto value = readNumber(key_, name)) return static_cast<LONG>(*value);
  store(subKey, name, otherwise);
  return {};
}

void PrinterNumbers::store(const char* subKey, const char* name, LONG value) {
  if (!open(subKey)) return;
  try {
    writeNumber(key_, name, static_cast<DWORD>(value));
  } catch (CRegistryException* refusal) {
    refusal->Delete();
  }
}

}  // namespace kiv
