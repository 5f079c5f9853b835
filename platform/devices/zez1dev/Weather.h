#pragma once
#include <map>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "platform/devices/network/NetworkLoop.h"

namespace platform {

/// What becomes of datagrams on their way, in both directions. Used inside the loop.
class Weather {
public:
  /// Data are the host's; with a question it asks for the number of the last ones.
  enum Kind { kData, kQuestion, kAcknowledgement, kStatus, kClose, kOther };
  static constexpr size_t kUntilRepeated = SIZE_MAX;

  explicit Weather(NetworkLoop& loop) : loop_(loop) {}

  /// So many of a hundred are lost, come twice, or come up to two seconds late. The same every time.
  void set(int lost, int doubled, int late);
  /// The next of that kind is late by so many milliseconds, or lost when these are 0. `number`: only the one with that
  /// number. Data that are late by kUntilRepeated arrive just before the next ones with their number.
  void spoil(Kind kind, size_t lateness, std::optional<uint8_t> number);

  /// Lets one pass, as often as it arrives. What it did with it, for people; empty when nothing.
  std::string pass(Kind kind, uint8_t number, const std::function<void()>& arrive);

  /// Repeated datagrams are nobody's fault then.
  bool isBad() const { return lost_ || doubled_ || late_ || wasLate_; }

  static Kind kindIn(const std::string& text);

private:
  struct Spoilt {
    Kind kind;
    size_t lateness;
    std::optional<uint8_t> number;
  };

  /// What is on its way, and arrives once.
  using Late = std::shared_ptr<std::function<void()>>;
  static void land(const Late& late);

  NetworkLoop& loop_;
  std::mt19937 chance_;
  int lost_ = 0, doubled_ = 0, late_ = 0;
  bool wasLate_ = false;
  std::vector<Spoilt> spoilt_;
  Late lateData_;                 // by chance
  std::map<uint8_t, Late> held_;  // data, by their number
};

}  // namespace platform
