#include "transports/zez1/Zez1VisitorManager.h"

#include "framework/Logger.h"
#include "framework/Singleton.h"
#include "transports/zez1/Zez1Visitors.h"

namespace kiv {
namespace {

template <class Own>
std::unique_ptr<Visitor> make() {
  return std::make_unique<Own>();
}

constexpr struct {
  std::string_view name;
  std::unique_ptr<Visitor> (*make)();
} kVisitors[] = {{visitor::kCacheData, make<Zez1CacheVisitor>},
                 {visitor::kNpaData, make<Zez1NpaVisitor>},
                 {property::kIpAddress, make<Zez1SetIpAddressVisitor>}};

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
  for (const auto& known : kVisitors)
    if (known.name == name) return known.make().release();
  return make<Zez1NullVisitor>().release();
}

}  // namespace kiv
