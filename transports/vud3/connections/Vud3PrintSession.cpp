#include "transports/vud3/connections/Vud3PrintSession.h"

#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/ip/NetworkPrinter.h"
#include "transports/vud3/connections/Vud3InternalVisitors.h"
#include "transports/vud3/search/Vud3Discoverer.h"

namespace kiv {
Vud3PrintSession::Vud3PrintSession(const std::string& transportString)
    : transportString_(transportString),
      link_(
          *this, category::kVud3Transport, [this](ReaderRun& run) { doRecoverSession(run); },
          [this] {
            Vud3ConnectedVisitor end(*this, false);
            acceptForSideB(end);
          }) {}

int Vud3PrintSession::doClose() {
  constexpr DWORD kPatience = 3000;
  Vud3ArrivalVisitor arrival(*this, kPatience);
  acceptForSideB(arrival);
  const int code = link_.close();
  Vud3JobOverVisitor over(*this);
  acceptForSideB(over);
  return code;
}

int Vud3PrintSession::onConnectionLost() {
  TraceScope trace(category::kVud3Transport, "Vud3PrintSession::onConnectionLost()");
  link_.startRecovery();
  return trace.result(ERROR_SUCCESS);
}

void Vud3PrintSession::doRecoverSession(ReaderRun& run) {
  TraceScope trace(category::kVud3Transport, "Vud3PrintSession::doRecoverSession()");
  auto logAlert = [](const Data& alert) {
    log(category::kVud3Transport, kLogDetail,
        [&] { return StringBuilder("Vud3PrintSession::doRecoverSession() sending POR alert=") << alert; });
  };
  trace.setResult(recoverPrinter(link_, run, {[&] { followPrinter(run); }, logAlert}));
}

// An open that fails has the system search for the printer. But as long as one client has it open, nobody's open
// fails, and documents would wait for ever at an address that it has left.
void Vud3PrintSession::followPrinter(ReaderRun& run) {
  std::string printer;
  std::optional<DWORD> address;
  if (run.whileOwned([&] { printer = transportString_; }) && !run.isStopping())
    run.attempt([&] { address = Vud3Discoverer::getInstance().locate(printer, run); });
  if (!address) return;
  run.deliver([&](Connectable& above) {
    if (setLongProperty(printer, property::kIpAddress, *address); printer != transportString_) {
      Vud3MovedVisitor moved(*this, transportString_ = printer);
      above.doAccept(moved);
    }
    Vud3AddressVisitor next(*this, *address);
    acceptForSideB(next);
  });
}

}  // namespace kiv
