#pragma once
#include "transports/usb/connections/Usb1ConnectionFactory.h"
#include "transports/usb/search/TransportStringRules.h"

namespace kiv {

/// A kind of connections: a row of the table in Usb1ConnectionKinds.cpp.
struct Usb1ConnectionKind {
  const char* name;     // which connection of which devices; see Usb1ConnectionFactoryManager
  const char* factory;  // the factory's name in the log
  std::shared_ptr<ConnectionStack> (*makeStack)(const std::string& transportString);
  const TransportStringRules* rules = nullptr;  // null: every text will do
  bool isForceable = false;                     // also for a device that is not known yet
  bool isSession = false;                       // the device on top knows it as its side A
};

/// Makes the connections of one kind. It is registered with the Usb1ConnectionFactoryManager as long as it
/// lives, and is called by that alone.
class Usb1StackFactory : public Usb1ConnectionFactory {
public:
  explicit Usb1StackFactory(const Usb1ConnectionKind& kind);
  ~Usb1StackFactory() override;

  Connectable* doMake(Connectable* owner, const std::string& connectionName,
                      const std::string& transportString) override;
  Connectable* doForceMake(Connectable* owner, const std::string& connectionName,
                           const std::string& transportString) override;
  void doUnmake(Connectable* connection) override;
  void attach(Connectable& connection, Connectable& owner) override;

private:
  Connectable* make(Connectable& owner, const std::string& connectionName, const std::string& transportString,
                    bool checkDevice);

  const Usb1ConnectionKind& kind_;
};

}  // namespace kiv
