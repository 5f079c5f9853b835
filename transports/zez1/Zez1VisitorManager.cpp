/*
 * Hands out the transport's visitors by name and takes them back, with a trace of both. The work
 * itself is done by copyVisitor() and the base class.
 */
#include "transports/zez1/Zez1VisitorManager.h"

#include "framework/base/Singleton.h"
#include "framework/log/Logger.h"
#include "transports/zez1/Zez1Visitors.h"

namespace kiv {
namespace {

Singleton<Zez1VisitorManager> instance;

}  // namespace

Zez1VisitorManager& Zez1VisitorManager::getInstance() {
  return instance.get([] { return new Zez1VisitorManager; });
}

void Zez1VisitorManager::destroyInstance() {
  instance.destroy();
}

Visitor* Zez1VisitorManager::doGet(const std::string& name) {
  TraceScope trace(category::kZez1Transport,
                   [&] { return StringBuilder("Zez1VisitorManager::doGet() name=") << name; });
  // The types listed here are all that a name can choose from, so a new visitor must be added.
  return copyVisitor<Zez1NullVisitor, Zez1CacheVisitor, Zez1NpaVisitor, Zez1SetIpAddressVisitor>(name);
}

void Zez1VisitorManager::doRelease(Visitor* visitor) {
  // A null visitor is traced with an empty name. The name is a copy because the trace outlives the
  // release below.
  const std::string name = visitor ? visitor->getName() : "";
  TraceScope trace(category::kZez1Transport,
                   [&] { return StringBuilder("Zez1VisitorManager::doRelease() name=") << name; });
  VisitorManager::doRelease(visitor);
}

}  // namespace kiv
