#include "transports/zez1/connections/Zez1Protocol.h"

#include <algorithm>

#include "framework/devices/DamagedJob.h"
#include "framework/log/Logger.h"
#include "transports/ip/LocalHost.h"
#include "transports/ip/SocketAddress.h"
#include "transports/zez1/connections/Zez1InternalVisitors.h"

namespace kiv {
namespace {

constexpr DWORD kAnswerPatience = 4000;

TraceScope<const char*> trace(const char* text) {
  return TraceScope(category::kZez1Transport, text);
}

template <class... Parts>
void logDetail(const char* text, const Parts&... parts) {
  log(category::kZez1Transport, kLogDetail, [&] { return (StringBuilder(text) << ... << parts); });
}

/// A status without a cache answers nothing.
bool isStatusAnswer(const Data& datagram) {
  const auto status = readZez1Status(datagram);
  return status && status->cachePacket.size() > 0;
}

/// For callers who hear 29 whatever keeps the device away.
int explainAbsence(int code) {
  return code == ERROR_ADDRESS_ALREADY_ASSOCIATED ? code : int{ERROR_WRITE_FAULT};
}

}  // namespace

void Zez1Protocol::doAccept(Visitor& visitor) {
  visitAs(&Zez1Visitor::doAtZez1Protocol, *this, visitor);
}

// Whoever asked goes on when those above have what came.
void Zez1Protocol::doAccept(Data& datagram) {
  auto frame = readZez1Frame(datagram);
  if (!frame) return;
  auto arrival = exchange_.examine(datagram);
  switch (frame->type) {
    case kZez1Status:
      if (auto status = readZez1Status(datagram); status->cachePacket.size() > 0 && isMeant(*status))
        passUp(status->cachePacket);
      break;
    case kZez1Taken:
      logDetail("Zez1Protocol::handleForwardDataAck() seq=", frame->number, ",", frame->detail);
      strays_.noteAcknowledgement(frame->number);
      break;
    case kZez1Refused:
      logDetail("Zez1Protocol::handleForwardDataNack() seq=", frame->number, ",", frame->detail);
      break;
    case kZez1Reply:
      handleReply(*frame);
      break;
  }
  if (arrival && arrival->isAnswer) exchange_.settle(std::move(arrival));
}

// What comes again, or too early, is answered with the number of the last that came in its turn.
void Zez1Protocol::handleReply(Zez1Frame& reply) {
  const bool isNext = reply.number == static_cast<BYTE>(receivedNumber_ + 1);
  if (isNext) receivedNumber_ = reply.number;
  send(makeZez1Frame(kZez1ReplyTaken, receivedNumber_));
  if (isNext && reply.content.size() > 0) passUp(reply.content);
}

int Zez1Protocol::send(Data frame) {
  passDown(frame);
  return frame.getStatus();
}

/// 1460 without an answer, 1227 when another device gives it, 1223 when somebody ended the waiting, and what the write
/// says when it fails.
int Zez1Protocol::askForStatus(Zez1FrameType type, DWORD patience, Zez1Status& status) {
  Exchange::Request request(exchange_, isStatusAnswer);
  if (int code = send(makeZez1Frame(type))) return code;
  switch (request.wait(patience)) {
    case Exchange::kAnswered:
      status = *readZez1Status(request.getReply());
      isReplaced_ = !isMeant(status);
      return isReplaced_ ? ERROR_ADDRESS_ALREADY_ASSOCIATED : ERROR_SUCCESS;
    case Exchange::kDisturbed:
      return ERROR_CANCELLED;
    default:
      return ERROR_TIMEOUT;
  }
}

// No datagram is empty.
void Zez1Protocol::noteAnswer() {
  auto arrival = exchange_.examine(Data());
  if (arrival && arrival->isAnswer) exchange_.settle(std::move(arrival));
}

/// For frames with the number of the next chunk. One that cannot be sent is waited for, too: the next one would come
/// too soon. The end of a command is not waited for any longer when that is answered: then the frame is a kZez1Reply.
std::optional<Zez1Frame> Zez1Protocol::askInSession(const Data& content, FrameTest isAnswer,
                                                    bool endsCommand) {
  Exchange::Request request(exchange_, [&](const Data& datagram) {
    if (datagram.size() == 0) return endsCommand;
    const auto frame = readZez1Frame(datagram);
    return frame && (frame->type == kZez1Refused || (frame->type == kZez1Taken && isAnswer(*frame)));
  });
  if (isClosed_ && !isLost_) return std::nullopt;  // whoever closes ends the waiting only once
  strays_.noteSent(sendNumber_, content);
  send(makeZez1Frame(kZez1Data, sendNumber_, content));
  if (request.wait(kAnswerPatience) != Exchange::kAnswered) return std::nullopt;
  const Data reply = request.getReply();
  return reply.size() == 0 ? Zez1Frame{kZez1Reply, 0, 0, {}} : readZez1Frame(reply);
}

int Zez1Protocol::doOpen() {
  auto scope = trace("Zez1Protocol::doOpen()");
  CriticalSectionLock request(request_);
  if (isLost_ && doubt_)
    if (int code = askAfterLoss()) return scope.result(code);
  if (!isLost_) forget();
  sendNumber_ = 1;
  receivedNumber_ = 0;
  misses_ = 0;
  owed_.clear();
  strays_.restart();
  int code = claimDevice();
  if (code == ERROR_SUCCESS) code = startKeepAlive();
  if (code == ERROR_SUCCESS) isLost_ = false;
  return scope.result(code);
}

// The device may have taken the last chunk before it was lost, and a new session would print that again. The old one
// still knows, if the device has kept it. A question for the cache finds that out and changes nothing.
int Zez1Protocol::askAfterLoss() {
  constexpr int kMostSilences = 5;
  Zez1Status status;
  if (int code = askForStatus(kZez1AskCache, kAnswerPatience, status)) return explainAbsence(code);
  std::optional<Zez1Frame> answer;
  if (isOwner(status)) {
    answer = askInSession({}, [](const Zez1Frame&) { return true; });
    if (answer && answer->type == kZez1Refused) return ERROR_BUSY;
    if (!answer && ++doubt_->silences < kMostSilences) return ERROR_WRITE_FAULT;
    // Any other number is that of another session, or was meant for another question.
    if (!answer || static_cast<BYTE>(sendNumber_ - answer->number) > 1) strays_.raiseAlarm();
  }
  const bool isTaken = answer && answer->number == sendNumber_;
  // An open that got no answer, or the close behind it, may have arrived behind the chunk and wiped out what the device
  // knew.
  if (!isTaken && unansweredOpen_ && doubt_->sent - *unansweredOpen_ < Zez1Strays::kLifetime)
    strays_.raiseAlarm();
  settleDoubt(isTaken);
  return ERROR_SUCCESS;
}

void Zez1Protocol::giveUp() {
  CriticalSectionLock request(request_);
  if (isLost_ && doubt_) send(makeZez1Frame(kZez1Close));
  forget();
}

void Zez1Protocol::forget() {
  if (doubt_) settleDoubt(false);
  delivered_.clear();
  strays_.takeAlarm();
  isLost_ = false;
}

// A device that names no owner gets more time. One that has not answered may have a session for us all the same, which
// would keep everybody away: so it is closed.
int Zez1Protocol::claimDevice() {
  constexpr int kAttempts = 5;
  constexpr DWORD kPause = 2000;
  int code = ERROR_WRITE_FAULT;
  int answer = ERROR_SUCCESS;
  for (int attempt = 0; attempt < kAttempts && answer != ERROR_CANCELLED; ++attempt) {
    Zez1Status status;
    answer = askForStatus(kZez1Open, kAnswerPatience, status);
    if (answer != ERROR_SUCCESS) unansweredOpen_ = GetTickCount();
    if (answer != ERROR_SUCCESS && code == ERROR_WRITE_FAULT) break;
    if (answer != ERROR_SUCCESS) continue;
    if (status.ownerAddress != 0) {
      logDetail("Zez1Protocol::doOpen() owner address=",
                SocketAddress(status.ownerAddress, status.ownerPort).toString());
      if (isOwner(status)) return ERROR_SUCCESS;
      endOrphanedSession(status);
      return ERROR_BUSY;
    }
    logDetail("Zez1Protocol::doOpen() owner address = 0.0.0.0");
    code = ERROR_BUSY;
    if (!pause(kPause)) answer = ERROR_CANCELLED;
  }
  if (answer != ERROR_SUCCESS) send(makeZez1Frame(kZez1Close));
  return answer == ERROR_ADDRESS_ALREADY_ASSOCIATED ? answer : code;
}

bool Zez1Protocol::isOwner(const Zez1Status& status) {
  Zez1LocalPortVisitor port(*this);
  acceptForSideB(port);
  return status.ownerPort == port.getPort() && LocalHost().isLocalAddress(status.ownerAddress);
}

// A session of this computer outlives its socket when the close was lost, or the program was killed. It would keep
// everybody away for good, since the device hears only its owner's close.
void Zez1Protocol::endOrphanedSession(const Zez1Status& status) {
  if (!LocalHost().isLocalAddress(status.ownerAddress)) return;
  Zez1OrphanVisitor orphan(*this, SocketAddress(status.ownerAddress, status.ownerPort));
  acceptForSideB(orphan);
}

/// False when somebody ended it.
bool Zez1Protocol::pause(DWORD milliseconds) {
  return Exchange::Request(exchange_, [](const Data&) { return false; }).wait(milliseconds) ==
         Exchange::kSilence;
}

int Zez1Protocol::startKeepAlive() {
  constexpr DWORD kInterval = 4000;
  auto keeper = std::make_unique<Reader>(*this, category::kZez1Transport, [this](ReaderRun& run) {
    while (run.sleep(kInterval)) run.deliver([this](Connectable& above) { keepAlive(above); });
  });
  isClosed_ = false;
  const int code = guard([&] { keeper->start(); });
  if (code == ERROR_SUCCESS) {
    keeper_.set(std::move(keeper));
  } else {
    isClosed_ = true;
    send(makeZez1Frame(kZez1Close));
  }
  return code;
}

void Zez1Protocol::keepAlive(Connectable& above) {
  if (!findLoss()) return;
  logDetail("Zez1Protocol::keepalive() launch ConnectionLost visitor");
  Zez1ConnectionLostVisitor lost(*this);
  above.doAccept(lost);
}

/// Answers true once.
bool Zez1Protocol::findLoss() {
  constexpr int kMost = 2;
  CriticalSectionLock request(request_);
  if (isClosed_ || askForNumber() != ERROR_TIMEOUT || isClosed_) return false;
  logDetail("Zez1Protocol::keepAlive() counter=", ++misses_);
  if (misses_ < kMost) return false;
  isClosed_ = isLost_ = true;
  return true;
}

int Zez1Protocol::doClose() {
  auto scope = trace("Zez1Protocol::doClose()");
  stopReading();
  CriticalSectionLock request(request_);
  return scope.result(isLost_ && doubt_ ? ERROR_SUCCESS : leaveDevice());
}

// Whatever else is lost can be made good; but a device that does not hear of this keeps everybody away, this computer
// too.
int Zez1Protocol::leaveDevice() {
  constexpr DWORD kRepetition = 1000;
  Zez1Status status;
  int code = ERROR_TIMEOUT;
  for (DWORD waited = 0; code == ERROR_TIMEOUT && waited < kAnswerPatience; waited += kRepetition)
    code = askForStatus(kZez1Close, kRepetition, status);
  return code;
}

void Zez1Protocol::stopReading() {
  constexpr DWORD kPatience = 5000;
  isClosed_ = true;
  stopWaiting();
  auto keeper = keeper_.change([](auto& keeper) { return std::exchange(keeper, nullptr); });
  if (keeper && !keeper->stop(kPatience))
    log(category::kZez1Transport, kLogError, "Zez1Protocol: the keep-alive thread is still busy");
}

int Zez1Protocol::getCache() {
  constexpr DWORD kPatience = 2000;
  auto scope = trace("Zez1Protocol::getCache()");
  CriticalSectionLock request(request_);
  Zez1Status status;
  const int code = askForStatus(kZez1AskCache, kPatience, status);
  return scope.result(code == ERROR_SUCCESS || code == ERROR_TIMEOUT ? code : explainAbsence(code));
}

void Zez1Protocol::write(Data& data, Content content) {
  const size_t size = data.size();
  int code = ERROR_SUCCESS;
  while (code == ERROR_SUCCESS && data.size() > 0) code = writeNext(data, content);
  data.setStatus(code);
  data.setAttribute(static_cast<int>(size - data.size()));
}

// Others may ask something between two chunks.
int Zez1Protocol::writeNext(Data& data, Content content) {
  CriticalSectionLock request(request_);
  if (isClosed_) return isReplaced_ ? ERROR_ADDRESS_ALREADY_ASSOCIATED : ERROR_TIMEOUT;
  if (doubt_)
    if (int code = askForNumber()) return code;
  if (owed_.size() > 0)
    if (int code = sendChunk(Data(owed_), kCommand, false)) return code;
  size_t size = content == kDocument ? skipDelivered(data) : 0;
  if (size == 0) {
    size = std::min(chunkSize_.get(), data.size());
    if (int code = sendChunk(Data(data.data(), size), content, size == data.size())) return code;
  }
  data.consume(size, false);
  if (!strays_.takeAlarm()) return ERROR_SUCCESS;
  log(category::kZez1Transport, kLogError, "Zez1Protocol: it is not known which bytes the printer has taken");
  return kDamagedJob;
}

// The writer may come back with smaller blocks.
size_t Zez1Protocol::skipDelivered(const Data& data) {
  if (!data.beginsWith(delivered_) && !delivered_.beginsWith(data)) delivered_.clear();
  const size_t size = std::min(delivered_.size(), data.size());
  delivered_.consume(size, false);
  return size;
}

// A refusal may be an old one, of which the network has kept a copy: so it leaves a doubt, too.
int Zez1Protocol::sendChunk(const Data& chunk, Content content, bool isLast) {
  logDetail("Zez1Protocol::doWrite() seq=", sendNumber_, ",0");
  const DWORD sent = GetTickCount();
  const auto answer = askInSession(
      chunk, [number = sendNumber_](const Zez1Frame& taken) { return taken.number == number; },
      content == kCommand && isLast);
  const bool isTaken = answer && answer->type == kZez1Taken;
  chunkSize_.adjust(chunk.size(), isTaken);
  if (isTaken) {
    ++sendNumber_;
    owed_.clear();
    return ERROR_SUCCESS;
  }
  doubt_ = Doubt{chunk, content, sent, answer && answer->type == kZez1Reply};
  return answer && answer->type == kZez1Refused ? ERROR_INSUFFICIENT_BUFFER : ERROR_TIMEOUT;
}

/// Asks which chunk the device has taken last, and settles with that what became of a doubtful one. 1460 without an
/// answer, 122 when it refuses to take more: then the doubt stays.
int Zez1Protocol::askForNumber() {
  logDetail("Zez1Protocol::keepalive sending frame ", sendNumber_, ",0");
  const auto answer = askInSession({}, [number = sendNumber_](const Zez1Frame& taken) {
    return taken.number == number || taken.number == static_cast<BYTE>(number - 1);
  });
  if (!answer) return ERROR_TIMEOUT;
  misses_ = 0;
  const bool isRefused = answer->type == kZez1Refused;
  logDetail(isRefused ? "Zez1Protocol::handleForwardDataNack() keepalive response"
                      : "Zez1Protocol::handleForwardDataAck() keepalive response");
  if (isRefused) return ERROR_INSUFFICIENT_BUFFER;
  if (doubt_) settleDoubt(answer->number == sendNumber_);
  return ERROR_SUCCESS;
}

void Zez1Protocol::settleDoubt(bool isTaken) {
  const Doubt doubt = *std::exchange(doubt_, std::nullopt);
  if (!isTaken) {
    if (doubt.isAnswered) owed_ = doubt.chunk;
    // The same bytes again do no harm, whichever copy it takes.
    if (strays_.isDenialDoubtful(sendNumber_)) chunkSize_.insistOn(doubt.chunk.size());
    return strays_.add(sendNumber_, doubt.chunk, doubt.sent);
  }
  owed_.clear();
  strays_.noteUnheard(sendNumber_++);
  if (doubt.content == kDocument) delivered_ = doubt.chunk;
}

}  // namespace kiv
