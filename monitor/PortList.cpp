/*
 * Answers the spooler's question for ports: refreshes the known devices, then collects the names
 * from Ports. Windows 9x goes through the host for this, the other families do not.
 */
#include "monitor/PortList.h"

#include "framework/log/Logger.h"
#include "monitor/Discovery.h"
#include "monitor/Monitor.h"
#include "monitor/Ports.h"

namespace kiv {

std::vector<std::string> getListedPorts(const char* family, const FamilyTexts& texts, bool is9x) {
  // The list is what is known, whatever goes wrong with the search.
  int code = guard([&] {
    // The order matters: the first search is used up only by an inkjet product. It counts as taken
    // before it runs, so a failed one is not repeated.
    if (monitor().isInkjet() && monitor().takeFirstSearch()) {
      logDetail("%::enumPorts() calling discovery", family);
      is9x ? searchThroughHost() : discoverDevices("ALL_TRANSPORT");
    }
    is9x ? listThroughHost("NETWORK_TRANSPORT") : listDevices("NETWORK_TRANSPORT");
  });
  if (code != ERROR_SUCCESS) logDetail(texts.enumFailed);

  std::vector<std::string> names;
  // A device that has not become a port has no name yet, and is left out.
  for (const auto& [handle, port] : Ports::getInstance().getAll())
    if (std::string name = port->name.get(); port->isListed && !name.empty()) names.push_back(name);
  return names;
}

}  // namespace kiv
