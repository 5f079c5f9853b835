#pragma once
#include <deque>
#include <set>

#include "platform/devices/functions/Hall.h"
#include "platform/devices/functions/Intake.h"
#include "platform/devices/zez1dev/Frame.h"
#include "platform/devices/zez1dev/Weather.h"

namespace platform {

/// A printer that has one host at a time, and speaks with it in numbered datagrams.
///
///               open                          close by its host
///   free -----------------> host's session ---------------------> free
///                            open by the same host: begins again
///
/// Whatever happens to its cable, session and job stay.
class Zez1Device : public NetworkDevice, public Line {
public:
  static constexpr uint16_t kPort = 38184;

  Zez1Device(NetworkLoop& loop, Datagrams& datagrams, const Zez1Status& status, const std::string& folder,
             const std::string& name);

  void begin() override;
  bool obey(const std::string& line) override;
  static std::string help();
  Diary& diary() override { return functions_.diary(); }

  // Inside the loop:

  /// Where it lives, whatever it says.
  uint32_t address() const { return place_.address; }
  uint32_t broadcast() const { return place_.address | 0xFF; }
  const std::string& hardware() const { return status_.hardware; }
  /// What comes to its own place, and the broadcasts of its network.
  void hear(InternetPlace host, const std::string& datagram, bool isBroadcast);
  /// An address that it may take for itself.
  std::function<uint32_t()> findFreeAddress;
  /// Called when it has another address.
  std::function<void()> hasSettled;

  std::optional<std::string> take(UsbPipeName pipe, std::chrono::milliseconds limit) override;
  void send(UsbPipeName pipe, const std::string& bytes) override;
  bool waitForReader(UsbPipeName, std::chrono::milliseconds) override { return false; }

private:
  struct Commands;

  void setOwner(InternetPlace host);
  void settle(uint32_t address);
  void moveTo(uint32_t address);
  void took(InternetPlace host, const Frame& frame);
  void open(InternetPlace host);
  void close(InternetPlace host);
  void tookData(InternetPlace host, const Frame& frame);
  void configure(const Frame& frame);
  void replyTaken(const Frame& frame);
  void sendReply(size_t sending);
  void answerStatus(InternetPlace host);
  void answer(InternetPlace host, const Frame& frame, Weather::Kind kind);
  void put(InternetPlace host, const std::string& bytes, Weather::Kind kind, bool isAnswer);

  Datagrams& datagrams_;
  Functions functions_;

  // Guarded by the loop:
  Weather weather_;
  Zez1Status status_;
  InternetPlace place_;
  std::shared_ptr<void> port_;
  bool isOn_ = true;
  bool isMute_ = false;
  bool isFull_ = false;
  Intake intake_;
  uint8_t expected_ = 1;
  uint8_t own_ = 1;                    // the number of the first reply
  std::deque<std::string> replies_;    // the first one is under way
  size_t sending_ = 0;                 // counts what has been sent anew, so that old repetitions end
  std::set<InternetPlace> displaced_;  // hosts that do not know yet that they have lost the session
  std::deque<DWORD> opens_;            // when the last ones came
};

}  // namespace platform
