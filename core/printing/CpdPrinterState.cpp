#include "core/printing/CpdPrinterState.h"

#include "core/device/BidiTask.h"
#include "core/device/DeviceCall.h"
#include "core/printing/CpdEndPrintJobTask.h"
#include "core/printing/CpdPrinter.h"
#include "core/printing/CpdStartPrintJobTask.h"
#include "core/printing/FlushPrintDataTask.h"
#include "framework/devices/DamagedJob.h"
#include "framework/devices/FullPrinter.h"
#include "framework/log/Logger.h"
#include "protocols/bytes/ByteReader.h"

namespace kiv {
namespace {

using namespace std::string_view_literals;

void tell(CpdPrinter& printer, DWORD id) {
  Notification notification{0, 1, id, Data()};
  printer.notify(notification);
}

class CpdPrinterClosed : public CpdPrinterState {
  void doEnterState(CpdPrinter& printer) const override;
  int doOpen(CpdPrinter& printer) const override;
};

class CpdPrinterOpen : public CpdPrinterState {
  void doEnterState(CpdPrinter& printer) const override;
  int doOpen(CpdPrinter& printer) const override;
  int doClose(CpdPrinter& printer) const override;
  int doStartJob(CpdPrinter& printer, const PrintJobInfo& job) const override;
  int doExchangeNpa(CpdPrinter& printer, Data& request, Data& reply) const override;
};

/// What the three states of a job have in common.
class CpdPrinterInJob : public CpdPrinterState {
protected:
  int doClose(CpdPrinter& printer) const override;
  int doEndJob(CpdPrinter& printer) const override;
  virtual void tellOfEnd(CpdPrinter&) const {}
  int doCancelPrint(CpdPrinter& printer) const override;
  static int write(CpdPrinter& printer, Data& data);
};

class CpdPrinterPrinting : public CpdPrinterInJob {
  LONG stateCode() const override { return PRINTER_PRINTING_AND_OKAY; }
  void doEnterState(CpdPrinter& printer) const override;
  int doPrint(CpdPrinter& printer, Data& data) const override;
  void tellOfEnd(CpdPrinter& printer) const override { tell(printer, NOTIFICATION_END_JOB_REQUESTED); }
};

class CpdPrinterPrintingError : public CpdPrinterInJob {
  LONG stateCode() const override { return PRINTER_PRINTING_AND_ERROR; }
  void doEnterState(CpdPrinter& printer) const override;
  int doPrint(CpdPrinter& printer, Data& data) const override;
};

class CpdPrinterPrintCanceled : public CpdPrinterInJob {
  LONG stateCode() const override { return 1; }
  void doEnterState(CpdPrinter& printer) const override;
  int doPrint(CpdPrinter& printer, Data& data) const override;
  int doCancelPrint(CpdPrinter& printer) const override;
};

/// With these bytes a document ends.
constexpr std::string_view kEnd = "\x1B\x2A\x82\0\0\0\0\xAC"sv;

const CpdPrinterClosed kClosed;
const CpdPrinterOpen kOpen;
const CpdPrinterPrinting kPrinting;
const CpdPrinterPrintingError kPrintingError;
const CpdPrinterPrintCanceled kPrintCanceled;

}  // namespace

const CpdPrinterState& CpdPrinterState::closed() {
  return kClosed;
}

const CpdPrinterState& CpdPrinterState::open() {
  return kOpen;
}

void CpdPrinterState::doEnterState(CpdPrinter& printer) const {
  tell(printer, stateCode());
}

int CpdPrinterState::refuse(const char* operation, CpdPrinter& printer) const {
  TraceScope trace(category::kServer, [&] {
    return StringBuilder("CpdPrinterState::") << operation << "(handle=" << printer.getHandle() << ")";
  });
  return trace.result(ERROR_INVALID_FUNCTION);
}

namespace {

void CpdPrinterClosed::doEnterState(CpdPrinter& printer) const {
  log(category::kServer, kLogDetail, describeStateCall("CpdPrinterClosed::doEnterState", printer));
}

int CpdPrinterClosed::doOpen(CpdPrinter& printer) const {
  Connection bidi(printer, connection::kBidi);
  if (int code = bidi.open()) return code;
  CpdPrinter::Use& use = printer.getUse();
  use.bidi = std::move(bidi);
  use.openCount = 1;
  printer.setBidiAllowed(true);
  printer.setCurrentState(kOpen);
  return ERROR_SUCCESS;
}

void CpdPrinterOpen::doEnterState(CpdPrinter& printer) const {
  log(category::kServer, kLogDetail, describeStateCall("CpdPrinterOpen::doEnterState", printer));
  CpdPrinterState::doEnterState(printer);
}

int CpdPrinterOpen::doOpen(CpdPrinter& printer) const {
  DWORD openCount = ++printer.getUse().openCount;
  log(category::kServer, kLogDetail,
      [&] { return describeStateCall("CpdPrinterOpen::open", printer)() << " new openCount=" << openCount; });
  return ERROR_SUCCESS;
}

int CpdPrinterOpen::doClose(CpdPrinter& printer) const {
  CpdPrinter::Use& use = printer.getUse();
  if (use.openCount > 0) --use.openCount;
  log(category::kServer, kLogDetail, [&] {
    return describeStateCall("CpdPrinterOpen::doClose", printer)() << " new openCount=" << use.openCount;
  });
  if (use.openCount > 0) return ERROR_SUCCESS;
  printer.forgetClients();
  int code = use.bidi.close();
  use.bidi.reset();
  printer.setBidiAllowed(false);
  printer.setCurrentState(kClosed);
  return code;
}

int CpdPrinterOpen::doStartJob(CpdPrinter& printer, const PrintJobInfo& job) const {
  tell(printer, NOTIFICATION_START_JOB_REQUESTED);
  Connection print(printer, connection::kPrint);
  if (int code = print.open()) return code;
  auto number = std::make_unique<PrinterJobNumber>(printer);
  int code = CpdStartPrintJobTask(printer, *print, job).doExecute();
  if (code == ERROR_BAD_COMMAND) tell(printer, NOTIFICATION_JOB_CANCELED);  // the printer refuses the job
  if (code != ERROR_SUCCESS) return code;
  CpdPrinter::Use& use = printer.getUse();
  use.print = std::move(print);
  use.number = std::move(number);
  use.isFirstWriteNotified = false;
  use.lastTaken.clear();
  use.outcome = {};
  printer.setBidiAllowed(false);
  printer.setCurrentState(kPrinting);
  return ERROR_SUCCESS;
}

int CpdPrinterOpen::doExchangeNpa(CpdPrinter& printer, Data& request, Data& reply) const {
  return BidiTask(printer, *Connection(printer, connection::kBidi), request, reply).doExecute();
}

int CpdPrinterInJob::write(CpdPrinter& printer, Data& data) {
  CpdPrinter::Use& use = printer.getUse();
  printer.getJobInfo().setJobStarted(true);
  const std::string block(textOf(data));
  int code = use.print.write(data);
  if (code == kDamagedJob) {
    // Nobody wants the rest. A client whose data waits in a queue learns of it at the job's end.
    use.outcome.noteDamage();
    printer.getJobInfo().setJobComplete(false);
    printer.setCurrentState(kPrintCanceled);
    return code;
  }
  // What the printer refuses may come again in other pieces, or never: so only what it has taken counts.
  use.lastTaken.append(block, 0, block.size() - data.size());
  if (use.lastTaken.size() > kEnd.size()) use.lastTaken.erase(0, use.lastTaken.size() - kEnd.size());
  const bool isComplete = use.lastTaken == kEnd;
  printer.getJobInfo().setJobComplete(isComplete);
  if (isComplete)
    log(category::kServer, kLogDetail,
        [&] { return StringBuilder("Got EOJ marker in print data, handle=") << printer.getHandle(); });
  return code;
}

/// A client who closes the printer when he is told of the job's end leaves the rest to that end.
int CpdPrinterInJob::doClose(CpdPrinter& printer) const {
  CpdPrinter::Use& use = printer.getUse();
  if (!use.isEnding || use.openCount == 0) return CpdPrinterState::doClose(printer);
  --use.openCount;
  return ERROR_SUCCESS;
}

int CpdPrinterInJob::doEndJob(CpdPrinter& printer) const {
  CpdPrinter::Use& use = printer.getUse();
  if (std::exchange(use.isEnding, true)) return ERROR_ACCESS_DENIED;  // by a client who is told of this end
  tellOfEnd(printer);
  if (guard([&] { CpdEndPrintJobTask(printer, *use.print).doExecute(); })) use.outcome.noteUnconfirmed();
  const int code = use.outcome.getCode();
  use.print.reset();
  use.number.reset();
  use.isEnding = false;
  printer.setCurrentState(kOpen);
  if (use.openCount == 0) printer.currentState().doClose(printer);
  return code;
}

int CpdPrinterInJob::doCancelPrint(CpdPrinter& printer) const {
  printer.getUse().outcome.noteCancel();
  printer.setCurrentState(kPrintCanceled);
  return ERROR_SUCCESS;
}

void CpdPrinterPrinting::doEnterState(CpdPrinter& printer) const {
  log(category::kServer, kLogDetail, describeStateCall("CpdPrinterPrinting::doEnterState", printer));
  CpdPrinterState::doEnterState(printer);
}

int CpdPrinterPrinting::doPrint(CpdPrinter& printer, Data& data) const {
  TraceScope trace(category::kServer, describeStateCall("CpdPrinterPrinting::doPrint", printer));
  int code = write(printer, data);
  if (!std::exchange(printer.getUse().isFirstWriteNotified, true)) tell(printer, NOTIFICATION_FIRST_WRITE);
  // A client may have ended the job when he was told.
  if (code != ERROR_SUCCESS && &printer.currentState() == this) printer.setCurrentState(kPrintingError);
  return trace.result(code);
}

void CpdPrinterPrintingError::doEnterState(CpdPrinter& printer) const {
  log(category::kServer, kLogDetail, describeStateCall("CpdPrinterPrintingError::doEnterState", printer));
  CpdPrinterState::doEnterState(printer);
}

int CpdPrinterPrintingError::doPrint(CpdPrinter& printer, Data& data) const {
  int code = write(printer, data);
  if (code == ERROR_SUCCESS) printer.setCurrentState(kPrinting);
  if (code == ERROR_INSUFFICIENT_BUFFER) Sleep(kRefusalPause);
  return code;
}

void CpdPrinterPrintCanceled::doEnterState(CpdPrinter& printer) const {
  TraceScope trace(category::kServer, describeStateCall("CpdPrinterPrintCanceled::doEnterState", printer));
  printer.purgeQueue();
  guard([&] { return FlushPrintDataTask(printer, *printer.getUse().print).doExecute(); });
  tell(printer, NOTIFICATION_JOB_CANCELED);
}

int CpdPrinterPrintCanceled::doCancelPrint(CpdPrinter& printer) const {
  printer.getUse().outcome.noteCancel();  // it may have been damage that has stopped the job
  return CpdPrinterState::doCancelPrint(printer);
}

int CpdPrinterPrintCanceled::doPrint(CpdPrinter& printer, Data& data) const {
  TraceScope trace(category::kServer, describeStateCall("CpdPrinterPrintCanceled::doPrint", printer));
  if (data.size() > 0) printer.getUse().outcome.noteDropped();
  data.setAttribute(static_cast<int>(data.size()));
  data.consume(data.size(), false);
  return trace.result(ERROR_SUCCESS);
}

}  // namespace
}  // namespace kiv
