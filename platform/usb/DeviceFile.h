#pragma once
#include <condition_variable>
#include <functional>
#include <map>
#include <string>

#include "platform/files/File.h"
#include "platform/usb/BusLink.h"
#include "platform/usb/Overlapped.h"

namespace platform {

/// An open interface or pipe of a device. Its calls go to the device as numbered requests and complete when
/// the answers come. So a device that takes no data, or has none, needs no care here.
class DeviceFile : public File, public BusLink {
public:
  DeviceFile(Descriptor connection, DWORD access, bool isOverlapped)
      : BusLink(std::move(connection), callsLock()), access_(access), isOverlapped_(isOverlapped) {}

  DWORD read(void* buffer, DWORD size, DWORD& done, OVERLAPPED* overlapped) override;
  DWORD write(const void* data, DWORD size, DWORD& done, OVERLAPPED* overlapped) override;
  DWORD control(DWORD code, std::string_view input, void* output, DWORD size, DWORD& done,
                OVERLAPPED* overlapped) override;
  bool cancel(DWORD threadId, const OVERLAPPED* overlapped) override;
  void closed() override;

private:
  struct Call {
    Completion completion;
    DWORD threadId;
    void* buffer;  // for what the device answers
    size_t size;   // the most bytes that it can transfer
  };

  DWORD call(BusFrame request, std::string_view data, void* buffer, size_t size, DWORD& done,
             OVERLAPPED* overlapped);
  bool has(DWORD access) const { return access_ & (access | GENERIC_ALL); }

  // With callsLock held:
  void received(const BusFrame& answer, std::string_view bytes) override;
  void lost() override;
  size_t longestExpected() const override;

  const DWORD access_;
  const bool isOverlapped_;
  std::map<uint32_t, Call> calls_;  // by number
  uint32_t lastNumber_ = 0;
  DWORD endCode_ = 0;  // of all calls, once the handle is closed or the device has gone
  std::condition_variable answered_;
};

/// Null with last error 2 when no device has that path.
std::shared_ptr<File> openDevice(std::string_view path, DWORD access, DWORD flags);

}  // namespace platform
