#pragma once
#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "platform/base/Clock.h"
#include "platform/base/Descriptor.h"

namespace platform {

/// Serves the sockets of a program that plays devices, on one thread. Its steps run one at a time with its lock held.
/// Other threads enter it to touch what the steps use:
///
///   auto inside = loop.enter();
///   listening = loop.watch(listener.file(), [this] { welcome(listener.accept()); });
class NetworkLoop {
public:
  using Step = std::function<void()>;

  /// Holds the lock. When it goes, the loop looks at everything anew.
  class Inside {
  public:
    explicit Inside(NetworkLoop& loop) : loop_(loop), lock_(loop.mutex_) {}
    ~Inside();

    /// Lets others in until the condition holds. False when the deadline has passed.
    bool waitFor(const std::function<bool()>& condition, const Deadline& deadline);

  private:
    NetworkLoop& loop_;
    std::unique_lock<std::mutex> lock_;
  };

  NetworkLoop();
  /// To the end of the process.
  void run();
  Inside enter() { return Inside(*this); }

  // With the lock held:

  /// Takes a step whenever the file has input and the condition, if any, holds, as long as the result lives. It has to
  /// go before the file.
  std::shared_ptr<void> watch(int file, Step step, std::function<bool()> condition = nullptr);
  /// Once, later.
  void after(DWORD milliseconds, Step step);
  /// For those who wait inside.
  void tellOthers() { changed_.notify_all(); }

private:
  struct Watch {
    int file;
    Step step;
    std::function<bool()> condition;
  };
  struct Appointment {
    Deadline time;
    Step step;
  };

  void takeSteps();
  void keepAppointments();

  const Descriptor wake_;
  std::mutex mutex_;  // guards what follows, and all that the steps use
  std::condition_variable changed_;
  std::vector<std::weak_ptr<Watch>> watches_;
  std::vector<Appointment> appointments_;
};

}  // namespace platform
