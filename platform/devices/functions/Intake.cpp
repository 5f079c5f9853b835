/*
 * Cuts the stream that a host sends into pieces that a function can take one at a time.
 */
#include "platform/devices/functions/Intake.h"

#include "platform/devices/functions/Printer.h"

namespace platform {

constexpr DWORD kRestOfAPacket = 300;  // milliseconds in which it has to come

std::optional<std::string> Intake::take(NetworkLoop::Inside& inside, size_t function,
                                        std::chrono::milliseconds limit,
                                        const std::function<bool()>& isOpen) {
  auto hasSome = [&] { return !bytes.empty() && !isHeld && isOpen(); };
  if (!inside.waitFor(hasSome, Deadline(static_cast<DWORD>(limit.count())))) return std::nullopt;
  size_t size = 0;
  auto isWhole = [&] {
    size = function == kPrinter ? Printer::firstPieceOf(bytes) : bytes.size();
    return size > 0;
  };
  // Zero from firstPieceOf means that more has to come. When the rest is not there within 300
  // milliseconds, all that has arrived goes out as one piece, so a torn packet does not hold up
  // the stream.
  if (!inside.waitFor(isWhole, Deadline(kRestOfAPacket))) size = bytes.size();
  std::string piece = bytes.substr(0, size);
  bytes.erase(0, size);
  return piece;
}

}  // namespace platform
