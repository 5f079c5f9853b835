#include "transports/zez1/connections/Zez1Session.h"

#include "transports/ip/NetworkPrinter.h"
#include "transports/zez1/connections/Zez1InternalVisitors.h"
#include "transports/zez1/search/Zez1Discoverer.h"

namespace kiv {

Zez1Session::Zez1Session(const std::string& transportString)
    : transportString_(transportString),
      link_(
          *this, category::kZez1Transport, [this](ReaderRun& run) { doSessionRecovery(run); },
          [this] {
            Zez1StopWaitingVisitor stop(*this);
            acceptForSideB(stop);
          }) {}

void Zez1Session::doWrite(Data& data) {
  TraceScope trace(category::kZez1Transport, "Zez1Session::doWrite(data)");
  passDown(data);
  trace.setResult(data.getStatus());
}

int Zez1Session::doOpen() {
  log(category::kZez1Transport, kLogDetail, "Zez1Session::doOpen()");
  return link_.open();
}

int Zez1Session::doClose() {
  log(category::kZez1Transport, kLogDetail, "Zez1Session::doClose()");
  const int code = link_.close();
  Zez1GiveUpVisitor giveUp(*this);
  acceptForSideB(giveUp);
  return code;
}

void Zez1Session::doSessionRecovery(ReaderRun& run) {
  log(category::kZez1Transport, kLogDetail, "Zez1Session::doSessionRecovery()");
  auto locate = [&](const std::string& printer) {
    return Zez1Discoverer::getInstance().locate(printer, run);
  };
  auto setAddress = [this](DWORD address) {
    Zez1AddressVisitor next(*this, address);
    acceptForSideB(next);
  };
  if (recoverPrinter(link_, transportString_, run, {locate, setAddress}) == ERROR_SUCCESS)
    log(category::kZez1Transport, kLogDetail, "Zez1Session::session recovered");
}

}  // namespace kiv
