#include "core/printing/BpdPrinter.h"

#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"
#include "framework/threads/MutexLock.h"
#include "protocols/bytes/ByteReader.h"

namespace kiv {
namespace {

constexpr DWORD kExchangePatience = 4000;

}  // namespace

BpdPrinter::BpdPrinter() : states_(*this, BpdPrinterState::closed()) {
  currentState().doEnterState(*this);
}

int BpdPrinter::doHook(Notification& notification) {
  notify(notification);
  return ERROR_SUCCESS;
}

template <class Operation, class... Arguments>
int BpdPrinter::run(Operation operation, Arguments&&... arguments) {
  CriticalSectionLock lock(states_.getLock());
  if (operations_++ == 0) turn_.acquire(INFINITE);
  int code = guard([&] { return states_.run(operation, std::forward<Arguments>(arguments)...); });
  if (--operations_ == 0) turn_.release();
  return code;
}

int BpdPrinter::doOpen() {
  return gate_.countOpen(use_.openCount, [this] { return run(&BpdPrinterState::doOpen); });
}

int BpdPrinter::doClose() {
  return gate_.countClose(use_.openCount, [this] { return run(&BpdPrinterState::doClose); });
}

void BpdPrinter::setCurrentState(const BpdPrinterState& state) {
  if (&state == &BpdPrinterState::open() || &state == &BpdPrinterState::closed()) gate_.open();
  states_.enter(state);
}

int BpdPrinter::doStartJob(const PrintJobInfo& job) {
  return gate_.startJob([&] { return run(&BpdPrinterState::doStartJob, job); });
}

/// During a job a command goes between two of its blocks, or is given up.
int BpdPrinter::doExchangeNpa(Data& request, Data& reply) {
  int code = ERROR_SUCCESS;
  if (gate_.enter([&] { code = run(&BpdPrinterState::doExchangeNpa, request, reply); })) return code;
  MutexLock turn(turn_, kExchangePatience);
  return turn.isLocked() ? currentState().doExchangeNpa(*this, request, reply) : ERROR_TIMEOUT;
}

int BpdPrinter::doGetCache(Data&) {
  log(category::kServer, kLogDetail,
      [this] { return StringBuilder("BpdPrinter::doGetCache(handle=") << getHandle() << ") called"; });
  return ERROR_INVALID_FUNCTION;
}

int BpdPrinter::doGetCurrentState(LONG& state) {
  TraceScope trace(category::kServer,
                   [this] { return StringBuilder("doGetCurrentState(handle=") << getHandle() << ")"; });
  state = currentState().stateCode();
  trace.setResult((StringBuilder("ERROR_SUCCESS, state=") << state).str());
  return ERROR_SUCCESS;
}

NotificationTask& BpdPrinter::getNotificationTask() {
  CriticalSectionLock lock(taskLock_);
  if (!notificationTask_) notificationTask_ = std::make_unique<NotificationTask>(getHandle());
  return *notificationTask_;
}

void BpdPrinter::forgetClients() {
  alertTask_.forgetClients();
  getNotificationTask().forgetClients();
}

void BpdPrinter::setBidiAllowed(bool allowed) {
  log(category::kServer, kLogDetail,
      [&] { return StringBuilder("BpdPrinter::setBidiAllowed(") << allowed << ") handle=" << getHandle(); });
  storeBidiAllowed(allowed);
}

int BpdPrinter::getAccountNumber(const Data& data, std::string& number) {
  constexpr std::string_view kMarker = "\n@PJL LJOBINFO ACCOUNTNUMBER = ";  // and the number in quotes
  constexpr size_t kLongestNumber = 21;
  auto tell = [this](const char* outcome, const std::string& found) {
    log(category::kServer, kLogDetail, [&] {
      return StringBuilder("BpdPrinter::getAccountNumber(handle=")
             << getHandle() << ") @PJL LJOBINFO ACCOUNTNUMBER " << outcome << found;
    });
  };
  const DWORD limit = readSetting("JobAccountMarker", 500);
  const std::string_view bytes = textOf(data);
  const size_t marker = bytes.find(kMarker), quote = marker + kMarker.size();
  if (marker == bytes.npos || marker > limit || quote >= bytes.size()) {
    tell("was NOT found in print data", "");
    return ERROR_NOT_FOUND;
  }
  std::string_view rest = bytes.substr(quote + 1, kLongestNumber);
  number = rest.substr(0, rest.find('"'));
  tell("was found in print data:", number);
  return ERROR_SUCCESS;
}

}  // namespace kiv
