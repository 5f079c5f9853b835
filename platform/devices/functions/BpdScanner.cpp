#include "platform/devices/functions/BpdScanner.h"

#include "platform/computer/Bytes.h"

namespace platform {
namespace {

constexpr UsbPipeName kReplies{kScanner, 1};
constexpr char kDone[] = "<IntegerElem>0</IntegerElem>";
constexpr char kBusy[] = "<IntegerElem>-1</IntegerElem>";

// All pipes carry blocks: a type, three zeros, the length of what follows.
enum Block : uint8_t {
  kJobStart = 0xAA,
  kPageStart = 0xBB,
  kMessage = 0xCC,
  kImage = 0xDD,
  kPageEnd = 0xEE,
  kJobEnd = 0xFF,
};
constexpr size_t kHead = 8;

std::string block(Block type, const std::string& payload = "") {
  return static_cast<char>(type) + std::string(3, '\0') + bigEndian(payload.size(), 4) + payload;
}

}  // namespace

struct BpdScanner::Exchange {
  const char* kind;
  const char* object;  // "job": the one that was made
  const char* subject;
  void (BpdScanner::*run)(const StoreRequest& request) = nullptr;  // once it is answered
};

const BpdScanner::Exchange BpdScanner::kExchanges[] = {
    {"addObserver", "system", "systemUpdate", &BpdScanner::observe},
    {"addObserver", "job", "stateChanged", &BpdScanner::observe},
    {"addObserver", "job", "pageScanned", &BpdScanner::observe},
    {"removeObserver", "system", "systemUpdate", &BpdScanner::forget},
    {"removeObserver", "job", "stateChanged", &BpdScanner::forget},
    {"removeObserver", "job", "pageScanned", &BpdScanner::forget},
    {"callMethod", "system", "enterHostUSBSendMode", &BpdScanner::enterHostMode},
    {"callMethod", "system", "exitHostUSBSendMode", &BpdScanner::exitHostMode},
    {"callMethod", "jobFactory", "create"},
    {"callMethod", "job", "start", &BpdScanner::start},
    {"callMethod", "job", "cancel", &BpdScanner::cancel},
};

void BpdScanner::took(const std::string& bytes) {
  if (bytes.size() < kHead || !bytes.starts_with(block(kMessage).substr(0, 4)) ||
      fromBigEndian(bytes.substr(4, 4)) != bytes.size() - kHead)
    return diary_.fail("scanner: that is no block, or its length is wrong: " + hex(bytes.substr(0, 32)));
  auto request = StoreRequest::parse(bytes.substr(kHead));
  if (!request) return diary_.fail("scanner: that is no request:\n" + bytes.substr(kHead));
  exchange(*request);
}

// What it does not know are not mistakes of the host's: a job that could not be started is ended like others.
void BpdScanner::exchange(const StoreRequest& request) {
  const std::string line = "scanner: " + request.kind + ' ' + request.object + ' ' + request.subject;
  auto* known = std::begin(kExchanges);
  auto isIt = [&](const Exchange& it) {
    const std::string object = it.object == std::string("job") ? job_ : it.object;
    return request.kind == it.kind && request.subject == it.subject && request.object == object &&
           !object.empty();
  };
  while (known != std::end(kExchanges) && !isIt(*known)) ++known;
  if (known == std::end(kExchanges)) {
    diary_.tell(line + ", which it does not know");
    return reply(storeAnswer("exception", request.number, textElement("there is no such object")));
  }
  if (wire_.refuses()) {
    diary_.tell(line + ", refused");
    return reply(storeAnswer("response", request.number, kBusy));
  }
  diary_.tell(line);
  std::string result = kDone;
  if (!known->run) {
    if (!isInHostMode_) diary_.fail("scanner: a job is made outside the host mode");
    job_ = "job" + std::to_string(++jobs_);
    result = textElement(job_);
  }
  reply(storeAnswer("response", request.number, result));
  if (known->run) (this->*known->run)(request);
}

void BpdScanner::reply(const std::string& message) {
  wire_.answer(kReplies, block(kMessage, message));
}

void BpdScanner::tellObserver(const std::string& object, const std::string& event,
                              const std::string& element) {
  auto observer = observers_.find({object, event});
  if (observer != observers_.end())
    wire_.send(kReplies, block(kMessage, storeEvent(observer->second, object, event, element)));
}

void BpdScanner::observe(const StoreRequest& request) {
  observers_[{request.object, request.subject}] = request.observer;
}

void BpdScanner::forget(const StoreRequest& request) {
  observers_.erase({request.object, request.subject});
}

void BpdScanner::enterHostMode(const StoreRequest&) {
  isInHostMode_ = true;
  tellObserver("system", "systemUpdate", textElement("Enter HostSend OK"));
}

void BpdScanner::exitHostMode(const StoreRequest&) {
  if (std::exchange(isInHostMode_, false))
    tellObserver("system", "systemUpdate", textElement("HostSend Exited"));
}

void BpdScanner::start(const StoreRequest&) {
  startScan();
  wire_.send(imagePipe(), block(kJobStart));
  wire_.send(imagePipe(), block(kPageStart));
}

void BpdScanner::cancel(const StoreRequest&) {
  bool wasScanning = isScanning();
  cancelScan();
  if (wasScanning) sendEnd();
}

void BpdScanner::hasStopped() {
  isInHostMode_ = false;
  job_.clear();
  observers_.clear();
}

void BpdScanner::sendPiece(const std::string& bytes) {
  wire_.answer(imagePipe(), block(kImage, bytes));
}

void BpdScanner::sendEnd() {
  wire_.send(imagePipe(), block(kPageEnd));
  wire_.send(imagePipe(), block(kJobEnd));
  tellObserver(job_, "stateChanged",
               "<MapElem><child name=\"job type\">" + textElement("ScanJob") +
                   "</child><child name=\"state\">" + textElement("Complete") + "</child></MapElem>");
}

}  // namespace platform
