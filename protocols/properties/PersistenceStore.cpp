/*
 * Keeps texts in the registry, by store and handle, for several programs at once. The operations
 * on entries take the StoreLock and then work through read, write and getNames, which take none.
 * What the registry refuses with access denied stays in own_, in memory only, and goes before the
 * registry on later reads; an entry there without a text marks a deletion.
 */
#include "protocols/properties/PersistenceStore.h"

#include "framework/base/Exception.h"
#include "framework/base/Lowercase.h"
#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "framework/settings/RegistryKey.h"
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

// Under the lock: a second one inside the first would end with both released.

bool PersistenceStore::read(const std::string& store, const std::string& name, std::string& text) {
  const auto& own = own_[store];
  const auto found = own.find(name);
  if (found == own.end()) return LocalizedSettings().getString(store, name, text, kSharedKey);
  // An own entry without a text hides the registry's, so a deleted one is not found although it
  // may still be there.
  text = found->second.value_or("");
  return found->second.has_value();
}

/// Without a text it goes.
int PersistenceStore::write(const std::string& store, const std::string& name,
                            const std::optional<std::string>& text) {
  LocalizedSettings settings;
  // The own entry goes first, so that an older text does not hide a write that succeeds. After an
  // error other than access denied it stays gone.
  own_[store].erase(name);
  int code =
      text ? guard([&] { RegistryKey::secured(settings.keyPath(kSharedKey) + store).setValue(name, *text); })
           : settings.deleteValue(store, name, kSharedKey);
  if (code != ERROR_ACCESS_DENIED) return code;
  // The caller gets success, and read and getNames go by this entry from now on.
  own_[store][name] = text;
  return ERROR_SUCCESS;
}

std::vector<std::string> PersistenceStore::getNames(const std::string& store) {
  std::vector<std::string> names;
  LocalizedSettings().getValueNames(store, names, kSharedKey);
  for (const auto& [name, text] : own_[store]) {
    // The name goes out first, lest it be there twice. With 1 and 2 in the registry, an own
    // deletion of 2 and an own text for 3, the names are 1 and 3.
    std::erase(names, name);
    if (text) names.push_back(name);
  }
  return names;
}

int PersistenceStore::setEntry(const std::string& store, DWORD handle, const std::string& text) {
  return changeEntry(store, handle, [&](auto&) { return text; });
}

int PersistenceStore::changeEntry(const std::string& store, DWORD handle,
                                  const std::function<std::string(const std::string&)>& change) {
  // One lock spans reading and writing, so that no other holder of the mutex changes the entry in
  // between. For the same reason change must not call an operation that locks.
  StoreLock lock(mutex_);
  std::string name = std::to_string(handle), stored;
  read(store, name, stored);
  return write(store, name, change(stored));
}

int PersistenceStore::deleteEntry(const std::string& store, DWORD handle) {
  StoreLock lock(mutex_);
  return write(store, std::to_string(handle), {});
}

int PersistenceStore::getEntry(const std::string& store, DWORD handle, std::string& text) {
  StoreLock lock(mutex_);
  return read(store, std::to_string(handle), text) ? ERROR_SUCCESS : ERROR_NOT_FOUND;
}

int PersistenceStore::findByPortname(const std::string& store, const std::string& portname,
                                     std::string& text) {
  StoreLock lock(mutex_);
  for (const std::string& name : getNames(store)) {
    std::string entry, port;
    // One unreadable entry ends the search, whereas getEntries passes over it; an entry without a
    // port name is skipped.
    if (!read(store, name, entry)) return ERROR_INTERNAL_ERROR;
    if (getStringProperty(entry, property::kPortname, port) != ERROR_SUCCESS) continue;
    if (toLower(port) != toLower(portname)) continue;
    text = entry;
    return ERROR_SUCCESS;
  }
  return ERROR_UNKNOWN_PORT;
}

int PersistenceStore::getEntries(const std::string& store, std::vector<std::string>& texts) {
  StoreLock lock(mutex_);
  // Appends to what the caller already has in texts.
  for (const std::string& name : getNames(store))
    if (std::string entry; read(store, name, entry)) texts.push_back(entry);
  return ERROR_SUCCESS;
}

}  // namespace kiv
