#pragma once
// A socket of a program, on the machine's side: what Winsock promises and the machine does otherwise.
//
// Every wait is one for the machine's socket to become ready, with the computer's clock, so that a close can end it.

#include <atomic>
#include <mutex>

#include "platform/base/Clock.h"
#include "platform/base/Object.h"
#include "platform/winsock/InternetPlace.h"

namespace platform {

// Calls answer as Winsock's do: -1 and the last error when they fail.
class InternetSocket : public Object {
public:
  enum class Kind { kStream, kDatagrams };

  /// Null and the last error when the system has no room.
  static std::shared_ptr<InternetSocket> open(Kind kind);
  ~InternetSocket() override;

  void closed() override;

  int bind(InternetPlace place);
  int connect(InternetPlace place);
  int send(const char* bytes, size_t size, const InternetPlace* to = nullptr);
  int receive(char* buffer, size_t size, InternetPlace* from = nullptr);
  int shutdown(int direction);
  int localPlace(InternetPlace& place);
  /// What a read would get at once.
  int waiting(uint32_t& count);

  void setBlocking(bool blocking) { isBlocking_ = blocking; }
  int setBroadcast(bool allowed);
  /// For what has arrived; the system may give less.
  int setRoom(int bytes);
  /// See SO_SNDBUF of winsock2.h.
  void limitUnacknowledged(size_t count) { mostUnacknowledged_ = count; }
  /// Of all that was sent.
  size_t unacknowledged() const;

  int file() const { return file_; }

private:
  static constexpr size_t kAnyNumber = SIZE_MAX;

  InternetSocket(Kind kind, int file) : isStream_(kind == Kind::kStream), file_(file) {}

  /// 0, or the code why there is nothing to wait for any more.
  DWORD wait(short events, const Deadline& deadline = Deadline(INFINITE));
  DWORD prepareFor(uint32_t address);
  int sendLimited(const char* bytes, size_t size);
  bool isLimited() const { return mostUnacknowledged_ != kAnyNumber; }
  /// The code for errno; and -1 with it.
  DWORD failure();
  int failed();
  DWORD connectionsEnd();

  const bool isStream_;
  const int file_;
  std::atomic<bool> isClosed_ = false;
  std::atomic<bool> isBlocking_ = true;
  std::atomic<size_t> mostUnacknowledged_ = kAnyNumber;
  std::atomic<bool> mayBroadcast_ = false;
  std::atomic<bool> hasEndedSending_ = false;
  std::atomic<DWORD> end_ = 0;  // why the connection is gone; the machine tells only one of its callers
  std::mutex binding_;
  bool isBound_ = false;  // guarded by binding_
  std::mutex sending_;    // one at a time counts what has been acknowledged; never taken by a close
};

}  // namespace platform
