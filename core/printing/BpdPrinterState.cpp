#include "core/printing/BpdPrinterState.h"

#include "core/device/BidiTask.h"
#include "core/device/DeviceCall.h"
#include "core/device/DeviceRecords.h"
#include "core/device/DiscoveryManager.h"
#include "core/printing/BpdEndPrintJobTask.h"
#include "core/printing/BpdNamePrintJobTask.h"
#include "core/printing/BpdPrinter.h"
#include "core/printing/BpdStartPrintJobTask.h"
#include "core/printing/DcSummaryTask.h"
#include "core/printing/StartNpaModeTask.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

void logCall(const char* operation, BpdPrinter& printer) {
  log(category::kServer, kLogDetail, describeStateCall(operation, printer));
}

class BpdPrinterClosed : public BpdPrinterState {
  void doEnterState(BpdPrinter& printer) const override {
    logCall("BpdPrinterClosed::doEnterState", printer);
  }
  int doOpen(BpdPrinter& printer) const override;
};

class BpdPrinterOpen : public BpdPrinterState {
  void doEnterState(BpdPrinter& printer) const override { logCall("BpdPrinterOpen::doEnterState", printer); }
  int doOpen(BpdPrinter& printer) const override;
  int doClose(BpdPrinter& printer) const override;
  int doStartJob(BpdPrinter& printer, const PrintJobInfo& job) const override;
  int doExchangeNpa(BpdPrinter& printer, Data& request, Data& reply) const override;
};

class BpdPrinterPrinting : public BpdPrinterState {
  void doEnterState(BpdPrinter& printer) const override {
    logCall("BpdPrinterPrinting::doEnterState", printer);
  }
  int doPrint(BpdPrinter& printer, Data& data) const override;
  int doEndJob(BpdPrinter& printer) const override;
  int doCancelPrint(BpdPrinter& printer) const override;
  int doExchangeNpa(BpdPrinter& printer, Data& request, Data& reply) const override;
};

class BpdPrinterPrintingError : public BpdPrinterState {
  void doEnterState(BpdPrinter& printer) const override;
  int doPrint(BpdPrinter& printer, Data& data) const override;
  int doEndJob(BpdPrinter& printer) const override;
  int doCancelPrint(BpdPrinter& printer) const override;
};

class BpdPrinterPrintCanceled : public BpdPrinterState {
  void doEnterState(BpdPrinter& printer) const override {
    logCall("BpdPrinterPrintCanceled::doEnterState", printer);
  }
  int doPrint(BpdPrinter& printer, Data& data) const override;
  int doEndJob(BpdPrinter& printer) const override;
};

const BpdPrinterClosed kClosed;
const BpdPrinterOpen kOpen;
const BpdPrinterPrinting kPrinting;
const BpdPrinterPrintingError kPrintingError;
const BpdPrinterPrintCanceled kPrintCanceled;

}  // namespace

const BpdPrinterState& BpdPrinterState::closed() {
  return kClosed;
}

const BpdPrinterState& BpdPrinterState::open() {
  return kOpen;
}

int BpdPrinterState::refuse(const char* operation, BpdPrinter& printer) const {
  const bool isExchange = std::string_view(operation) == "doExchangeNpa";
  log(category::kServer, kLogDetail, [&] {
    return StringBuilder("BpdPrinterState::") << operation << "(handle=" << printer.getHandle() << ")"
                                              << (isExchange ? "" : " ") << "rc=QEN_ERROR_INVALID_FUNCTION.";
  });
  return ERROR_INVALID_FUNCTION;
}

