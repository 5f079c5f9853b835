#include "transports/zez1/search/Zez1Pinger.h"

#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/common/OwnConnection.h"
#include "transports/zez1/connections/Zez1ConnectionFactories.h"
#include "transports/zez1/connections/Zez1Visitors.h"

namespace kiv {

bool Zez1Pinger::isNodeActive() {
  constexpr DWORD kPort = 38184, kPause = 200, kPatience = 1000;
  std::string text;
  setLongProperty(text, property::kIpAddress, address_);
  setLongProperty(text, property::kIpPort, kPort);
  OwnConnection connection(Zez1ConnectionFactories::getInstance(), *this, connection::kCache, text);
  if (!connection) return true;
  for (DWORD pause : {kPause, DWORD{0}}) {
    Zez1CacheVisitor question;
    question.setDevice(this);
    (*connection).doAccept(question);
    if (question.getResult() == ERROR_WRITE_FAULT) return true;
    Sleep(pause);
  }
  connection.unmake();
  if (!answered_.wait(kPatience)) return false;
  log(category::kZez1Transport, kLogDetail, "Zez1Pinger::isNodeActive() address in use");
  return true;
}

}  // namespace kiv
