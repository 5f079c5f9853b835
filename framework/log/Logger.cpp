#include "framework/log/Logger.h"

#include <atomic>
#include <memory>

#include "framework/log/RegistryLogger.h"
#include "framework/settings/LocalizedSettings.h"

namespace kiv {
namespace {

std::unique_ptr<BasicLogger> owner;  // changes only while the module starts or ends
std::atomic<BasicLogger*> instance = nullptr;
std::atomic<int> users = 0;

// Hands the module's logger, if there is one, to `use`. A thread that is late to end may log while the module
// is torn down: whoever got the logger in time keeps it until the call is over. The last error stays, for a
// line may stand between a failed call and the look at its code.
template <class Use>
void withLogger(Use use) noexcept {
  if (!instance) return;  // uncounted: destroyInstance waits for those who came before it only
  DWORD lastError = GetLastError();
  ++users;
  if (BasicLogger* logger = instance) guard([&] { use(*logger); });
  if (--users == 0 && !instance) users.notify_all();
  SetLastError(lastError);
}

}  // namespace

void BasicLogger::createInstance() {
  if (owner) return;
  owner = std::make_unique<RegistryLogger>();
  instance = owner.get();
}

BasicLogger& BasicLogger::getInstance() {
  if (BasicLogger* logger = instance) return *logger;
  throw Win32Exception("BasicLogger::getInstance()", ERROR_INVALID_FUNCTION);
}

void BasicLogger::destroyInstance() {
  instance = nullptr;
  for (int left = users; left != 0; left = users) users.wait(left);
  owner.reset();
}

bool shouldLog(const LogCategory& category, DWORD level) noexcept {
  bool on = false;
  withLogger([&](BasicLogger& logger) {
    on = logger.isEnabled(category, level) && LocalizedSettings().isProductKeyPresent();
  });
  return on;
}

void writeLog(const LogCategory& category, DWORD level, const std::string& text) noexcept {
  withLogger([&](BasicLogger& logger) { logger.log(category, level, text); });
}

bool Trace::isOn(DWORD level) const noexcept {
  bool on = false;
  withLogger([&](BasicLogger& logger) { on = logger.isEnabled(category_, level); });
  return on;
}

void Trace::begin(std::string text) {
  text_ = std::move(text);
  withLogger([this](BasicLogger& logger) {
    logger.log(category_, level_, "+" + text_);
    logger.increaseIndent();
    active_ = true;
  });
}

Trace::~Trace() {
  if (!active_) return;
  withLogger([this](BasicLogger& logger) {
    logger.decreaseIndent();
    logger.log(category_, level_, "-" + text_ + (result_.empty() ? "" : " rc=" + result_));
  });
}

void Trace::setResult(int code) {
  setResult(std::to_string(code));
}
void Trace::setResult(const std::string& text) {
  result_ = text;
}

int Trace::result(int code) {
  setResult(code);
  return code;
}

}  // namespace kiv
