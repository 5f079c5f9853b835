#pragma once
// A connection to a device is a stack of components, each a Connectable:
//
//     device                   the core's object; hands data on to its observers
//       |  side B    ^ side A
//     protocol ...             doAccept(Data): from the device up
//       |            |         doWrite: down to the device
//     adapter                  the wire; no side B
//
// An operation of the core travels down the stack as a Visitor until it meets the component that it is for.

#include <atomic>
#include <memory>
#include <optional>
#include <string>

#include "framework/base/Data.h"
#include "framework/base/RefCounted.h"
#include "framework/base/SharedCount.h"

namespace kiv {

struct Notification;
class Visitor;

/// Components of several modules meet in one stack: the virtual operations keep their order, and transports
/// add theirs behind the last.
///
/// Whoever cannot handle data leaves a code in its status, whoever cannot handle a visitor in its result.
class Connectable : public RefCounted {
public:
  virtual Connectable* getSide(int which) const;
  /// 0 is side A, 1 is side B; false for any other.
  virtual bool setSide(int which, Connectable* component);
  /// A notice of the device, such as that it is lost or back.
  virtual int doHook(Notification& notice);
  virtual void doAccept(Data& data);
  virtual void doAccept(Visitor& visitor);
  /// Passes the visitor on; without a component on that side it has arrived.
  virtual void acceptForSideA(Visitor& visitor);
  virtual void acceptForSideB(Visitor& visitor);
  virtual void doWrite(Data& data);
  /// Both answer 0 or a Win32 code.
  virtual int doOpen();
  virtual int doClose();
  virtual void doSetName(const std::string& name) { name_ = name; }
  virtual std::string getName() const { return name_; }
  /// A number that means something to the component's class only.
  virtual void setState(int state) { state_ = state; }
  virtual int getState() const { return state_; }
  /// Keeps the device above alive for as long as the answer is kept, and with it the components of this
  /// connection, when they are shared; null when there is no device, or the connection is being taken apart.
  ///
  /// For threads that bring data up. A client may take its time over a delivery, and may close the device
  /// meanwhile: nobody waits for the thread then, and whoever leaves last deletes the device and the
  /// components. So such a thread asks in the same step in which it learns that its connection still exists,
  /// and only then delivers.
  virtual std::shared_ptr<void> hold();
  /// Tells the top component who owns them all.
  void setStack(std::weak_ptr<void> stack) { stack_ = std::move(stack); }

  void setName(const std::string& name) { doSetName(name); }
  std::string name() const { return getName(); }
  void accept(Visitor& visitor) { doAccept(visitor); }

  // All users of a connection share its components: the first one opens, the last one closes. This count has
  // nothing to do with the references of RefCounted. Opens of one component are made one at a time.
  int open();
  int release();

private:
  // A connection that is shared gets a new device above while threads bring data up.
  std::atomic<Connectable*> sideA_ = nullptr;
  std::atomic<Connectable*> sideB_ = nullptr;
  std::optional<std::weak_ptr<void>> stack_;
  std::string name_;
  int state_ = 0;
  SharedCount uses_;
};

}  // namespace kiv
