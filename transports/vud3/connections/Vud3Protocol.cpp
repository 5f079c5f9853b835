#include "transports/vud3/connections/Vud3Protocol.h"

#include <algorithm>

#include "framework/log/Logger.h"
#include "protocols/bytes/ByteWriter.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/ip/NetworkPrinter.h"
#include "transports/vud3/connections/Vud3Message.h"
#include "transports/vud3/search/Vud3Channel.h"

namespace kiv {
namespace {

constexpr DWORD kAnswerPatience = 4000;

auto trace(const char* text) {
  return TraceScope(category::kVud3Transport, text);
}

auto describe(const char* operation, const std::string& name) {
  return [=] { return StringBuilder(operation) << " connection=" << name; };
}

/// Counted as long as it lives.
class Delivery {
public:
  explicit Delivery(std::shared_ptr<SharedCount> count) : count_(std::move(count)) { count_->increment(); }
  ~Delivery() { count_->decrement(); }
  Delivery(const Delivery&) = delete;

private:
  const std::shared_ptr<SharedCount> count_;
};

}  // namespace

Vud3Protocol::Vud3Protocol(const std::string& transportString, Wire wire) : wire_(wire) {
  getLongProperty(transportString, property::kChannelId, channel_);
  isPrinter_ = getVud3DeviceKind(channel_) == "CpdPrinter";
}

void Vud3Protocol::doAccept(Visitor& visitor) {
  log(category::kVud3Transport, kLogDetail,
      [&] { return StringBuilder("Vud3Protocol::doAccept(Visitor) name=") << visitor.getName(); });
  visitAs(&Vud3Visitor::doAtVud3Protocol, *this, visitor);
}

void Vud3Protocol::doAccept(Data& received) {
  sinceReceived_.start();
  {
    Delivery delivery(deliveries_.get());
    input_.change([&](FilterVud3Frames& input) {
      if (wire_ == kDatagrams) input.clear();
      input.put(received);
    });
    for (Vud3Piece piece; takePiece(piece);) handle(piece);
  }
  sinceReceived_.start();
}

bool Vud3Protocol::takePiece(Vud3Piece& piece) {
  return input_.change([&](FilterVud3Frames& input) { return input.next(piece); });
}

void Vud3Protocol::handle(Vud3Piece& piece) {
  if (piece.kind == Vud3Piece::kData) return passUp(piece.content);
  if (piece.kind == Vud3Piece::kSignOfLife) {
    log(category::kVud3Transport, kLogDetail, "Vud3Transport::handleReceivedData() tickle frame");
    return answer(ERROR_SUCCESS);
  }
  switch (piece.type) {
    case kVud3Cache: {
      stripControlHeader(piece.content, piece.type);
      Data packet = wrapPrinterCache(piece.content);
      if (packet.size() == 0) return;
      passUp(packet);
      return cached_.set();
    }
    case kVud3Yes:
      return answer(ERROR_SUCCESS);
    case kVud3Registered:
      if (int code = getRegistrationResult(piece.content); code != ERROR_TIMEOUT) answer(code);
      return;
    case kVud3Report:
      return handleRequestScan(piece.content);
  }
}

void Vud3Protocol::answer(int code) {
  if (!isAnswering_) return;
  if (code == ERROR_SUCCESS)
    answered_.set();
  else
    answered_.set(code);
}

// Not under the request's lock: the device would have to wait for its own answer to somebody else.
void Vud3Protocol::handleRequestScan(Data& report) {
  auto scope = trace("Vud3Protocol::handleRequestScan()");
  Data confirmation = makeReportConfirmation(report);
  passDown(confirmation);
  stripControlHeader(report, kVud3Report);
  passUp(report);
}

void Vud3Protocol::doWrite(Data& data) {
  if (!isOpen_) {
    data.setStatus(isReplaced_ ? ERROR_ADDRESS_ALREADY_ASSOCIATED : WSAENOTCONN);
    data.setAttribute(0);
    return;
  }
  CriticalSectionLock request(request_);
  writeAndKeep(data);
}

/// Consumes what is taken. Of print data that is kept, for it may be lost with the channel.
void Vud3Protocol::writeAndKeep(Data& data) {
  passDown(data);
  const size_t taken = std::min<size_t>(data.getAttribute(), data.size());
  if (isPrinter_)  // a scanner's requests have their answers
    underWay_.change([&](Vud3UnderWay& underWay) { underWay.add({data.data(), taken}); });
  data.consume(taken, false);
}

// It is waited for, too: the time for its answer begins when the device has it.
void Vud3Protocol::writeCommand(Data& command) {
  CriticalSectionLock request(request_);
  int code = isOpen_ ? waitUntilArrived() : WSAENOTCONN;
  if (code == ERROR_SUCCESS) {
    forgetData();
    passDown(command);
    code = command.getStatus() ? command.getStatus() : waitUntilArrived();
  }
  if (code == ERROR_SUCCESS) return;
  command.setStatus(code);
  command.setAttribute(0);
}

int Vud3Protocol::waitUntilArrived() {
  Vud3ArrivalVisitor arrival(*this);
  acceptForSideB(arrival);
  return arrival.getResult();
}

/// Also part of it may be lost again.
bool Vud3Protocol::repeatLost() {
  Data lost = underWay_.change([](Vud3UnderWay& underWay) { return underWay.takeLost(); });
  if (lost.size() == 0) return true;
  writeAndKeep(lost);
  underWay_.change([&](Vud3UnderWay& underWay) { underWay.giveBack(lost); });
  return lost.size() == 0;
}

int Vud3Protocol::doOpen() {
  TraceScope scope(category::kVud3Transport, describe("Vud3Protocol::doOpen()", name()));
  CriticalSectionLock request(request_);
  input_.change([](FilterVud3Frames& input) { input.clear(); });
  deliveries_.set(std::make_shared<SharedCount>());
  Connectable* adapter = getSide(1);
  int code = adapter ? adapter->open() : ERROR_GEN_FAILURE;
  isReplaced_ = code == ERROR_ADDRESS_ALREADY_ASSOCIATED;
  if (code != ERROR_SUCCESS) return scope.result(isReplaced_ ? code : int{ERROR_GEN_FAILURE});
  code = openChannel(*adapter);
  if (code != ERROR_SUCCESS) {
    const size_t lost = setConnected(false);
    adapter->release();
    underWay_.change([=](Vud3UnderWay& underWay) { underWay.lose(lost); });
  }
  return scope.result(code);
}

int Vud3Protocol::openChannel(Connectable& adapter) {
  constexpr DWORD kGrantPatience = 10'000;
  // Whoever ends the waiting has closed the adapter before: so the write fails when that was earlier.
  answered_.reset();
  Data request = ByteWriter().text("VUD3").byte(0).big32(channel_).data();
  adapter.doWrite(request);
  if (request.getStatus() != ERROR_SUCCESS) return ERROR_GEN_FAILURE;
  if (!answered_.wait(kGrantPatience)) return ERROR_BUSY;
  setConnected(true);
  if (!repeatLost()) return ERROR_GEN_FAILURE;
  isOpen_ = true;
  startMonitorThread();
  return ERROR_SUCCESS;
}

/// Answers how many of the last bytes the device never got, when the channel has ended.
size_t Vud3Protocol::setConnected(bool isConnected) {
  Vud3ConnectedVisitor visitor(*this, isConnected);
  acceptForSideB(visitor);
  return visitor.getLost();
}

int Vud3Protocol::doClose() {
  TraceScope scope(category::kVud3Transport, describe("Vud3Protocol::doClose()", name()));
  isOpen_ = false;
  const size_t lost = setConnected(false);
  stopReading();
  CriticalSectionLock request(request_);
  underWay_.change([=](Vud3UnderWay& underWay) { underWay.lose(lost); });
  Connectable* adapter = getSide(1);
  return scope.result(adapter ? adapter->release() : ERROR_INVALID_HANDLE);
}

void Vud3Protocol::stopWaiting() {
  answered_.set(ERROR_CANCELLED);
  cached_.set(ERROR_CANCELLED);
}

void Vud3Protocol::stopReading() {
  constexpr DWORD kPatience = 5000;
  stopWaiting();
  auto monitor = monitor_.change([](auto& monitor) { return std::exchange(monitor, nullptr); });
  if (monitor && !monitor->stop(kPatience))
    log(category::kVud3Transport, kLogError, "Vud3Protocol: the monitor is still busy");
}

int Vud3Protocol::getCache() {
  auto scope = trace("Vud3Protocol::getCache()");
  CriticalSectionLock lock(request_);
  cached_.reset();
  Data request = makeCacheRequest();
  passDown(request);
  return scope.result(cached_.wait(kAnswerPatience) ? request.getStatus() : ERROR_TIMEOUT);
}

int Vud3Protocol::exchangeRegistration(const Vud3HostRegistration& host, bool isWanted) {
  CriticalSectionLock lock(request_);
  answered_.reset();
  Data request = makeRegistration(host, isWanted);
  passDown(request);
  if (answered_.wait(kAnswerPatience)) return ERROR_SUCCESS;
  const int code = answered_.getCode();
  return code ? code : ERROR_TIMEOUT;
}

int Vud3Protocol::registerScanHost(const Vud3HostRegistration& host) {
  auto scope = trace("Vud3Protocol::registerScanHost()");
  return scope.result(exchangeRegistration(host, true));
}

int Vud3Protocol::unregisterScanHost(const Vud3HostRegistration& host) {
  auto scope = trace("Vud3Protocol::unregisterScanHost()");
  const int code = exchangeRegistration(host, false);
  return scope.result(code == ERROR_TIMEOUT ? ERROR_SUCCESS : code);
}

int Vud3Protocol::onConnectionLost() {
  auto scope = trace("Vud3Protocol::onConnectionLost()");
  input_.change([](FilterVud3Frames& input) { input.clear(); });
  return scope.result(ERROR_SUCCESS);
}

// Panels are silent until somebody presses a button.
void Vud3Protocol::startMonitorThread() {
  if (!isPrinter_ && getVud3DeviceKind(channel_) != "CpdScanner") return;
  auto monitor = std::make_unique<Reader>(*this, category::kVud3Transport,
                                          [this](ReaderRun& run) { monitorConnection(run); });
  const int code = guard([&] { monitor->start(); });
  if (code == ERROR_SUCCESS)
    monitor_.set(std::move(monitor));
  else
    log(category::kVud3Transport, kLogError,
        [&] { return StringBuilder("Vud3Protocol::startMonitorThread() exception=") << code; });
}

// While the client is busy with what came last nobody reads, and that is not the device's fault.
void Vud3Protocol::monitorConnection(ReaderRun& run) {
  constexpr DWORD kInterval = 5000, kLongest = 20'000;
  DWORD silence = 0;
  while (silence <= kLongest) {
    if (!run.sleep(kInterval)) return;
    run.whileOwned([&] { silence = deliveries_.get()->isZero() ? sinceReceived_.elapsed() : 0; });
  }
  log(category::kVud3Transport, kLogDetail,
      [&] { return StringBuilder("Vud3Protocol::monitorConnection() timeout=") << silence << "mS"; });
  run.deliver([this](Connectable& above) {
    Vud3ConnectionLostVisitor lost(*this);
    above.doAccept(lost);
  });
}

}  // namespace kiv
