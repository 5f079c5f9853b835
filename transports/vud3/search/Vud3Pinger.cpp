/*
 * Asks an address for a printer's cache over a connection of its own and takes any data that come
 * back as a sign of life. The answer reaches doAccept(), which sets the event that ask() waits
 * for.
 */
#include "transports/vud3/search/Vud3Pinger.h"

#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/common/OwnConnection.h"

namespace kiv {
namespace {

void askForCache(Connectable& connection, Vud3Pinger& pinger, VisitorManager& visitors) {
  Visitor* visitor = visitors.doGet(visitor::kCacheData);
  // Makes the pinger the one who gets the answer. The guard below keeps an exception from skipping
  // doRelease().
  visitor->setDevice(&pinger);
  guard([&] { connection.doAccept(*visitor); });
  visitors.doRelease(visitor);
}

}  // namespace

Vud3Pinger::Vud3Pinger(DWORD address) {
  constexpr DWORD kPort = 38184;
  setLongProperty(transportString_, property::kIpAddress, address);
  setLongProperty(transportString_, property::kIpPort, kPort);
  setStringProperty(transportString_, property::kDevice, "CpdPrinter");
}

bool Vud3Pinger::isNodeActive(ConnectionFactory& connections, VisitorManager& visitors) {
  // Stays true when ask() throws: in doubt the address counts as taken.
  bool isActive = true;
  guard([&] { isActive = ask(connections, visitors); });
  if (isActive) log(category::kVud3Transport, kLogDetail, "Vud3Pinger::isNodeActive() address in use");
  return isActive;
}

bool Vud3Pinger::ask(ConnectionFactory& connections, VisitorManager& visitors) {
  constexpr DWORD kPause = 200;
  OwnConnection connection(connections, *this, connection::kCache, transportString_);
  if (!connection) return true;
  askForCache(*connection, *this, visitors);
  if (!answered_.wait(kPause)) askForCache(*connection, *this, visitors);
  // An answer to the second question has as long as closing takes; the wait(0) after it only
  // looks.
  connection.unmake();
  return answered_.wait(0);
}

}  // namespace kiv
