#include "core/calls/PrintJobFlags.h"

namespace kiv {

std::shared_ptr<PrintJobFlags::Job> PrintJobFlags::find(DWORD handle) {
  return jobs_.change([&](auto& jobs) {
    auto found = jobs.find(handle);
    return found == jobs.end() ? nullptr : found->second;
  });
}

void PrintJobFlags::add(DWORD handle) {
  jobs_.change([&](auto& jobs) { jobs[handle] = std::make_shared<Job>(); });
}

void PrintJobFlags::remove(DWORD handle, const std::shared_ptr<Job>& job) {
  jobs_.change([&](auto& jobs) {
    auto found = jobs.find(handle);
    if (found != jobs.end() && found->second == job) jobs.erase(found);
  });
}

}  // namespace kiv
