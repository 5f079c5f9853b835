#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "framework/base/SingleInstance.h"
#include "framework/threads/OpenMutex.h"

namespace kiv {

/// The devices that the system remembers: a property text each (Properties.h), in a store for their kind. All
/// processes of the brand share them, and they outlive every process; each operation holds the stores' mutex
/// from its first look to its last.
///
///   Shared\PrinterStore    2147483649 = "<Device>CpdPrinter</Device><Portname>USB001</Portname>..."
///                          the device's handle
///
/// They say where everybody's documents go, so only administrators write them. What a process of another account
/// changes lasts as long as the process.
class PersistenceStore : public SingleInstance<PersistenceStore> {
public:
  // All answer 0 or the code of the failure.

  int setEntry(const std::string& store, DWORD handle, const std::string& text);
  /// Replaces an entry by what `change` makes of it, or of the empty text when there is none, before anybody
  /// else can write it.
  int changeEntry(const std::string& store, DWORD handle,
                  const std::function<std::string(const std::string& stored)>& change);
  /// 2 when there is no such store; a missing entry is no failure.
  int deleteEntry(const std::string& store, DWORD handle);
  /// 1168 when it is not there or cannot be read.
  int getEntry(const std::string& store, DWORD handle, std::string& text);
  /// The first device on that port, in any case; 1796 when there is none, 1359 at an entry that cannot be
  /// read.
  int findByPortname(const std::string& store, const std::string& portname, std::string& text);
  /// Appends all that can be read.
  int getEntries(const std::string& store, std::vector<std::string>& texts);

private:
  friend SingleInstance;
  PersistenceStore() = default;

  // Under the lock:
  bool read(const std::string& store, const std::string& name, std::string& text);
  int write(const std::string& store, const std::string& name, const std::optional<std::string>& text);
  std::vector<std::string> getNames(const std::string& store);

  static constexpr DWORD kPatience = 2000, kPause = 60000;
  OpenMutex mutex_{"persistenceStoreMutex", kPatience, kPause};
  /// By store and handle, what this process could not write: no text for what it has deleted.
  std::map<std::string, std::map<std::string, std::optional<std::string>>> own_;
};

}  // namespace kiv