namespace {

/// A device that was stored without having been seen may have gone, or changed its address: it is looked for
/// before its first use. Answers 1 when it still has not been seen.
int verify(BpdPrinter& printer) {
  const std::string properties = printer.getProperties();
  DWORD unverified = 0;
  if (getLongProperty(properties, property::kUnverified, unverified) != ERROR_SUCCESS) return ERROR_SUCCESS;
  DiscoveryManager::getInstance().discoverSpecific(properties);
  std::string record;
  if (DeviceRecords::getInstance().getPrinter(printer.getHandle(), record) != ERROR_SUCCESS)
    return ERROR_INVALID_FUNCTION;
  if (getLongProperty(record, property::kUnverified, unverified) == ERROR_SUCCESS && unverified != 0)
    return ERROR_INVALID_FUNCTION;
  printer.setProperties(record);
  return ERROR_SUCCESS;
}

int askForNpaMode(BpdPrinter& printer, Connectable& bidi) {
  Data mode(4, 0xFF);  // a transport that leaves it so has a printer that understands NPA
  if (int code = visit(printer, bidi, visitor::kGetNpaMode, &mode)) return code;
  const bool understandsNpa = ByteReader(mode).big32(0) != 0;
  if (understandsNpa) {
    printer.getUse().npaMode = true;
    Data request, reply;
    DcSummaryTask(printer, bidi, request, reply).doExecute();
  }
  printer.setBidiAllowed(understandsNpa);
  return ERROR_SUCCESS;
}

int BpdPrinterClosed::doOpen(BpdPrinter& printer) const {
  TraceScope trace(category::kServer, describeStateCall("BpdPrinterClosed::doOpen", printer));
  if (int code = verify(printer)) return trace.result(code);
  Connection bidi(printer, connection::kBidi);
  if (int code = bidi.open()) return trace.result(code);
  if (int code = askForNpaMode(printer, *bidi)) return trace.result(code);
  printer.getUse().bidi = std::move(bidi);
  printer.getUse().openCount = 1;
  printer.setCurrentState(kOpen);
  return trace.result(ERROR_SUCCESS);
}

int BpdPrinterOpen::doOpen(BpdPrinter& printer) const {
  DWORD openCount = ++printer.getUse().openCount;
  log(category::kServer, kLogDetail,
      [&] { return describeStateCall("BpdPrinterOpen::open", printer)() << " openCount=" << openCount; });
  return ERROR_SUCCESS;
}

int BpdPrinterOpen::doClose(BpdPrinter& printer) const {
  BpdPrinter::Use& use = printer.getUse();
  auto logCount = [&](const char* operation, const char* what) {
    log(category::kServer, kLogDetail,
        [&] { return describeStateCall(operation, printer)() << what << use.openCount; });
  };
  logCount("+BpdPrinterOpen::doClose", " original openCount=");
  if (use.openCount > 0) --use.openCount;
  int code = ERROR_SUCCESS;
  if (use.openCount == 0) {
    printer.forgetClients();
    code = use.bidi.close();
    use.bidi.reset();
    printer.setBidiAllowed(false);
    printer.setCurrentState(kClosed);
  }
  logCount("-BpdPrinterOpen::doClose", " new openCount=");
  return code;
}

/// Tells the transport which kind of job follows. In NPA mode, commands can go between the print data; that
/// is worth its price only for somebody who listens.
void setPrintMode(BpdPrinter& printer, Connectable& print) {
  const bool isWrapped = printer.isNpaMode() && printer.isAlertsRegistered();
  const unsigned char value[] = {isWrapped, 0, 0, 0};
  Data mode(value, sizeof value);
  if (!printer.isNpaMode()) {
    visit(printer, print, visitor::kSetNonNpaPrinter, &mode);
    return;
  }
  if (visit(printer, print, visitor::kSetNpaWrapMode, &mode) == ERROR_SUCCESS)
    printer.setBidiAllowed(isWrapped);
  StartNpaModeTask(printer, print).doExecute();
}

int BpdPrinterOpen::doStartJob(BpdPrinter& printer, const PrintJobInfo& job) const {
  TraceScope trace(category::kServer, describeStateCall("BpdPrinterOpen::doStartJob", printer));
  Connection print(printer, connection::kPrint);
  if (int code = print.open()) return trace.result(code);
  const bool wasBidiAllowed = printer.isBidiAllowed();
  int code = guard([&] {
    setPrintMode(printer, *print);
    return BpdStartPrintJobTask(printer, *print, job).doExecute();
  });
  if (code != ERROR_SUCCESS) {
    printer.setBidiAllowed(wasBidiAllowed);
    return trace.result(code);
  }
  printer.getUse().print = std::move(print);
  printer.getUse().jobDataSeen = false;
  printer.getUse().outcome = {};
  printer.setCurrentState(kPrinting);
  return trace.result(ERROR_SUCCESS);
}

int exchange(const char* operation, BpdPrinter& printer, Data& request, Data& reply) {
  TraceScope trace(category::kServer, describeStateCall(operation, printer));
  return trace.result(BidiTask(printer, *Connection(printer, connection::kBidi), request, reply).doExecute());
}

int BpdPrinterOpen::doExchangeNpa(BpdPrinter& printer, Data& request, Data& reply) const {
  return exchange("BpdPrinterOpen::doExchangeNpa", printer, request, reply);
}

int BpdPrinterPrinting::doExchangeNpa(BpdPrinter& printer, Data& request, Data& reply) const {
  return exchange("BpdPrinterPrinting::doExchangeNpa", printer, request, reply);
}

int BpdPrinterPrinting::doPrint(BpdPrinter& printer, Data& data) const {
  TraceScope trace(category::kServer, describeStateCall("BpdPrinterPrinting::doPrint", printer));
  Connection& print = printer.getUse().print;
  if (!std::exchange(printer.getUse().jobDataSeen, true)) {
    std::string account;
    if (printer.getAccountNumber(data, account) == ERROR_SUCCESS) {
      printer.getJobInfo().setText5(account);
      log(category::kServer, kLogDetail, [&] {
        return describeStateCall("BpdPrinterPrinting", printer)() << " Found account number: " << account;
      });
    }
    int code = guard([&] { return BpdNamePrintJobTask(printer, *print).doExecute(); });
    trace.log([&] { return StringBuilder(" BpdNamePrintJobTask::doExecute() rc=") << code; });
  }
  int code = print.write(data);
  if (code != ERROR_SUCCESS) printer.setCurrentState(kPrintingError);
  return trace.result(code);
}

int endJob(const char* operation, BpdPrinter& printer) {
  TraceScope trace(category::kServer, describeStateCall(operation, printer));
  Connection& print = printer.getUse().print;
  JobOutcome& outcome = printer.getUse().outcome;
  if (guard([&] { return BpdEndPrintJobTask(printer, *print).doExecute(); })) outcome.noteUnconfirmed();
  print.reset();
  printer.setBidiAllowed(printer.isNpaMode());
  printer.setCurrentState(kOpen);
  return trace.result(outcome.getCode());
}

int BpdPrinterPrinting::doEndJob(BpdPrinter& printer) const {
  return endJob("BpdPrinterPrinting::doEndJob", printer);
}

int BpdPrinterPrintingError::doEndJob(BpdPrinter& printer) const {
  return endJob("BpdPrinterPrintingError::doEndJob", printer);
}

int BpdPrinterPrintCanceled::doPrint(BpdPrinter& printer, Data& data) const {
  printer.getUse().outcome.noteDropped();
  return BpdPrinterState::doPrint(printer, data);
}

int BpdPrinterPrintCanceled::doEndJob(BpdPrinter& printer) const {
  return endJob("BpdPrinterPrintCanceled::doEndJob", printer);
}

int BpdPrinterPrinting::doCancelPrint(BpdPrinter& printer) const {
  return TraceScope(category::kServer, describeStateCall("BpdPrinterPrinting::doCancelPrint", printer))
      .result(ERROR_SUCCESS);
}

void BpdPrinterPrintingError::doEnterState(BpdPrinter& printer) const {
  logCall("BpdPrinterPrintingError::doEnterState", printer);
  Notification notification{0, PRINTER_NOTIFICATIONS, PRINTER_PRINTING_AND_ERROR, Data()};
  printer.notify(notification);
}

int BpdPrinterPrintingError::doPrint(BpdPrinter& printer, Data& data) const {
  int code = printer.getUse().print.write(data);
  if (code == ERROR_SUCCESS) printer.setCurrentState(kPrinting);
  return code;
}

int BpdPrinterPrintingError::doCancelPrint(BpdPrinter& printer) const {
  TraceScope trace(category::kServer, describeStateCall("BpdPrinterPrintingError::doCancelPrint", printer));
  printer.getUse().outcome.noteCancel();
  printer.setCurrentState(kPrintCanceled);
  return trace.result(ERROR_SUCCESS);
}

}  // namespace
}  // namespace kiv
