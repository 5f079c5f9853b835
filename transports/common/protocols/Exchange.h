#pragma once
#include <functional>
#include <optional>

#include "framework/base/CriticalSection.h"
#include "framework/base/Data.h"
#include "framework/threads/Event.h"

namespace kiv {

/// Where a writer meets the answer to its request:
///
///     writer                                        read thread
///     Exchange::Request request(exchange, test);
///     ... write                                     auto arrival = exchange.examine(block);
///                                                   ... hand the block up, where it may be consumed
///     request.wait(4000)                   <------  exchange.settle(arrival);
///
/// So whoever listens above has the answer before the writer goes on. An answer stays one, whatever arrives
/// behind it.
class Exchange {
public:
  /// Whether a block answers the request. It only looks at the bytes.
  using Test = std::function<bool(const Data& block)>;
  enum Outcome {
    kAnswered,
    kDisturbed,  // something else has come, or a notice that the device needs more time
    kSilence,
  };

  /// The writer's side, for as long as it is interested. One at a time.
  class Request {
  public:
    Request(Exchange& exchange, Test test) : exchange_(exchange) { exchange.begin(std::move(test)); }
    ~Request() { exchange_.end(); }
    Request(const Request&) = delete;
    Request& operator=(const Request&) = delete;

    /// An answered request stays answered; each disturbance is told once.
    Outcome wait(DWORD milliseconds) { return exchange_.wait(milliseconds); }
    /// What has arrived last, the answer if there is one.
    Data getReply() { return exchange_.getReply(); }

  private:
    Exchange& exchange_;
  };

  /// What a block is to the request that waited when it came.
  struct Arrival {
    int request;
    bool isAnswer;
    Data block;
  };

  /// Nothing when no request waits.
  std::optional<Arrival> examine(const Data& block);
  void settle(std::optional<Arrival> arrival);
  /// The device has told that it needs more time.
  void prolong();

private:
  void begin(Test test);
  void end();
  Outcome wait(DWORD milliseconds);
  Data getReply();

  CriticalSection lock_;  // guards what follows, and that the event is set while there is something to tell
  Test test_ GUARDED_BY(lock_);  // empty while no request waits
  int request_ GUARDED_BY(lock_) = 0;
  bool isAnswered_ GUARDED_BY(lock_) = false;
  bool isDisturbed_ GUARDED_BY(lock_) = false;
  Data reply_ GUARDED_BY(lock_);
  Event event_;
};

}  // namespace kiv
