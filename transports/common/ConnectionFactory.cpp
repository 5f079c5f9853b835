#include "transports/common/ConnectionFactory.h"

namespace kiv {

Connectable* ConnectionFactory::doMake(Connectable*, const std::string&, const std::string&) {
  return &NullConnectable::getInstance();
}

void ConnectionFactory::doUnmake(Connectable*) {}

std::string ConnectionFactory::makeConnectionKey(const std::string&, const std::string&) {
  return "";
}

}  // namespace kiv
