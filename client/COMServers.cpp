/*
 * Holds one connection for each host name behind a single lock, makes it on the first get and ends
 * it on remove or stopAll.
 */
#include "client/COMServers.h"

namespace kiv {

COMServers& COMServers::getInstance() {
  static COMServers servers;
  return servers;
}

ComPointer<IKiv> COMServers::get(const std::string& host) {
  CriticalSectionLock lock(lock_);
  auto server = servers_.find(host);
  // The connection is made before the entry, so an exception leaves no entry behind and the next
  // get tries again.
  if (server == servers_.end()) server = servers_.emplace(host, std::make_unique<COMServer>(host)).first;
  return server->second->getServer();
}

ComPointer<IKiv> COMServers::find(const std::string& host) {
  CriticalSectionLock lock(lock_);
  auto server = servers_.find(host);
  return server == servers_.end() ? ComPointer<IKiv>() : server->second->getServer();
}

void COMServers::remove(const std::string& host) {
  CriticalSectionLock lock(lock_);
  servers_.erase(host);
}

void COMServers::stopAll() {
  CriticalSectionLock lock(lock_);
  servers_.clear();
}

}  // namespace kiv
