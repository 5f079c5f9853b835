#include "transports/usb/connections/Usb1StackFactory.h"

#include "framework/log/Logger.h"
#include "transports/usb/connections/Usb1ConnectionFactoryManager.h"

namespace kiv {

Usb1StackFactory::Usb1StackFactory(const Usb1ConnectionKind& kind) : kind_(kind) {
  setName(kind.name);
  Usb1ConnectionFactoryManager::getInstance().addFactory(*this);
}

Usb1StackFactory::~Usb1StackFactory() {
  Usb1ConnectionFactoryManager::getInstance().removeFactory(*this);
}

Connectable* Usb1StackFactory::doMake(Connectable* owner, const std::string& connectionName,
                                      const std::string& transportString) {
  return make(*owner, connectionName, transportString, true);
}

Connectable* Usb1StackFactory::doForceMake(Connectable* owner, const std::string& connectionName,
                                           const std::string& transportString) {
  return kind_.isForceable ? make(*owner, connectionName, transportString, false)
                           : &NullConnectable::getInstance();
}

Connectable* Usb1StackFactory::make(Connectable& owner, const std::string& connectionName,
                                    const std::string& transportString, bool checkDevice) {
  TraceScope trace(category::kUsb1Transport, [&] {
    return StringBuilder(kind_.factory) << "::doMake(connName=" << connectionName << "): ";
  });
  auto refuse = [&](const char* reason) {
    trace.log([&] { return StringBuilder(reason) << ", ret NullConnectable"; });
    return &NullConnectable::getInstance();
  };
  if (connectionName != getName()) return refuse("Invalid parameter connectionName");
  if (kind_.rules && !kind_.rules->validate(transportString, checkDevice))
    return refuse("Invalidate transportString");
  std::shared_ptr<ConnectionStack> stack = kind_.makeStack(transportString);
  Connectable& top = stack->top();
  top.setName(getName());
  attach(top, owner);
  trace.setResult(getName());
  return keep(std::move(stack));
}

void Usb1StackFactory::doUnmake(Connectable* connection) {
  TraceScope trace(category::kUsb1Transport, [&] { return StringBuilder(kind_.factory) << "::doUnMake"; });
  if (drop(connection)) return;
  log(category::kUsb1Transport, kLogError, [&] {
    return StringBuilder(kind_.factory)
           << "::doUnMake: Connection not made by this factory connectionName=" << connection->name()
           << ". not deleting connection.";
  });
}

void Usb1StackFactory::attach(Connectable& connection, Connectable& owner) {
  connection.setSide(0, &owner);
  if (kind_.isSession) owner.setSide(0, &connection);
}

}  // namespace kiv
