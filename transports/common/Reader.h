#pragma once
#include "framework/devices/Connectable.h"
#include "framework/log/Logger.h"
#include "framework/threads/Thread.h"

namespace kiv {

class Reader;

/// The device on top of a component: it alone has something else than the component below as its side B.
Connectable& findDevice(Connectable& component);

/// The thread's side of a Reader. Asks, as every ThreadRun: isStopping after every read, sleep and search,
/// before anything else is touched.
class ReaderRun {
public:
  ReaderRun(ThreadRun& run, Connectable& component, const LogCategory& category)
      : run_(run), component_(component), category_(category) {}

  bool isStopping() const { return run_.isStopping(); }
  bool sleep(DWORD milliseconds) { return run_.sleep(milliseconds); }
  HANDLE getStopEvent() const { return run_.getStopEvent(); }
  /// For a step that changes the component: answers false, without the step, once the owner has given the
  /// thread up.
  template <std::invocable Step>
  bool whileOwned(Step step) {
    return run_.whileOwned(step);
  }

  /// Hands data to the component's side A, and keeps the connection and its device meanwhile. Answers false
  /// when it got nowhere: the thread is given up, or Connectable::hold finds no device to keep. The data's status is
  /// what the receivers make of it.
  bool deliver(Data& data) {
    return deliver([&](Connectable& above) { above.doAccept(data); });
  }
  /// The same for a visitor, or whatever else goes up. What the receivers raise is logged and ends here.
  bool deliver(const std::function<void(Connectable& above)>& delivery);
  /// Takes a step that may fail, such as a search, without ending the thread: what it raises is logged, and
  /// false answered.
  bool attempt(const std::function<void()>& step) noexcept;

private:
  ThreadRun& run_;
  Connectable& component_;
  const LogCategory& category_;
};

/// A thread that brings up what a device sends, or looks after a connection: the one way in which transports
/// have threads. It is made for each open, and started, asked to end, waited for and given up like every
/// Thread:
///
///     reader_ = std::make_unique<Reader>(*this, category::kUsb1Transport, [pipe](ReaderRun& run) {
///       while (!run.isStopping())
///         if (Data data; pipe->read(data, run.getStopEvent()) == ERROR_SUCCESS) run.deliver(data);
///     });
///     reader_->start();
///     ...
///     if (!reader_->stop(3000)) log(... "still busy");
///     reader_.reset();
///
/// The component may be open again, with other pipes, or gone, when a thread that was given up comes back: so
/// all that the body uses is its own, like the pipe above, or used in whileOwned. The component is a
/// ReaderOwner. Its destructor stops reading, too, and may run on the thread itself: a client's callback may
/// close the connection, or have left it for the thread to delete.
class Reader : public Thread {
public:
  using Body = std::function<void(ReaderRun& run)>;

  /// The component is the one whose side A gets the deliveries.
  Reader(Connectable& component, const LogCategory& category, Body body);
};

}  // namespace kiv
