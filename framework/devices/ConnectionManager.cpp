/*
 * Answers each request with the shared NullConnectable, so releasing it has nothing to do.
 */
#include "framework/devices/ConnectionManager.h"

namespace kiv {

Connectable* ConnectionManager::doGet(Connectable*, const std::string&, const std::string&) {
  return &NullConnectable::getInstance();
}

void ConnectionManager::doRelease(Connectable*) {}

}  // namespace kiv
