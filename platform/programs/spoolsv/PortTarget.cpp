/*
 * Opens what a local port stands for, a file or the pipe of a USB printer, and writes a document's
 * bytes to it. Both kinds stand behind PortTarget::write(), which answers a code and, in `done`,
 * how much was taken even when the call failed. The USB functions look at the plugged devices anew
 * on each call, so a port's printer may come and go between two of them.
 */
#include "platform/programs/spoolsv/PortTarget.h"

#include <fcntl.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>

#include "platform/base/Descriptor.h"
#include "platform/base/LastError.h"
#include "platform/files/Links.h"
#include "platform/files/NewFile.h"
#include "platform/files/Paths.h"
#include "platform/include/setupapi.h"
#include "platform/text/CodePage.h"
#include "platform/usb/Plugged.h"

namespace platform {
namespace {

class File : public PortTarget {
public:
  explicit File(Descriptor file) : file_(std::move(file)) {}

  DWORD write(const void* data, DWORD size, DWORD& done) override {
    // A call may take only part of the data, so the loop goes on behind it. If 40960 of 65536
    // bytes go out and the next call fails, `done` stays 40960 beside the error's code.
    for (done = 0; done < size;) {
      ssize_t count = ::write(file_, static_cast<const char*>(data) + done, size - done);
      if (count >= 0)
        done += static_cast<DWORD>(count);
      else if (errno != EINTR)
        return codeOfErrno(errno);
    }
    return ERROR_SUCCESS;
  }

private:
  Descriptor file_;
};

class UsbPipe : public PortTarget {
public:
  explicit UsbPipe(HANDLE pipe) : pipe_(pipe), event_(CreateEventA(nullptr, TRUE, FALSE, nullptr)) {}
  ~UsbPipe() override {
    CloseHandle(pipe_);
    CloseHandle(event_);
  }

  // A printer without paper takes nothing: then the spooler should hear of it, and be able to cancel.
  DWORD write(const void* data, DWORD size, DWORD& done) override {
    constexpr DWORD kPatience = 5000;
    OVERLAPPED transfer{};
    transfer.hEvent = event_;
    WriteFile(pipe_, data, size, nullptr, &transfer);
    if (GetLastError() != ERROR_IO_PENDING) return RPC_S_CALL_FAILED;
    bool isLate = WaitForSingleObject(event_, kPatience) == WAIT_TIMEOUT;
    if (isLate) CancelIoEx(pipe_, &transfer);
    // Waits until the transfer is really over, also after the cancelling: until then it uses
    // `transfer` on this stack and the caller's data. A transfer that completes just before it is
    // cancelled still counts as success. One that was cancelled for lateness answers 21, with
    // `done` telling where to go on.
    if (GetOverlappedResult(pipe_, &transfer, &done, TRUE)) return ERROR_SUCCESS;
    // Without its cable the printer forgets what it had of the document.
    return isLate && GetLastError() == ERROR_OPERATION_ABORTED ? ERROR_NOT_READY : RPC_S_CALL_FAILED;
  }

private:
  const HANDLE pipe_;
  const HANDLE event_;
};

std::string usbPort(DWORD number) {
  char name[16];
  // Fills up with zeros: 1 becomes USB001, 12 becomes USB012.
  snprintf(name, sizeof name, "USB%03u", number);
  return name;
}

template <class Use>
void forEachPrinter(Use use) {
  for (auto& device : pluggedDevices())
    for (auto& interface : device->interfaces)
      if (interface.deviceClass == GUID_DEVINTERFACE_USBPRINT && interface.portNumber) use(interface);
}

}  // namespace

std::string placeOfFilePort(const std::string& port) {
  return port.starts_with('/') ? toUtf8(port) : linuxPath(port);
}

std::unique_ptr<PortTarget> openFileTarget(const std::string& port) {
  constexpr mode_t kOthersRead = 0644;
  std::string place = placeOfFilePort(port);
  auto open = [&] { return openPlace(place, O_WRONLY | O_TRUNC); };
  Descriptor file = open();
  // A missing file is made first and then opened like an old one. EEXIST means that somebody else
  // made it in between, which serves as well.
  if (!file && errno == ENOENT)
    if (HeldPlace name = holdName(place); name.file && (makeFile(name.path, kOthersRead) || errno == EEXIST))
      file = open();
  if (!file) return fail<std::unique_ptr<PortTarget>>(codeOfErrno(errno));
  return std::make_unique<File>(std::move(file));
}

std::unique_ptr<PortTarget> openUsbTarget(const std::string& port) {
  std::string path;
  forEachPrinter([&](const BusEntry& interface) {
    if (foldCase(usbPort(interface.portNumber)) == foldCase(port)) path = interface.path;
  });
  // A port may be known while its printer is unplugged or switched off; that is 21, not an unknown
  // name.
  if (path.empty()) return fail<std::unique_ptr<PortTarget>>(ERROR_NOT_READY);
  // UsbPipe::write() needs the overlapped mode, or it could not give up waiting after five
  // seconds.
  HANDLE pipe = CreateFileA((path + "\\PIPE00").c_str(), GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE,
                            nullptr, OPEN_EXISTING, FILE_FLAG_OVERLAPPED, nullptr);
  return pipe == INVALID_HANDLE_VALUE ? nullptr : std::make_unique<UsbPipe>(pipe);
}

bool isUsbPort(const std::string& port) {
  // Looks at the name alone: "usb001" passes, "USB1" does not, and no printer need be there.
  return port.size() == 6 && foldCase(port).starts_with("usb") &&
         std::all_of(port.begin() + 3, port.end(), [](char c) { return c >= '0' && c <= '9'; });
}

std::vector<std::string> usbPorts() {
  std::vector<std::string> ports;
  forEachPrinter([&](const BusEntry& interface) { ports.push_back(usbPort(interface.portNumber)); });
  return ports;
}

}  // namespace platform
