#include "transports/usb/search/UsbBidiPrinter.h"

#include "framework/base/Guarded.h"
#include "framework/devices/PrintAdapter.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"
#include "protocols/npa/NpaCommands.h"
#include "transports/usb/connections/Usb1ConnectionManager.h"
#include "transports/usb/connections/Usb1VisitorManager.h"
#include "transports/usb/search/SilentPrinters.h"

namespace kiv {
namespace {

/// Stands on top of the connection, where the printer's answer arrives on the connection's read thread. That
/// keeps it while it delivers, for the search may be over then.
class Listener : public PrintAdapter, public std::enable_shared_from_this<Listener> {
public:
  using ReadAnswer = bool (*)(const Data& reply, std::string& number);

  Listener(std::string name, ReadAnswer readAnswer)
      : name_(std::move(name)), readAnswer_(std::move(readAnswer)) {}

  std::shared_ptr<void> hold() override { return weak_from_this().lock(); }

  using PrintAdapter::doAccept;
  void doAccept(Data& data) override {
    TraceScope trace(category::kUsb1Transport, [this] { return name_ + "::doAccept: "; });
    if (!acceptData_) return trace.log("acceptData==false");
    trace.log([&] { return "data=" + toHexString(data.data(), static_cast<int>(data.size()), true); });
    std::string number = number_.get();
    if (!readAnswer_(data, number)) return;
    acceptData_ = false;
    hasAnswer_ = true;
    number_.set(number);
    trace.log([&] { return "serialNumber =" + number + "."; });
  }

  void expectAnswer() { acceptData_ = true; }
  bool hasAnswer() const { return hasAnswer_; }
  std::string getNumber() const { return number_.get(); }

private:
  const std::string name_;
  const ReadAnswer readAnswer_;
  std::atomic<bool> acceptData_ = false, hasAnswer_ = false;
  Guarded<std::string> number_;
};

/// A connection to the printer for the length of a scope.
class Conversation {
public:
  Conversation(Listener& listener, const std::string& transportString)
      : listener_(listener),
        connection_(connections().forceGet(&listener, transportString, connection::kBidi)) {}
  ~Conversation() {
    if (isOpen_) guard([this] { connection_->release(); });
    guard([this] { connections().doRelease(connection_); });
  }
  Conversation(const Conversation&) = delete;

  int open() {
    int code = connection_->open();
    isOpen_ = code == ERROR_SUCCESS;
    return code;
  }
  /// The answer is there when this returns, if it comes at all.
  int send(const char* visitorName, Data packet) {
    auto release = [](Visitor* visitor) { Usb1VisitorManager::getInstance().doRelease(visitor); };
    std::unique_ptr<Visitor, decltype(release)> visitor(Usb1VisitorManager::getInstance().doGet(visitorName),
                                                        release);
    visitor->setData(&packet);
    visitor->setDevice(&listener_);
    connection_->doAccept(*visitor);
    return visitor->getResult();
  }

private:
  static Usb1ConnectionManager& connections() { return Usb1ConnectionManager::getInstance(); }

  Listener& listener_;
  Connectable* const connection_;
  bool isOpen_ = false;
};

thread_local int unaskedScopes = 0;

}  // namespace

UsbBidiPrinter::Unasked::Unasked() {
  ++unaskedScopes;
}

UsbBidiPrinter::Unasked::~Unasked() {
  --unaskedScopes;
}

std::string UsbBidiPrinter::findSerialNumber() const {
  TraceScope trace(category::kUsb1Transport, [this] { return getUsbName() + "::getSerialNumber: "; });
  const std::string windows = getSerialNumber(), stored = getStoredSerialNumber();
  std::string number = readTextSetting(question_.developmentSetting, kUsbSettings);
  if (!number.empty()) {
    trace.log([&] { return StringBuilder(question_.developmentSetting) << " set."; });
  } else if (!stored.empty() && (windows.empty() || windows == stored)) {
    number = stored;
    trace.log("Found in store.");
  } else if (unaskedScopes > 0 && !windows.empty()) {
    number = windows;
  } else {
    number = askPrinter();
    if (number.empty() && !stored.empty())
      number = windows;  // busy perhaps, but it is not the one in the store
  }
  trace.setResult(number);
  return number;
}

std::string UsbBidiPrinter::askPrinter() const {
  SilentPrinters& silent = SilentPrinters::getInstance();
  const std::string name = SilentPrinters::nameOf(getDevicePath());  // before another one is plugged in there
  if (silent.has(name)) {
    log(category::kUsb1Transport, kLogDetail,
        [&] { return getUsbName() + "::getSerialNumber: It has just left that unanswered."; });
    return "";
  }
  auto listener = std::make_shared<Listener>(getUsbName(), question_.readAnswer);
  Conversation printer(*listener, getProperties());
  if (int code = printer.open()) {
    log(category::kUsb1Transport, kLogDetail, [&] {
      return StringBuilder(getUsbName())
             << "::getSerialNumber: Unable to open a connection rc=" << code << ".";
    });
    return "";
  }
  if (!question_.needsNpaMode ||
      printer.send(visitor::kStartNpaMode, StartNpaModeCommand().data()) == ERROR_SUCCESS) {
    listener->expectAnswer();
    printer.send(visitor::kNpaData, question_.request);
  }
  if (!listener->hasAnswer() && !name.empty()) silent.add(name);
  return listener->getNumber();
}

}  // namespace kiv
