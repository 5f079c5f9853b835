#pragma once
#include <algorithm>
#include <deque>
#include <optional>
#include <string>

#include "platform/usb/BusLink.h"

namespace platform {

/// What a program has written, or a part of it.
struct UsbData {
  std::string bytes;
  bool isEnd;       // of what the program wrote with one call
  uint32_t handle;  // counts the opens, so data of one open handle has the same number
};

/// One pipe in a device: the requests of programs, served in the order in which they came, and the transfers
/// that nobody has read yet. Guarded by the device's lock.
class UsbQueue {
public:
  struct Request {
    BusLink* program;
    uint32_t handle;
    BusFrame frame;
    std::string data = {};  // of a write
    size_t taken = 0;
  };

  void read(Request request);
  void write(Request request);
  bool isReading() const { return !reads_.empty(); }
  void cancel(const BusLink* program, uint32_t number);

  /// For whoever reads next.
  void send(std::string transfer);
  /// From the oldest write. Nothing when there is none, or while the device takes no data.
  std::optional<UsbData> take(size_t most);
  void hold(bool held) { isHeld_ = held; }

  // For data that goes on to another device.

  /// Of the oldest write, which stays the program's until `took` says what has become of it.
  std::optional<UsbData> offer(size_t most);
  /// So much has arrived. With a code the write ends there; else the program's own cancel ends it, or its last byte.
  void took(size_t count, DWORD code);
  /// Whether its program still waits for what has been offered.
  bool isWanted() const { return isOffered_ && !isCancelled_; }
  /// Of the oldest read; 0 when there is none.
  size_t room() const { return reads_.empty() ? 0 : std::max(reads_.front().frame.count, 1u); }
  /// Ends the oldest read with that code.
  void refuse(DWORD code);

  /// A program has closed its handle.
  void forget(const BusLink* program);
  /// The plug has been pulled.
  void clear();

private:
  void serveReads();

  std::deque<Request> reads_;
  std::deque<Request> writes_;
  std::deque<std::string> transfers_;
  size_t begin_ = 0;  // of what is left of the first
  bool isHeld_ = false;
  bool isOffered_ = false;  // the oldest write
  bool isCancelled_ = false;
};

}  // namespace platform
