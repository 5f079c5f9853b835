#include "client/PrintBuffer.h"

#include <algorithm>

#include "client/COMServers.h"
#include "client/Clients.h"
#include "framework/devices/FullPrinter.h"
#include "framework/log/Logger.h"
#include "framework/threads/Patience.h"

namespace kiv {
namespace {

constexpr DWORD kIdle = 5000;
constexpr DWORD kMonitorPause = 1000;
constexpr DWORD kTurnForOthers = 25;  // who adds data waits for the lock
constexpr int kAttempts = 10;
constexpr DWORD kFullLimit = 600000;

auto describe(const char* operation, DWORD handle) {
  return [=] { return StringBuilder("PrintBuffer::") << operation << "() handle=" << handle; };
}

/// `written` is what was taken, at most all, whatever the host says.
int writeToHost(LONG clientId, DWORD handle, const BYTE* data, LONG size, LONG& written) {
  written = 0;
  return guard([&] {
    LONG code = ERROR_SUCCESS, taken = 0;
    HRESULT result = callServer(Clients::getInstance().get(clientId), [&](IKiv& host) {
      return host.writePrinter(&code, clientId, handle, data, size, &taken);
    });
    if (FAILED(result)) return toCode(result);
    written = std::clamp(taken, 0, size);
    return code;
  });
}

}  // namespace

PrintBuffer::PrintBuffer(LONG clientId, DWORD handle) : clientId_(clientId), handle_(handle) {
  waiting_.reserve(kCapacity);
  monitor_ = std::make_unique<Thread>([this](ThreadRun& run) { return monitor(run); });
  // Without it the data goes on when the buffer is full, and at the end.
  if (guard([this] { monitor_->start(); })) log(category::kCOMServer, kLogError, "Exception in PrintBuffer");
}

PrintBuffer::~PrintBuffer() = default;

int PrintBuffer::append(const BYTE* data, LONG size, LONG& written) {
  TraceScope trace(category::kComClient, [&] {
    return StringBuilder("PrintBuffer::append() handle=") << handle_ << ", bufferSize=" << size << ")";
  });
  written = 0;
  int code = ERROR_SUCCESS;
  for (size_t left = static_cast<size_t>(size), stored = 1; left > 0 && stored > 0; left -= stored) {
    code = store(data + written, std::min(left, kCapacity), stored);
    written += static_cast<LONG>(stored);
  }
  return trace.result(code);
}

int PrintBuffer::store(const BYTE* data, size_t size, size_t& stored) {
  CriticalSectionLock lock(lock_);
  stored = 0;
  if (waiting_.size() + size > kCapacity) {
    int code = send();
    if (waiting_.size() + size > kCapacity) return code;
  }
  waiting_.insert(waiting_.end(), data, data + size);
  stored = size;
  lastAppend_ = GetTickCount();
  return ERROR_SUCCESS;
}

int PrintBuffer::send() {
  TraceScope trace(category::kComClient, describe("write", handle_));
  if (waiting_.empty()) return trace.result(ERROR_SUCCESS);
  LONG written;
  int code = writeToHost(clientId_, handle_, waiting_.data(), static_cast<LONG>(waiting_.size()), written);
  waiting_.erase(waiting_.begin(), waiting_.begin() + written);
  if (trace.isActive()) trace.setResult((StringBuilder() << code << "  written=" << written).str());
  return code;
}

int PrintBuffer::finish() {
  TraceScope trace(category::kComClient, describe("flush", handle_));
  monitor_.reset();
  CriticalSectionLock lock(lock_);
  int code = ERROR_SUCCESS, failures = 0;
  for (DWORD progress = GetTickCount(); !waiting_.empty();) {
    const Patience pause(kFullPause);
    size_t before = waiting_.size();
    code = send();
    if (waiting_.size() < before) {
      failures = 0;
      progress = GetTickCount();
      continue;
    }
    if (isFull(code) ? GetTickCount() - progress >= kFullLimit : ++failures >= kAttempts) break;
    Sleep(pause.getLeft());
  }
  if (waiting_.empty()) return trace.result(ERROR_SUCCESS);
  waiting_.clear();
  return trace.result(code ? code : ERROR_INTERNAL_ERROR);
}

int PrintBuffer::makeWayFor(const std::function<int()>& start) {
  CriticalSectionLock lock(lock_);
  int code = start();
  if (code == ERROR_SUCCESS) waiting_.clear();
  return code;
}

/// For data that nobody has added to for a while. Leaves what the host does not take.
int PrintBuffer::flush(ThreadRun& run) {
  TraceScope trace(category::kComClient, describe("flush", handle_));
  int code = ERROR_SUCCESS;
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    const Patience pause(kFullPause);
    {
      CriticalSectionLock lock(lock_);
      code = send();
      if (waiting_.empty()) break;
    }
    if (!run.sleep(std::max(pause.getLeft(), kTurnForOthers))) break;
  }
  return trace.result(code);
}

DWORD PrintBuffer::monitor(ThreadRun& run) {
  TraceScope trace(category::kComClient, describe("monitorBuffer", handle_));
  while (run.sleep(kMonitorPause)) {
    bool isIdle;
    {
      CriticalSectionLock lock(lock_);
      isIdle = !waiting_.empty() && GetTickCount() - lastAppend_ >= kIdle;
    }
    if (isIdle) flush(run);
  }
  return 0;
}

}  // namespace kiv
