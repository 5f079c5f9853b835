#include "transports/vud3/connections/Vud3PrintSession.h"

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
  auto locate = [&](const std::string& printer) {
    return Vud3Discoverer::getInstance().locate(printer, run);
  };
  auto setAddress = [this](DWORD address) {
    Vud3AddressVisitor next(*this, address);
    acceptForSideB(next);
  };
  auto logAlert = [](const Data& alert) {
    log(category::kVud3Transport, kLogDetail,
        [&] { return StringBuilder("Vud3PrintSession::doRecoverSession() sending POR alert=") << alert; });
  };
  letArrive(run);
  trace.setResult(recoverPrinter(link_, transportString_, run, {locate, setAddress, logAlert}));
}

// What the printer has not got comes again over the next connection. But it may be there after all, as behind a sleep
// of the computer or a cable that was out, and take more while that is counted; and what it has taken is only known
// when it says something again. Once it is back, two minutes may pass until the system tries again to send. Without it,
// the connection ends by itself after a quarter of an hour.
void Vud3PrintSession::letArrive(ReaderRun& run) {
  constexpr int kPatience = 12;  // so often in a row, ten seconds apart, it is found and says nothing
  std::string printer;
  run.whileOwned([&] { printer = transportString_; });
  for (int sightings = 0; sightings < kPatience && isSilent(run);) {
    std::optional<DWORD> address;
    run.attempt([&] { address = Vud3Discoverer::getInstance().locate(printer, run); });
    if (address && address != getNumber(printer, property::kIpAddress)) return;
    sightings = address ? sightings + 1 : 0;
  }
}

/// Waits until the printer has not taken anything for ten seconds, and answers whether it has not said anything either.
/// False at once when it has all, or its connection has ended.
bool Vud3PrintSession::isSilent(ReaderRun& run) {
  constexpr DWORD kLook = 100, kPatience = 10'000;
  size_t left = SIZE_MAX;
  DWORD silence = 0;
  for (DWORD waited = 0; waited < kPatience; waited += kLook) {
    Vud3LastDataVisitor last(*this);
    run.deliver([&](Connectable&) { acceptForSideB(last); });
    if (last.getLeft() < left) waited = 0;
    left = last.getLeft();
    silence = last.getSilence();
    if (left == 0 || !run.sleep(kLook)) return false;
  }
  return silence >= kPatience;
}

}  // namespace kiv
