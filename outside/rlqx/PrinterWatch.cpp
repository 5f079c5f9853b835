#include "outside/rlqx/PrinterWatch.h"

#include <algorithm>
#include <bit>

#include "framework/base/Exception.h"
#include "framework/base/Lowercase.h"
#include "outside/rlqx/PrinterQueue.h"
#include "protocols/npa/CpdPrinterAlert.h"
#include "protocols/npa/CpdPrinterCache.h"
#include "protocols/npa/NpaCommands.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "setup/Product.h"

namespace kiv {
namespace {

/// The first question after a pulled cable may still be answered from the system's memory, and a window is to show
/// within 10 seconds that the printer has gone.
constexpr DWORD kSecond = 1000, kRest = 4 * kSecond, kRestOnNetwork = 60 * kSecond;

constexpr BYTE kForgetChanges[] = {0xA5, 0, 3, 0x50, 0xE0, 0xA0};
/// What the system leaves away before the answers of printers on the network.
constexpr BYTE kAnswerHeader[] = {0xA5, 0, 0, 0x40, 0xE0, 0x81, 0, 0xF0};

constexpr struct {
  const char* transport;
  PORTINFO::Type type;
} kPortTypes[] = {{"usb1", PORTINFO::kUsb},
                  {"par1", PORTINFO::kParallel},
                  {"vud3", PORTINFO::kNetwork},
                  {"zez1", PORTINFO::kNetwork},
                  {"ipv4", PORTINFO::kNetwork}};

/// The system's host has gone, and the next one knows nobody.
bool meansLostHost(int code) {
  return code == RPC_S_SERVER_UNAVAILABLE || code == RPC_S_CALL_FAILED;
}

}  // namespace

PrinterWatch::PrinterWatch(const std::string& printer, const std::string& port, std::function<void()> tell)
    : printer_(printer), port_(port), tell_(std::move(tell)), thread_([this](ThreadRun&) { return run(); }) {
  own_ = this;
  thread_.launch();
}

void PrinterWatch::hear(std::invocable<PrinterFacts&> auto step) {
  ++heard_;
  facts_.change(step);
  tell_();
  wake_.set();
}

void PrinterWatch::askOften(bool isWanted) {
  asksOften_ = isWanted;
  if (isWanted) wake_.set();
}

void PrinterWatch::forgetChanges() {
  mustForget_ = true;
  hear([](PrinterFacts& facts) {
    if (facts.supplies) facts.supplies->areChanged = {};
  });
}

// ---- what the system tells: nobody here may call it -------------------------------------------------------------

int PrinterWatch::onAlert(DWORD, const BYTE* bytes, DWORD size, LONG) {
  return guard([&] {
    const Data alert(bytes, size);
    if (CpdPrinterAlert::isPorAlert(alert)) own_->isRegistered_ = false;
    own_->hear([&](PrinterFacts& facts) { facts.takeAlert(alert); });
  });
}

int PrinterWatch::onNotification(DWORD, DWORD category, DWORD id, const BYTE*, DWORD, LONG) {
  return guard([&] {
    if (category != PRINTER_NOTIFICATIONS) return;
    own_->hear([&](PrinterFacts& facts) {
      if (id <= PRINTER_IDLE_AND_OKAY) facts.state = static_cast<LONG>(id);
    });
  });
}

// ---- the thread ---------------------------------------------------------------------------------------------------

DWORD PrinterWatch::run() {
  const auto note = [this](std::optional<DWORD> askedAt) {
    facts_.change([=](PrinterFacts& facts) { facts.askedAt = askedAt; });
  };
  note(GetTickCount());
  begin();
  for (;;) {
    DWORD rest = kRest;
    note(GetTickCount());
    guard([&] { rest = look(); });
    note({});
    first_.set();
    tell_();
    wake_.wait(rest);
  }
}

void PrinterWatch::begin() {
  isOpen_ = isRegistered_ = false;
  client_.emplace(PRODUCT_PREFIX "vevo.dll", "", false).initialize();
}

DWORD PrinterWatch::look() {
  if (!device_)
    if (int code = find()) return fail(code), kRest;
  const DWORD heard = heard_;
  const PrinterFacts before = facts_.get();
  LONG state = before.state;
  client_->getCurrentStatePrinter(device_, &state);
  using Progress = PrinterQueue::Progress;
  const Progress progress = PrinterQueue(printer_).getProgress();
  const bool isOnNetwork = before.portType == PORTINFO::kNetwork;
  facts_.change([&](PrinterFacts& facts) {
    if (heard == heard_) facts.state = state;
    facts.standsStill = progress == Progress::kStandsStill;
    facts.askedAt = GetTickCount();  // the system has answered; now it is the printer's turn
  });
  if (isDue(isOnNetwork, state != before.state)) {
    // Without paper the question takes seconds: what is known by now is told before.
    tell_();
    Data answer;
    int code = ask(isOnNetwork, answer);
    if (isOnNetwork && isSearchDue(code)) {
      // One with two hardware addresses passes for another printer until a search has found it.
      if (code != ERROR_ADDRESS_ALREADY_ASSOCIATED) {
        take(code, answer, heard);
        tell_();
      }
      client_->discovery(getText(property::kTransport).c_str(), "");
      code = ask(isOnNetwork, answer);
    }
    take(code, answer, heard);
    if (meansLostHost(code)) begin();
  }
  const bool isPrinting = state != PRINTER_IDLE_AND_OKAY || progress != Progress::kNone;
  return isPrinting || asksOften_ ? kSecond : kRest;
}

int PrinterWatch::find() {
  DWORD device = 0;
  if (int code = client_->enumSpecificPrinter(port_.c_str(), &device)) return code;
  device_ = device;
  const std::string transport = toLower(getText(property::kTransport));
  const std::string serialNumber = getText(property::kSerialNumber);
  facts_.change([&](PrinterFacts& facts) {
    facts.portType = PORTINFO::kUnknown;
    for (auto& known : kPortTypes)
      if (transport == known.transport) facts.portType = known.type;
    facts.serialNumber = serialNumber;
  });
  return ERROR_SUCCESS;
}

void PrinterWatch::fail(int code) {
  facts_.change([=](PrinterFacts& facts) {
    facts.code = code;
    if (code == static_cast<int>(ERROR_UNKNOWN_PORT)) facts.portType = PORTINFO::kUnknown;
  });
  if (meansLostHost(code)) begin();
}

std::string PrinterWatch::getText(const char* property) {
  char text[MAX_PATH] = "";
  LONG length = 0;
  return client_->getStringPrinter(device_, property, text, LONG{sizeof text}, &length) == ERROR_SUCCESS
             ? text
             : "";
}

bool PrinterWatch::isDue(bool isOnNetwork, bool hasChanged) {
  const DWORD now = GetTickCount();
  if (isOnNetwork && askedAt_ && !hasChanged && !asksOften_ && now - askedAt_ < kRestOnNetwork) return false;
  askedAt_ = now;
  return true;
}

/// A router may have given it another address. But all devices hear a search, and a printer may be off for days: so the
/// first question without an answer has one, the second, the fourth, the eighth, and then each sixteenth.
bool PrinterWatch::isSearchDue(int code) {
  constexpr unsigned kLongest = 16;
  misses_ = PrinterFacts::hasMissed(code) && !meansLostHost(code) ? misses_ + 1 : 0;
  return misses_ > 0 && misses_ % std::min(std::bit_floor(misses_), kLongest) == 0;
}

/// Both fail for a while: the open while the printer is away, the registration during a document.
int PrinterWatch::listen() {
  if (!isOpen_)
    if (int code = client_->openPrinter(device_)) return code;
  isOpen_ = true;
  if (isRegistered_.exchange(true)) return ERROR_SUCCESS;
  const bool hasAlerts =
      client_->registerForAlertsPrinter(device_, LONG{ALERTS_PRINTER_INKJET}, &onAlert) == ERROR_SUCCESS;
  const bool hasNotifications = client_->registerForNotificationsPrinter(device_, LONG{PRINTER_NOTIFICATIONS},
                                                                         &onNotification) == ERROR_SUCCESS;
  if (!hasAlerts || !hasNotifications) isRegistered_ = false;
  return ERROR_SUCCESS;
}

int PrinterWatch::exchange(const Data& request, Data& reply) {
  BYTE buffer[1024];
  LONG size = 0;
  const int code = client_->exchangeNpaPrinter(device_, request.data(), static_cast<LONG>(request.size()),
                                               buffer, LONG{sizeof buffer}, &size);
  if (code == ERROR_SUCCESS) reply.assign(buffer, static_cast<size_t>(size));
  return code;
}

/// The printer forgets its changes only then.
void PrinterWatch::tellThatChangesAreSeen() {
  if (!isOpen_ && client_->openPrinter(device_) != ERROR_SUCCESS) return;
  Data reply;
  if (exchange(Data(kForgetChanges, sizeof kForgetChanges), reply) == ERROR_SUCCESS) mustForget_ = false;
  if (!isOpen_) client_->closePrinter(device_);
}

int PrinterWatch::ask(bool isOnNetwork, Data& answer) {
  const int code = isOnNetwork ? ERROR_SUCCESS : listen();
  if (code != ERROR_SUCCESS) return code;
  if (mustForget_) tellThatChangesAreSeen();
  if (isOnNetwork) {
    // An open printer is taken for all other computers, so it stays closed. What lies in the cache is fresh there.
    BYTE buffer[1024];
    LONG size = 0;
    if (int refusal = client_->getCachePrinter(device_, buffer, LONG{sizeof buffer}, &size)) return refusal;
    answer.assign(kAnswerHeader, sizeof kAnswerHeader);
    answer.append(buffer, static_cast<size_t>(size));
    return ERROR_SUCCESS;
  }
  return exchange(GetCacheCommand().data(), answer);
}

/// What the printer has said by itself meanwhile is newer.
void PrinterWatch::take(int code, const Data& answer, DWORD heard) {
  facts_.change([&](PrinterFacts& facts) {
    if (heard != heard_) return;
    facts.code = code;
    if (code == ERROR_SUCCESS) facts.takeAnswer(answer);
    if (mustForget_ && facts.supplies) facts.supplies->areChanged = {};
  });
}

}  // namespace kiv
