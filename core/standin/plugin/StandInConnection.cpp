/*
 * Plays the lower end of a device's connection: what the device asks becomes a StandInCall for the
 * player, whose answer goes back into the data, the visitor or the return code. A successful
 * doOpen sets up an Inbox, whose thread carries deliveries up to the device, and doClose takes it
 * away again. Misuse goes to complain(), and the call then carries on. inbox_ is shared between
 * threads: it is fetched under lock_ and used after the lock is released, so that nobody waits for
 * a delivery while holding it.
 */
#include "core/standin/plugin/StandInConnection.h"

#include "framework/base/StringBuilder.h"
#include "framework/devices/TransportNames.h"
#include "framework/devices/Visitor.h"

namespace kiv {
namespace {

/// Counts the exchanges that wait for an answer.
class Exchange {
public:
  // Counting and comparing are one atomic step, so of two exchanges at the same time exactly one
  // gets 1 and is alone; the other gets 2. Visitors of other kinds are not counted and pass as
  // alone.
  Exchange(std::atomic<int>& waiting, const std::string& visitorName)
      : waiting_(isExchange(visitorName) ? &waiting : nullptr), isAlone_(!waiting_ || ++*waiting_ == 1) {}
  ~Exchange() {
    if (waiting_) --*waiting_;
  }
  bool isAlone() const { return isAlone_; }

private:
  static bool isExchange(const std::string& visitorName);

  std::atomic<int>* const waiting_;
  const bool isAlone_;
};

bool Exchange::isExchange(const std::string& visitorName) {
  for (auto name :
       {visitor::kNpaData, visitor::kStartNpaMode, visitor::kEscCommand, visitor::kObjectStoreData})
    if (visitorName == name) return true;
  return false;
}

}  // namespace

StandInConnection::StandInConnection(StandInPlayer& player, DWORD handle, Connectable& owner)
    : player_(player), handle_(handle) {
  setSide(0, &owner);
  setName(std::to_string(handle));
}

void StandInConnection::destroy() {
  if (getInbox()) complain("given back while it was open");
  // Only a mark: the manager keeps the object, so that call() can still complain about late use.
  isGone_ = true;
}

void StandInConnection::inspect() {
  // The manager destroys a connection when its count has come down to 0, so another value means
  // that somebody counted afterwards.
  if (getRefCount() != 0) complain("counted after its end");
}

std::shared_ptr<Inbox> StandInConnection::getInbox() {
  CriticalSectionLock lock(lock_);
  return inbox_;
}

bool StandInConnection::deliver(Inbox::Delivery delivery) {
  std::shared_ptr<Inbox> inbox = getInbox();
  if (inbox) inbox->add(std::move(delivery));
  return inbox != nullptr;
}

void StandInConnection::settle() {
  std::shared_ptr<Inbox> inbox = getInbox();
  // Waits for what was queued until now, not for what is added during the wait. Entries dropped by
  // a close set their events too, so this does not hang on them.
  if (std::shared_ptr<Event> last = inbox ? inbox->getLast() : nullptr) last->wait(INFINITE);
}

void StandInConnection::complain(const std::string& misuse) {
  player_.complain((StringBuilder("the connection of ") << handle_ << " was " << misuse).str().c_str());
}

StandInCall StandInConnection::call(const char* what, Data* data) {
  if (isGone_) complain(StringBuilder::concat("used after its end: ", what));
  DWORD size = data ? static_cast<DWORD>(data->size()) : 0;
  StandInCall call{what, handle_, data ? data->data() : nullptr, size};
  // Unless the player says otherwise, everything was taken.
  call.taken = size;
  std::shared_ptr<Inbox> inbox = getInbox();
  // Each delivery added gets an event of its own, so a different one after play() shows that
  // something was queued meanwhile.
  std::shared_ptr<Event> before = inbox ? inbox->getLast() : nullptr;
  player_.play(call);
  std::shared_ptr<Event> last = inbox ? inbox->getLast() : nullptr;
  // Without an inbox both events are null and thus equal, so the inbox can be used below without a
  // check.
  if (!call.waits || last == before) return call;
  // A real one would wait here for an answer that only this thread could bring.
  if (inbox->isReader())
    complain(StringBuilder::concat("used by its own thread: ", what));
  else
    last->wait(INFINITE);
  return call;
}

void StandInConnection::doAccept(Data&) {
  complain("given data from below, where there is nothing");
}

void StandInConnection::doAccept(Visitor& visitor) {
  std::string name = visitor.getName();
  if (visitor.getDevice() != getSide(0)) complain("visited without its device: " + name);
  // Lives until the end of the method, so the exchange also counts while call() waits for the
  // answer.
  Exchange exchange(exchanges_, name);
  if (!exchange.isAlone()) complain("asked for two exchanges at once: " + name);
  StandInCall done = call(name.c_str(), visitor.getData());
  visitor.setResult(done.result);
  if (visitor.getData()) visitor.getData()->setStatus(done.status);
}

void StandInConnection::doWrite(Data& data) {
  StandInCall done = call("write", &data);
  // A write returns nothing, so its code travels in the data's status and the number of bytes
  // taken in the attribute.
  data.setStatus(done.result);
  data.setAttribute(static_cast<int>(done.taken));
  data.consume(done.taken, false);
}

int StandInConnection::doOpen() {
  int code = call("open").result;
  if (code != ERROR_SUCCESS) return code;
  // Made before the lock is taken, as the constructor starts a thread. That thread's reader holds
  // the connection, and the connection holds the inbox: a circle that lasts until doClose empties
  // inbox_.
  auto inbox = std::make_shared<Inbox>(shared_from_this());
  CriticalSectionLock lock(lock_);
  inbox_ = std::move(inbox);
  return ERROR_SUCCESS;
}

int StandInConnection::doClose() {
  // The inbox is still in place here, so the player can queue last deliveries while it hears of
  // the close.
  int code = call("close").result;
  std::shared_ptr<Inbox> inbox;
  {
    CriticalSectionLock lock(lock_);
    inbox.swap(inbox_);
  }
  // Outside the lock, because this waits up to patience_ for a thread whose delivery may itself
  // come back here and need lock_. It happens whatever code the player gave.
  if (inbox) inbox->close(patience_);
  return code;
}

}  // namespace kiv
