#include "core/printing/DcSummaryTask.h"

#include "core/printing/StartNpaModeTask.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/npa/NpaCommands.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {

DcSummaryTask::DcSummaryTask(Device& printer, Connectable& connection, Data& request, Data& reply)
    : GenericBidiTask(printer, connection, request, reply, visitor::kNpaData) {}

int DcSummaryTask::doExecute() {
  TraceScope trace(category::kServer, "DcSummaryTask::doExecute()");
  StartNpaModeTask(device_, connection_).doExecute();
  request_.append(DcSummaryCommand().data());
  int result = exchangeOnWorker();
  if (result == ERROR_SUCCESS) takeLimits();
  return trace.result(result == ERROR_INVALID_FUNCTION ? ERROR_SUCCESS : result);
}

// A reply that tells nothing is stored as zeros, but the transport then keeps its own packet size.
void DcSummaryTask::takeLimits() {
  int maxPacketSize = 0;
  unsigned char versions[3] = {};
  DcSummaryCommand command;
  bool isKnown = command.getMaxPacketSize(reply_, maxPacketSize);
  command.getNpaVersions(reply_, versions);
  device_.changeProperties([&](std::string& properties) {
    setWriteableLongProperty(properties, property::kMaxWritePacketSize, maxPacketSize);
    setWriteableByteArrayProperty(properties, property::kNpaRevisionLevel, versions, sizeof versions);
  });
  if (!isKnown) return;
  std::string setting;
  setWriteableLongProperty(setting, property::kMaxWritePacketSize, maxPacketSize);
  Data text(setting);
  visit(device_, connection_, visitor::kSetMaxPacketSize, &text);
}

int DcSummaryTask::runMethod() {
  bool failed;
  int result = carryOut(failed);
  log(category::kServer, kLogDetail, [this] { return StringBuilder("DcSummaryTask response: ") << reply_; });
  if (failed) log(category::kServer, kLogDetail, "DcSummaryTask received no response");
  return result;
}

void DcSummaryTask::update(Data& block) {
  if (DcSummaryCommand().isResponse(block) && takeReply(block))
    log(category::kServer, kLogDetail, "DcSummaryTask::doUpdate");
}

}  // namespace kiv
