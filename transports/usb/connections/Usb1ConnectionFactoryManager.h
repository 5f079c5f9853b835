#pragma once
#include <map>

#include "framework/base/CriticalSection.h"
#include "framework/base/SingleInstance.h"
#include "transports/usb/connections/Usb1ConnectionFactory.h"

namespace kiv {

class UsbDevice;

/// Finds the factory for the connection that a device asks for. What Cpd printers call "print" and "bidi" is
/// another kind of connection for Bpd printers:
///
///   name      CpdPrinter     BpdPrinter             scanners       HIDs
///   "print"   printerprint   printernpaWrapPrint
///   "bidi"    printerbidi    printernpaBidi         scannerbidi
///   "alert"   printeralert   printeralert                          hidalert
///
/// Any other connection is the NullConnectable. One factory works at a time.
class Usb1ConnectionFactoryManager : public ConnectionFactory,
                                     public SingleInstance<Usb1ConnectionFactoryManager> {
public:
  /// The text is a stored record, which every account may write: it says which device is meant, and a search what it
  /// is and how it is reached. When the device has another path than the text says, this also brings the owner up to
  /// date.
  Connectable* doMake(Connectable* owner, const std::string& connectionName,
                      const std::string& transportString) override;
  void doUnmake(Connectable* connection) override;
  /// Does not ask whether the device is there.
  Connectable* doForceMake(Connectable* owner, const std::string& connectionName,
                           const std::string& transportString);
  /// Gives a connection another owner.
  void attach(Connectable& connection, Connectable& owner);

  /// Registers a factory under its name; the first of a name stays. It has to be removed before it goes.
  void addFactory(Usb1ConnectionFactory& factory);
  void removeFactory(Usb1ConnectionFactory& factory);

private:
  friend SingleInstance;
  Usb1ConnectionFactoryManager() = default;
  /// Null when there is none.
  Usb1ConnectionFactory* find(const std::string& key) NEEDS_LOCK(lock_);

  CriticalSection lock_;  // guards the factories, also while they work: that is how they expect it
  std::map<std::string, Usb1ConnectionFactory*> factories_ GUARDED_BY(lock_);
};

}  // namespace kiv
