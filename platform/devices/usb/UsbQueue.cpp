/*
 * Brings together what programs ask of one pipe and what the device sends or takes. Reads and
 * transfers wait for each other and are matched as soon as both are there. Writes wait until the
 * device fetches them, either with `take`, which uses them up at once, or with `offer` followed by
 * `took`, which reports what became of them. An offered write has to stay first in `writes_` until
 * then, so `cancel` and `forget` only mark it.
 */
#include "platform/devices/usb/UsbQueue.h"

#include <windows.h>

#include <algorithm>
#include <utility>

namespace platform {

static void answer(const UsbQueue::Request& request, DWORD code, size_t count, std::string_view bytes = {}) {
  request.program->send({request.frame.number, code, static_cast<uint32_t>(count), 0}, bytes);
}

void UsbQueue::read(Request request) {
  reads_.push_back(std::move(request));
  serveReads();
}

void UsbQueue::write(Request request) {
  writes_.push_back(std::move(request));
}

void UsbQueue::cancel(const BusLink* program, uint32_t number) {
  for (auto* requests : {&reads_, &writes_}) {
    auto found = std::ranges::find_if(*requests, [&](const Request& request) {
      return request.program == program && request.frame.number == number;
    });
    if (found == requests->end()) continue;
    // `took` still needs this write at the front, so it gives the answer, with the count that has
    // really arrived.
    if (isOffered_ && requests == &writes_ && found == writes_.begin()) {
      isCancelled_ = true;
      continue;
    }
    answer(*found, ERROR_OPERATION_ABORTED, found->taken);
    requests->erase(found);
  }
}

void UsbQueue::send(std::string transfer) {
  transfers_.push_back(std::move(transfer));
  serveReads();
}

// A read gets bytes of one transfer; what it has no room for is there for the next.
void UsbQueue::serveReads() {
  // A transfer of 10 bytes meets reads of 4 as 4, 4 and 2, with `begin_` at 4, 8 and then 0 again.
  // An empty transfer ends one read with 0 bytes.
  while (!reads_.empty() && !transfers_.empty()) {
    std::string_view transfer = transfers_.front();
    std::string_view bytes = transfer.substr(begin_, reads_.front().frame.count);
    answer(reads_.front(), ERROR_SUCCESS, bytes.size(), bytes);
    reads_.pop_front();
    begin_ += bytes.size();
    if (begin_ < transfer.size()) continue;
    transfers_.pop_front();
    begin_ = 0;
  }
}

// A write of 100 bytes taken by 64 gives 64, then 36 with `isEnd`; only then does the program get
// its answer. An empty write gives one empty part that is the end.
std::optional<UsbData> UsbQueue::take(size_t most) {
  if (isHeld_ || writes_.empty()) return std::nullopt;
  Request& oldest = writes_.front();
  UsbData data{oldest.data.substr(oldest.taken, most), false, oldest.handle};
  oldest.taken += data.bytes.size();
  data.isEnd = oldest.taken == oldest.data.size();
  if (data.isEnd) {
    answer(oldest, ERROR_SUCCESS, oldest.taken);
    writes_.pop_front();
  }
  return data;
}

// Does not advance `taken`, so `took` has to come before the next offer, which also clears the
// mark of a cancel.
std::optional<UsbData> UsbQueue::offer(size_t most) {
  if (writes_.empty()) return std::nullopt;
  isOffered_ = true;
  isCancelled_ = false;
  const Request& oldest = writes_.front();
  return UsbData{oldest.data.substr(oldest.taken, most), oldest.data.size() - oldest.taken <= most,
                 oldest.handle};
}

void UsbQueue::took(size_t count, DWORD code) {
  if (!std::exchange(isOffered_, false)) return;  // unplugged meanwhile
  Request& oldest = writes_.front();
  oldest.taken += count;
  const bool isWhole = oldest.taken == oldest.data.size();
  if (!isWhole && !code && !isCancelled_) return;
  // A cancel that comes too late changes nothing: when the last byte has arrived, the write is a
  // success.
  if (!code) code = isWhole ? ERROR_SUCCESS : ERROR_OPERATION_ABORTED;
  if (oldest.program) answer(oldest, code, oldest.taken);
  writes_.pop_front();
}

void UsbQueue::refuse(DWORD code) {
  if (reads_.empty()) return;
  answer(reads_.front(), code, 0);
  reads_.pop_front();
}

void UsbQueue::forget(const BusLink* program) {
  // Without a program the offered write escapes the removal below, and `took` later drops it
  // without an answer.
  if (isOffered_ && writes_.front().program == program) {
    writes_.front().program = nullptr;
    isCancelled_ = true;
  }
  for (auto* requests : {&reads_, &writes_})
    std::erase_if(*requests, [&](const Request& request) { return request.program == program; });
}

void UsbQueue::clear() {
  reads_.clear();
  writes_.clear();
  transfers_.clear();
  begin_ = 0;
  // Makes a `took` that is still to come do nothing, since its write is gone.
  isOffered_ = false;
}

}  // namespace platform
