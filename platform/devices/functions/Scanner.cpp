#include "platform/devices/functions/Scanner.h"

namespace platform {
namespace {

constexpr UsbPipeName kOut{kScanner, 0};
constexpr size_t kPiece = 4000;
constexpr std::chrono::milliseconds kLook(20);  // for a cancel while the host reads nothing

// Something to see when nobody has laid anything on the glass: grey steps, 64 lines of 64 pixels.
std::string testPicture() {
  std::string picture;
  for (int line = 0; line < 64; ++line)
    for (int column = 0; column < 64; ++column) picture += static_cast<char>(line / 8 * 32 + column / 8 * 4);
  return picture;
}

}  // namespace

Scanner::Scanner(Wire& wire, Diary& diary) : wire_(wire), diary_(diary), picture_(testPicture()) {}

void Scanner::run() {
  for (;;) {
    std::unique_lock lock(lock_);
    std::chrono::milliseconds limit = isScanning() ? std::chrono::milliseconds(0) : std::chrono::hours(1);
    lock.unlock();
    auto bytes = wire_.take(kOut, limit);
    bool isAwaited = !bytes && wire_.waitForReader(imagePipe(), kLook);
    lock.lock();
    if (bytes)
      took(*bytes);
    else if (isAwaited && isScanning())
      goOn();
  }
}

void Scanner::goOn() {
  if (sent_ == scanned_->size()) {
    scanned_.reset();
    diary_.tell("scanner: the whole picture is sent");
    return sendEnd();
  }
  const std::string piece = scanned_->substr(sent_, kPiece);
  sent_ += piece.size();
  sendPiece(piece);
}

void Scanner::lay(std::string picture) {
  std::scoped_lock lock(lock_);
  diary_.tell("scanner: " + std::to_string(picture.size()) + " bytes lie on the glass");
  picture_ = std::move(picture);
}

void Scanner::stop() {
  std::scoped_lock lock(lock_);
  scanned_.reset();
  hasStopped();
}

void Scanner::startScan() {
  if (isScanning()) diary_.fail("scanner: a scan is started while another runs");
  diary_.tell("scanner: start of a scan");
  scanned_ = picture_;
  sent_ = 0;
}

void Scanner::cancelScan() {
  diary_.tell(isScanning() ? "scanner: cancelled" : "scanner: cancelled, but there was no scan");
  scanned_.reset();
}

}  // namespace platform
