/*
 * Carries file calls to a device over one connection and completes them when the answers come.
 * call() files each request in calls_ under a new number and sends it; received() finds it by that
 * number, fills its buffer and tells its completion. Once lost() or closed() has set endCode_, new
 * calls complete at once with that code. callsLock guards all this, and answered_ wakes a cancel
 * that waits for its calls to go.
 */
#include "platform/usb/DeviceFile.h"

#include <algorithm>
#include <cstring>
#include <system_error>

#include "platform/usb/Plugged.h"

namespace platform {

DWORD DeviceFile::read(void* buffer, DWORD size, DWORD& done, OVERLAPPED* overlapped) {
  if (!has(GENERIC_READ)) return ERROR_ACCESS_DENIED;
  return call({0, kBusRead, size, 0}, {}, buffer, size, done, overlapped);
}

DWORD DeviceFile::write(const void* data, DWORD size, DWORD& done, OVERLAPPED* overlapped) {
  if (!has(GENERIC_WRITE)) return ERROR_ACCESS_DENIED;
  if (!data && size) return ERROR_INVALID_USER_BUFFER;
  return call({0, kBusWrite, 0, 0}, {static_cast<const char*>(data), size}, nullptr, size, done, overlapped);
}

DWORD DeviceFile::control(DWORD code, std::string_view input, void* output, DWORD size, DWORD& done,
                          OVERLAPPED* overlapped) {
  // Control codes share the frame's `what` with the bus's own requests: a code of 3 would arrive
  // as a read.
  if (code <= kBusCancel) return ERROR_INVALID_FUNCTION;
  return call({0, code, size, 0}, input, output, size, done, overlapped);
}

DWORD DeviceFile::call(BusFrame request, std::string_view data, void* buffer, size_t size, DWORD& done,
                       OVERLAPPED* overlapped) {
  done = 0;
  if (isOverlapped_ && !overlapped) return ERROR_INVALID_PARAMETER;
  if (request.count && !buffer) return ERROR_INVALID_USER_BUFFER;
  std::shared_ptr<Event> event;
  if (overlapped && overlapped->hEvent && !(event = find<Event>(overlapped->hEvent)))
    return ERROR_INVALID_HANDLE;

  // A plain call keeps its record on this stack, so it must not return before the completion has
  // been told.
  OVERLAPPED own{};
  OVERLAPPED& record = overlapped ? *overlapped : own;
  {
    std::scoped_lock lock(callsLock());
    Completion completion(record, std::move(event));
    if (endCode_) {
      completion.tell(endCode_, 0);
    } else {
      request.number = ++lastNumber_;
      calls_.emplace(request.number, Call{std::move(completion), GetCurrentThreadId(), buffer, size});
      send(request, data);
    }
  }
  return isOverlapped_ ? ERROR_IO_PENDING : resultOf(record, done, true);
}

void DeviceFile::received(const BusFrame& answer, std::string_view bytes) {
  auto found = calls_.find(answer.number);
  if (found == calls_.end()) return;
  Call& call = found->second;
  // A read counts the bytes that came, a write what the device says it took: 1000 of 4000, say,
  // after a cancel. Neither may exceed what the caller offered.
  size_t count = std::min(call.size, call.buffer ? bytes.size() : answer.count);
  if (call.buffer) std::memcpy(call.buffer, bytes.data(), count);
  // ERROR_IO_INCOMPLETE stands for a call that still runs, so it cannot be how one ended.
  call.completion.tell(answer.what == ERROR_IO_INCOMPLETE ? ERROR_GEN_FAILURE : answer.what, count);
  calls_.erase(found);
  answered_.notify_all();
}

void DeviceFile::lost() {
  // A code that closed() has set stays.
  if (!endCode_) endCode_ = ERROR_GEN_FAILURE;
  for (auto& [number, call] : calls_) call.completion.tell(endCode_, 0);
  calls_.clear();
  answered_.notify_all();
}

size_t DeviceFile::longestExpected() const {
  size_t longest = 0;
  // Writes expect no bytes back. With no call open the limit is 0, and an answer with data ends
  // the connection.
  for (auto& [number, call] : calls_) longest = std::max(longest, call.buffer ? call.size : 0);
  return longest;
}

// When this returns the calls have completed: a device that does not even let go is as good as unplugged.
bool DeviceFile::cancel(DWORD threadId, const OVERLAPPED* overlapped) {
  std::unique_lock lock(callsLock());
  std::vector<uint32_t> cancelled;
  for (auto& [number, call] : calls_) {
    // A thread of 0 and a null record each match every call.
    if ((threadId && call.threadId != threadId) || (overlapped && call.completion.record() != overlapped))
      continue;
    send({number, kBusCancel, 0, 0});
    cancelled.push_back(number);
  }
  auto areOver = [&] {
    return std::ranges::none_of(cancelled, [&](uint32_t number) { return calls_.contains(number); });
  };
  // The wait lets go of the lock, so that received() can remove the calls. If time runs out,
  // hangUp() keeps the bus thread from calling lost(), so it is called here to complete the rest.
  if (!answered_.wait_for(lock, kBusPatience, areOver)) {
    hangUp();
    lost();
  }
  return !cancelled.empty();
}

void DeviceFile::closed() {
  {
    std::scoped_lock lock(callsLock());
    // Set before the cancel, so that no call can start behind it. The lock is released in between
    // because cancel() takes it itself.
    endCode_ = ERROR_OPERATION_ABORTED;
  }
  cancel(0, nullptr);
  std::scoped_lock lock(callsLock());
  hangUp();
}

std::shared_ptr<File> openDevice(std::string_view path, DWORD access, DWORD flags) {
  using Result = std::shared_ptr<File>;
  Descriptor connection = connectToDevice(path);
  if (!connection) return fail<Result>(ERROR_FILE_NOT_FOUND);
  try {
    auto file = std::make_shared<DeviceFile>(std::move(connection), access, flags & FILE_FLAG_OVERLAPPED);
    BusSocket::watch(file);
    return file;
  } catch (const std::system_error&) {
    return fail<Result>(ERROR_NOT_ENOUGH_MEMORY);
  }
}

}  // namespace platform
