#include "core/printing/BpdTcpJobHeaderTask.h"

#include "core/device/Visit.h"
#include "core/printing/BpdPrinter.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {

int BpdTcpJobHeaderTask::doExecute() {
  TraceScope trace(category::kServer, "BpdTcpJobHeaderTask::doExecute() ");
  Data header(makeHeader());
  int result = visit(printer_, connection_, visitor::kJobHeader, &header);
  return trace.result(result == ERROR_INVALID_FUNCTION ? ERROR_SUCCESS : result);
}

std::string BpdTcpJobHeaderTask::makeHeader() {
  const std::string properties = printer_.getProperties();
  std::string queueNumber;
  DWORD trueEndOfJob = 0;
  getStringProperty(properties, property::kQueueNumber, queueNumber);
  getLongProperty(properties, property::kTrueEndOfJob, trueEndOfJob);

  const PrintJobInfo& job = printer_.getJobInfo();
  std::string header;
  setWriteableStringProperty(header, property::kHostName, job.getText2());
  setWriteableStringProperty(header, property::kJobName, job.getText3());
  setWriteableStringProperty(header, property::kUserName, job.getText4());
  setWriteableStringProperty(header, property::kQueueName, job.getText1());
  setWriteableStringProperty(header, property::kQueueNumber, queueNumber);
  setWriteableLongProperty(header, property::kSpoolerJobId, job.getSpoolerJobId());
  setWriteableLongProperty(header, property::kNpaSupported, printer_.isNpaMode());
  setWriteableLongProperty(header, property::kTrueEndOfJob, trueEndOfJob);
  return header;
}

}  // namespace kiv
