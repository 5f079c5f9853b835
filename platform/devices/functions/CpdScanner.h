#pragma once
#include "platform/devices/functions/Scanner.h"

namespace platform {

/// Commands and answers are frames of eight bytes that begin with 1B; some have a length in them, lowest byte
/// first, and as many bytes behind them.
class CpdScanner : public Scanner {
public:
  using Scanner::Scanner;

private:
  struct Exchange;
  static const Exchange kExchanges[];

  UsbPipeName imagePipe() const override { return {kScanner, 1}; }
  void took(const std::string& bytes) override;
  void sendPiece(const std::string& bytes) override;
  void sendEnd() override;
  /// Does what the first of these frames says, and returns its size; 0 when it is none.
  size_t exchange(const std::string& frames);
};

}  // namespace platform
