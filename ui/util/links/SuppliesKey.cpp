/*
 * Reads and writes texts in the registry key of one printer model. Failures that arrive as
 * exceptions end here, so callers go on as if nothing were stored.
 */
#include "ui/util/links/SuppliesKey.h"

#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {
namespace {

constexpr char kAllModels[] = "SOFTWARE\\VORN\\SUPPLIES";

}  // namespace

SuppliesKey::SuppliesKey(QnlProduct& product)
    : path_(std::string(kAllModels) + '\\' + product.getText("IDO_PRINTER_MODEL").GetString()) {}

// A missing key, a missing value and an empty text look the same to the caller.
CString SuppliesKey::read(const CString& name) const try {
  std::string text;
  RegistryKey(path_).getValue(name.GetString(), text);
  return text.c_str();
} catch (const Exception&) {
  return "";
}

void SuppliesKey::write(const CString& name, const CString& text) const try {
  // Only the model's own key is for everybody.
  if (!registryKeyExists(path_, HKEY_LOCAL_MACHINE)) RegistryKey::secured(kAllModels);
  // The parent must come before this: Windows makes missing parents together with a key.
  const RegistryKey key(path_, true);
  // Other programs know the text without its NUL.
  RegSetValueExA(key.getHandle(), name, 0, REG_SZ, reinterpret_cast<const BYTE*>(text.GetString()),
                 static_cast<DWORD>(text.GetLength()));
} catch (const Exception&) {
}

}  // namespace kiv
