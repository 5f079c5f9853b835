#pragma once
#include "platform/devices/functions/Diary.h"
#include "platform/devices/functions/Line.h"

namespace platform {

/// What goes wrong with the next answers.
struct Fault {
  enum Kind { kNone, kDrop, kDelay, kTear, kReject } kind = kNone;
  size_t amount = 0;  // milliseconds of a delay, bytes before a tear
  size_t times = 1;
};

/// The device's pipes, with all that goes through them in the diary, and what goes wrong there.
class Wire {
public:
  Wire(Line& line, Diary& diary) : line_(line), diary_(diary) {}

  /// What a program has written with one call. Nothing when the limit has passed.
  std::optional<std::string> take(UsbPipeName pipe, std::chrono::milliseconds limit = std::chrono::hours(1));
  void send(UsbPipeName pipe, const std::string& bytes);
  /// Sends what the host waits for: a fault falls on it.
  void answer(UsbPipeName pipe, const std::string& bytes);
  /// Waits until the host wants more than it has got.
  bool waitForReader(UsbPipeName pipe, std::chrono::milliseconds limit);

  void spoil(Fault fault);
  /// What befalls the next answer, for those that go another way.
  Fault takeFault() { return takeFault(false); }
  /// Whether the device should refuse what it was just asked. Each question counts.
  bool refuses();

private:
  /// What befalls this answer, or this question.
  Fault takeFault(bool isQuestion);

  Line& line_;
  Diary& diary_;
  std::mutex lock_;  // guards the fault
  Fault fault_;
};

}  // namespace platform
