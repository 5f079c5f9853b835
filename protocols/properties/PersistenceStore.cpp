#include "protocols/properties/PersistenceStore.h"

#include "framework/base/Lowercase.h"
#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

/// Without the mutex an operation still reads and writes whole entries; only what two programs change in the same
/// moment can get lost.
struct StoreLock : OpenLock {
  explicit StoreLock(OpenMutex& mutex) : OpenLock(mutex) {
    if (hasGivenUp())
      log(category::kShared, kLogError,
          "PersistenceStore: a program keeps the mutex of the stores, going on without it");
  }
};

}  // namespace

int PersistenceStore::setEntry(const std::string& store, DWORD handle, const std::string& text) {
  return changeEntry(store, handle, [&](auto&) { return text; });
}

int PersistenceStore::changeEntry(const std::string& store, DWORD handle,
                                  const std::function<std::string(const std::string&)>& change) {
  StoreLock lock(mutex_);
  LocalizedSettings settings;
  std::string name = std::to_string(handle), stored;
  settings.getString(store, name, stored, kSharedKey);
  return settings.setString(store, name, change(stored), kSharedKey) ? ERROR_SUCCESS : GetLastError();
}

int PersistenceStore::deleteEntry(const std::string& store, DWORD handle) {
  StoreLock lock(mutex_);
  return LocalizedSettings().deleteValue(store, std::to_string(handle), kSharedKey);
}

int PersistenceStore::getEntry(const std::string& store, DWORD handle, std::string& text) {
  StoreLock lock(mutex_);
  bool read = LocalizedSettings().getString(store, std::to_string(handle), text, kSharedKey);
  return read ? ERROR_SUCCESS : ERROR_NOT_FOUND;
}

// The next two read the entries themselves: a second lock inside the first would end with both released.

int PersistenceStore::findByPortname(const std::string& store, const std::string& portname,
                                     std::string& text) {
  StoreLock lock(mutex_);
  LocalizedSettings settings;
  std::vector<std::string> handles;
  settings.getValueNames(store, handles, kSharedKey);
  for (const std::string& handle : handles) {
    std::string entry, port;
    if (!settings.getString(store, handle, entry, kSharedKey)) return ERROR_INTERNAL_ERROR;
    if (getStringProperty(entry, property::kPortname, port) != ERROR_SUCCESS) continue;
    if (toLower(port) != toLower(portname)) continue;
    text = entry;
    return ERROR_SUCCESS;
  }
  return ERROR_UNKNOWN_PORT;
}

int PersistenceStore::getEntries(const std::string& store, std::vector<std::string>& texts) {
  StoreLock lock(mutex_);
  LocalizedSettings settings;
  std::vector<std::string> handles;
  settings.getValueNames(store, handles, kSharedKey);
  for (const std::string& handle : handles)
    if (std::string entry; settings.getString(store, handle, entry, kSharedKey)) texts.push_back(entry);
  return ERROR_SUCCESS;
}

}  // namespace kiv
