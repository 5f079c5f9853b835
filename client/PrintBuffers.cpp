#include "client/PrintBuffers.h"

#include <algorithm>

#include "client/COMServers.h"
#include "client/Clients.h"
#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"

namespace kiv {
namespace {

/// Calls a method of the client's host, and answers what the client is to know of it.
template <class Method, class... Values>
int call(const char* label, Method method, LONG clientId, Values... values) {
  return guard([&] {
    LONG code = ERROR_SUCCESS;
    HRESULT result = callServer(Clients::getInstance().get(clientId),
                                [&](IKiv& host) { return (host.*method)(&code, clientId, values...); });
    if (SUCCEEDED(result)) return code;
    log(category::kComClient, kLogDetail, [&] {
      return StringBuilder(label) << " COM error = 0x" << StringBuilder(static_cast<DWORD>(result), 16).str();
    });
    return toCode(result);
  });
}

}  // namespace

PrintBuffers::PrintBuffers() {
  LocalizedSettings settings;
  settings.getLongDefault("Settings\\", "ClientBufferPrintData", buffers_, 1, kProductKey);
  discards_ = isRuntimeSwitchOn("ClientDiscardPrintData");
}

PrintBuffers::~PrintBuffers() {
  for (auto& [job, buffer] : jobs_.get()) buffer->finish();
}

PrintBuffers::Buffer PrintBuffers::find(const Key& job) {
  return jobs_.change([&](const auto& jobs) {
    auto entry = jobs.find(job);
    return entry == jobs.end() ? Buffer() : entry->second;
  });
}

PrintBuffers::Buffer PrintBuffers::replace(const Key& job, Buffer buffer) {
  return jobs_.change([&](auto& jobs) {
    Buffer old;
    if (auto entry = jobs.find(job); entry != jobs.end()) {
      old = std::move(entry->second);
      jobs.erase(entry);
    }
    if (buffer) jobs[job] = std::move(buffer);
    return old;
  });
}

int PrintBuffers::startJobPrinter(LONG clientId, DWORD handle, LONG spoolerJobId, const char* printObject,
                                  const char* machineName, const char* documentName, const char* userName) {
  TraceScope trace(category::kComClient,
                   [=] { return StringBuilder("PrintBuffers::startJobPrinter() handle=") << handle; });
  auto start = [&] {
    return call("PrintBuffers::startJobPrinter", &IKiv::startJobPrinter, clientId, handle, spoolerJobId,
                printObject, machineName, documentName, userName);
  };
  Buffer old = find({clientId, handle});
  int code = old ? old->makeWayFor(start) : start();
  // A refused start changes nothing: the job that runs keeps its data.
  if (code == ERROR_SUCCESS && buffers_)
    replace({clientId, handle}, std::make_shared<PrintBuffer>(clientId, handle));
  return trace.result(code);
}

int PrintBuffers::writePrinter(LONG clientId, DWORD handle, const BYTE* data, LONG size, LONG* written) {
  TraceScope trace(category::kComClient,
                   [=] { return StringBuilder("PrintBuffers::writePrinter() handle=") << handle; });
  *written = 0;
  if (discards_) {
    *written = size;
    trace.setResult("0 (print data discarded)");
    return ERROR_SUCCESS;
  }
  if (buffers_) {
    TraceScope buffering(category::kComClient,
                         [=] { return StringBuilder("PrintBuffers::buffer(handle=") << handle << ")"; });
    if (Buffer buffer = find({clientId, handle}))
      return trace.result(buffering.result(buffer->append(data, size, *written)));
    buffering.setResult(ERROR_INVALID_HANDLE);
  }
  LONG taken = 0;
  int code = call("PrintBuffers::writePrinter", &IKiv::writePrinter, clientId, handle, data, size, &taken);
  *written = std::clamp(taken, 0, size);
  return trace.result(code);
}

int PrintBuffers::endJobPrinter(LONG clientId, DWORD handle) {
  TraceScope trace(category::kComClient,
                   [=] { return StringBuilder("PrintBuffers::endJobPrinter() handle=") << handle; });
  int lost = ERROR_SUCCESS;
  if (Buffer buffer = replace({clientId, handle}, nullptr)) lost = buffer->finish();
  int code = call("PrintBuffers::endJobPrinter()", &IKiv::endJobPrinter, clientId, handle);
  // With bytes given up here, what the host knows of the others means nothing; but who cancels wants none of them.
  return trace.result(lost && code != ERROR_CANCELLED ? lost : code);
}

}  // namespace kiv
