#pragma once
#include <optional>

#include "platform/devices/functions/Wire.h"

namespace platform {

/// What the scanners of both families have: something on the glass, and a scan that sends it piece by piece.
///
///            the host starts            the last piece is sent, or the host cancels
///   ready ------------------> scanning ---------------------------------------------> ready
///                                        or the plug is pulled
class Scanner {
public:
  Scanner(Wire& wire, Diary& diary);
  virtual ~Scanner() = default;

  /// Takes what the host sends, and sends what it scans, for ever.
  void run();

  /// The next scans are these bytes.
  void lay(std::string picture);
  /// The plug has been pulled, or it was switched off: nobody wants the rest.
  void stop();

protected:
  /// All with the lock held.
  virtual void took(const std::string& bytes) = 0;
  virtual void sendPiece(const std::string& bytes) = 0;
  virtual void sendEnd() = 0;
  virtual void hasStopped() {}

  bool isScanning() const { return scanned_.has_value(); }
  void startScan();
  void cancelScan();

  Wire& wire_;
  Diary& diary_;

private:
  /// Where the picture goes: a piece only leaves when the host waits for it, so that it can still cancel.
  virtual UsbPipeName imagePipe() const = 0;
  void goOn();

  std::mutex lock_;  // guards what follows, and the conversation
  std::string picture_;
  std::optional<std::string> scanned_;  // stays as it is when something else is laid there
  size_t sent_ = 0;                     // of that
};

}  // namespace platform
