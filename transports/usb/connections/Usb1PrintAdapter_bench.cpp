#include "transports/usb/connections/Usb1PrintAdapter.h"

#include <stdexcept>

#include "framework/settings/Localize.h"
#include "framework/settings/LocalizedSettings.h"
#include "measure/Bench.h"
#include "platform/devices/usb/TestDevice.h"
#include "transports/common/ConnectionStack.h"
#include "transports/common/protocols/DataTraceProtocol.h"
#include "transports/usb/connections/Usb1NpaPrintProtocol.h"
#include "transports/usb/connections/Usb1PrintProtocol.h"

using namespace kiv;

namespace {

constexpr int kPacket = 4096;  // the printer's packet size: each one has an open and a close of its own
constexpr int kPackets = 16;

/// A printer that takes what it gets, and a connection to it as the transport makes it.
struct Printing {
  Printing() {
    device.plug(platform::kAllInOne);
    taker.start();
    UsbDevice record;
    record.setDevicePath("\\\\?\\prn1");
    record.setReadPacketSize(kPacket);
    stack = ConnectionStack::make(std::make_unique<Usb1NpaPrintProtocol>(),
                                  std::make_unique<Usb1PrintProtocol>(kPacket),
                                  std::make_unique<DataTraceProtocol>(record.getProperties()),
                                  std::make_unique<Usb1PrintAdapter>(record));
    stack->top().open();
  }

  platform::UsbDevice device;
  Thread taker{[this](ThreadRun& run) {
    while (!run.isStopping()) device.take(platform::kPrintData, std::chrono::milliseconds(20));
    return ERROR_SUCCESS;
  }};
  std::shared_ptr<ConnectionStack> stack;
};

std::unique_ptr<Printing> printing;

}  // namespace

static Bench print(
    "usb/print", "print 64 KB through a connection",
    [] {
      Data page(kPacket * kPackets, 'x');
      printing->stack->top().doWrite(page);
      if (page.getStatus() != ERROR_SUCCESS || page.getAttribute() != kPacket * kPackets)
        throw std::runtime_error("the printer takes no data");
    },
    "16 times open the pipe, write 4 KB, close it",
    [] {
      static const std::string kBytes(kPacket, 'x');
      for (int packet = 0; packet < kPackets; ++packet) {
        HANDLE pipe = CreateFileA("\\\\?\\prn1\\PIPE00", GENERIC_WRITE, FILE_SHARE_WRITE, nullptr,
                                  OPEN_EXISTING, 0, nullptr);
        DWORD written;
        if (!WriteFile(pipe, kBytes.data(), kPacket, &written, nullptr))
          throw std::runtime_error("the pipe takes no data");
        CloseHandle(pipe);
      }
    },
    [] {
      Localize::createInstance(nullptr);
      LocalizedSettings().createProductKey();
      printing = std::make_unique<Printing>();
    });
