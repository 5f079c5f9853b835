#pragma once
#include <map>

#include "platform/devices/functions/Scanner.h"
#include "platform/devices/functions/StoreMessage.h"

namespace platform {

/// Its objects are "system", "jobFactory" and the job that this makes; the host calls them and is told of their
/// events. A scan takes:
///
///          enterHostUSBSendMode            create        start
///   ready ----------------------> host mode ------> job -------> the picture, on a pipe of its own
///     ^                             |
///     +----- exitHostUSBSendMode ---+
class BpdScanner : public Scanner {
public:
  using Scanner::Scanner;

private:
  struct Exchange;
  static const Exchange kExchanges[];

  UsbPipeName imagePipe() const override { return {kScanner, 2}; }
  void took(const std::string& bytes) override;
  void sendPiece(const std::string& bytes) override;
  void sendEnd() override;
  void hasStopped() override;

  void exchange(const StoreRequest& request);
  void reply(const std::string& message);
  void tellObserver(const std::string& object, const std::string& event, const std::string& element);

  void observe(const StoreRequest& request);
  void forget(const StoreRequest& request);
  void enterHostMode(const StoreRequest& request);
  void exitHostMode(const StoreRequest& request);
  void start(const StoreRequest& request);
  void cancel(const StoreRequest& request);

  bool isInHostMode_ = false;
  int jobs_ = 0;
  std::string job_;  // its name; empty when there is none
  std::map<std::pair<std::string, std::string>, std::string> observers_;  // by object and event
};

}  // namespace platform
