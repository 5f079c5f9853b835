#include <atomic>
#include <cstring>

#include "bce/Frame.h"
#include "bce/Ports.h"

namespace kiv::bce {
namespace {

constexpr std::initializer_list<Translation> kOfJobs = {
    {ERROR_BUSY, kPrinterBusy}, {ERROR_NOT_FOUND, kConnect}, {ERROR_INVALID_HANDLE, kInvalidHandle}};

std::atomic<DWORD> totalByteCount = 0;  // of the last document, for the log

}  // namespace

LONG open(Reserved, Device device, Reserved) {
  auto trace = traceCall("BceOpen() handle=", device);
  return withSession(trace, [&](Session& session) {
    return finish(trace, translate(session.client.openPrinter(device), kOfJobs));
  });
}

LONG close(Reserved, Device device) {
  auto trace = traceCall("BceClose() handle=", device);
  return withSession(trace, [&](Session& session) {
    return finish(trace,
                  translate(session.client.closePrinter(device), {{ERROR_INVALID_FUNCTION, kInvalidHandle}}));
  });
}

LONG startDoc(Device device, DWORD portType, const char* jobName) {
  auto trace = traceCall("BceStartDoc()  handle=", device);
  return withSession(trace, [&](Session& session) {
    if (!fitsPort(device, portType)) return finish(trace, kProtocol);
    totalByteCount = 0;
    int code = session.client.startJobPrinter(device, LONG{0}, "", "", jobName ? jobName : "", "");
    return finish(trace, translate(code, kOfJobs));
  });
}

LONG write(Reserved, Device device, DWORD portType, const BYTE* data, DWORD* count, Reserved) {
  LONG written = 0;
  DWORD size = count ? *count : 0;
  DWORD total = totalByteCount += size;
  TraceScope trace(category::kLegacyClient, [=] {
    return StringBuilder("BceWrite() handle=")
           << device << " byteCount=" << size << " totalByteCount=" << total;
  });
  if (count) *count = 0;
  auto session = getSession();
  if (!session) {
    log(category::kLegacyClient, kLogError, "kivClient=NULL");
    return trace.result(kFail);
  }
  if (!fitsPort(device, portType)) return finish(trace, kProtocol);
  int code = session->client.writePrinter(device, data, static_cast<LONG>(size), &written);
  if (count) *count = static_cast<DWORD>(written);
  Result result = translate(code, {{ERROR_NOT_FOUND, kConnect},
                                   {ERROR_NOT_SUPPORTED, kProtocol},
                                   {ERROR_INVALID_HANDLE, kInvalidHandle}});
  trace.setResult(std::to_string(result) + ", bytesWritten=" + std::to_string(written));
  return result;
}

LONG writeOverlapped(Reserved first, Device device, DWORD portType, const BYTE* data, DWORD* count,
                     Reserved last) {
  auto trace = traceCall("BceWriteOverlapped() handle=", device);
  return trace.result(write(first, device, portType, data, count, last));
}

LONG endDoc(Device device, DWORD portType) {
  auto trace = traceCall("BceEndDoc() handle=", device);
  return withSession(trace, [&](Session& session) {
    if (!fitsPort(device, portType)) return finish(trace, kProtocol);
    return finish(trace, translate(session.client.endJobPrinter(device), kOfJobs));
  });
}

LONG cancelJob(Reserved, Device device) {
  auto trace = traceCall("BceCancelJob() handle=", device);
  return withSession(trace, [&](Session& session) {
    return finish(trace, translate(session.client.cancelJobPrinter(device)));
  });
}

LONG getCache(Reserved, Device device, BYTE* buffer, DWORD size, LONG* length) {
  auto trace = traceCall("BceGetCache() handle=", device);
  return withSession(trace, [&](Session& session) {
    int code = session.client.getCachePrinter(device, buffer, static_cast<LONG>(size), length);
    if (code == ERROR_SUCCESS) {
      // Some answer the packet that the cache came in.
      constexpr LONG kHeader = 8;
      if (*length > 0 && buffer[0] == 0xA5) {
        *length = std::max(*length - kHeader, LONG{0});
        memmove(buffer, buffer + kHeader, static_cast<size_t>(*length));
      }
      trace.log([&] { return StringBuilder(" returns ") << toHexString(buffer, *length); });
    }
    return finish(trace, translate(code, {{ERROR_INVALID_HANDLE, kInvalidHandle}}));
  });
}

LONG queryPrinterStatus(Reserved, Device device, Reserved, BYTE* buffer, DWORD size, DWORD* needed) {
  static constexpr struct {
    LONG state;
    DWORD status;
    const char* text;
  } kStates[] = {{1, 1, " State=STATUS_PRINTING_"},
                 {2, 2, " State=STATUS_ERROR"},
                 {3, 0, " State=PRINTER_IDLE_AND_OKAY"}};

  auto trace = traceCall("BceQueryPrinterStatus() handle=", device);
  return withSession(trace, [&](Session& session) {
    LONG state = 0;
    if (int code = session.client.getCurrentStatePrinter(device, &state)) {
      trace.setResult("BCE_FAIL" + std::to_string(code));
      return kFail;
    }
    StatusRecord record;
    for (const auto& known : kStates) {
      if (known.state != state) continue;
      record.status = known.status;
      trace.log(known.text);
    }
    if (needed) *needed = sizeof record;
    if (!buffer || size < sizeof record) return finish(trace, kMoreData);
    memcpy(buffer, &record, sizeof record);
    return finish(trace, kOkay);
  });
}

LONG setEndOfJobMode(Reserved, Device device, Reserved, Reserved, Reserved) {
  return traceCall("BceSetEndOfJobMode() handle=", device).result(0);
}

LONG setJobCancelMode(Reserved, Device device, Reserved) {
  auto trace = traceCall("BceSetJobCancelMode() handle=", device);
  return finish(trace, kOkay);
}

}  // namespace kiv::bce
