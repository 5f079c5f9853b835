/*
 * Gives out connections and visitors and keeps account of them, so that one returned too often,
 * too late or not at all becomes a complaint to the player; searches are simply passed on to it.
 * doGet counts a connection up and doRelease counts it down; the last release moves it from
 * connections_ to gone_, where finish() inspects it. Visitors are not counted and end with their
 * release. The managers complain with lock_ held, so a player should not wait there for another
 * thread that uses the same manager.
 */
#include "core/standin/plugin/StandInManagers.h"

#include <cstdlib>

namespace kiv {
namespace {

/// 0 when the text names none. Not by the product's own reader, which the tests are to find fault with.
DWORD handleIn(const std::string& properties) {
  // "<Handle>12</Handle>" gives 12, as strtoul stops at the first character that is no digit. A
  // tag without a number gives 0, like no tag at all.
  constexpr std::string_view kTag = "<Handle>";
  size_t tag = properties.find(kTag);
  return tag == properties.npos ? 0
                                : static_cast<DWORD>(strtoul(&properties[tag + kTag.size()], nullptr, 10));
}

}  // namespace

Connectable* StandInConnectionManager::doGet(Connectable* owner, const std::string& transportString,
                                             const std::string&) {
  DWORD handle = handleIn(transportString);
  // This shared object is neither stored nor counted, which is why doRelease lets it pass.
  if (handle == 0) return &NullConnectable::getInstance();
  CriticalSectionLock lock(lock_);
  // For a new handle this inserts an empty pointer, which is filled at once under the same lock.
  auto& connection = connections_[handle];
  if (!connection) {
    connection = std::make_shared<StandInConnection>(player_, handle, *owner);
    // setPatience reaches only the connections that exist at that moment; later ones get the value
    // here.
    connection->setPatience(patience_);
  } else if (connection->getSide(0) != owner) {
    // The connection is handed out all the same and stays tied to its first owner.
    player_.complain(
        ("the connection of " + std::to_string(handle) + " still belongs to an earlier device").c_str());
  }
  connection->addRef();
  return connection.get();
}

void StandInConnectionManager::doRelease(Connectable* component) {
  if (component == &NullConnectable::getInstance()) return;
  std::shared_ptr<StandInConnection> last;
  CriticalSectionLock lock(lock_);
  for (auto& [handle, connection] : connections_) {
    if (connection.get() != component) continue;
    if (connection->getRefCount() == 0) player_.complain("a connection was given back too often");
    if (connection->releaseRef() > 0) return;
    connection->destroy();
    // Kept for good, so a pointer that somebody still holds stays valid, and no new connection can
    // turn up at the same address.
    gone_.push_back(connection);
    connections_.erase(handle);
    // The loop must end here: its iterator and both names refer to the element just erased.
    return;
  }
  player_.complain("a connection was given back after its end");
}

std::shared_ptr<StandInConnection> StandInConnectionManager::find(DWORD handle) {
  CriticalSectionLock lock(lock_);
  auto found = connections_.find(handle);
  return found == connections_.end() ? nullptr : found->second;
}

int StandInConnectionManager::count() {
  CriticalSectionLock lock(lock_);
  return static_cast<int>(connections_.size());
}

void StandInConnectionManager::setPatience(DWORD milliseconds) {
  CriticalSectionLock lock(lock_);
  patience_ = milliseconds;
  for (auto& [handle, connection] : connections_) connection->setPatience(milliseconds);
}

void StandInConnectionManager::finish() {
  CriticalSectionLock lock(lock_);
  for (auto& [handle, connection] : connections_)
    player_.complain(("the connection of " + std::to_string(handle) + " was never given back").c_str());
  for (auto& connection : gone_) connection->inspect();
}

Visitor* StandInVisitorManager::doGet(const std::string& name) {
  auto visitor = std::make_unique<Visitor>();
  visitor->setName(name);
  CriticalSectionLock lock(lock_);
  // Taken before the move, which leaves the unique pointer null.
  Visitor* key = visitor.get();
  visitors_[key] = std::move(visitor);
  return key;
}

void StandInVisitorManager::doRelease(Visitor* visitor) {
  CriticalSectionLock lock(lock_);
  // The pointer serves only as a key and is not followed, so one that was already released can be
  // looked up. Erasing destroys the visitor.
  if (visitors_.erase(visitor) == 0) player_.complain("a visitor was given back twice");
}

void StandInVisitorManager::finish() {
  CriticalSectionLock lock(lock_);
  for (auto& [key, visitor] : visitors_)
    player_.complain((visitor->getName() + " was never given back").c_str());
}

int StandInDiscoverer::search(const char* what, std::string text) {
  // The player gets writable bytes, but of this method's own copy of the text. The handle is 0
  // because a search belongs to no single device.
  StandInCall call{what, 0, reinterpret_cast<BYTE*>(text.data()), static_cast<DWORD>(text.size())};
  player_.play(call);
  return call.result;
}

}  // namespace kiv
