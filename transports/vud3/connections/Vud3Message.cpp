#include "transports/vud3/connections/Vud3Message.h"

#include <algorithm>

#include "protocols/bytes/ByteReader.h"
#include "protocols/bytes/ByteWriter.h"

namespace kiv {
namespace {

constexpr size_t kHeadSize = 24;

bool isOneOfThree(DWORD bit) {
  return bit == 1 || bit == 2 || bit == 4;
}

ByteWriter begin(DWORD port, DWORD function, DWORD number, DWORD type, size_t size) {
  ByteWriter message;
  message.text("VUD3").big32(port).big32(function).big32(number).big32(type).big32(static_cast<DWORD>(size));
  return message;
}

/// So many bytes, with zeros for those that are missing.
Data toSize(const Data& data, size_t size) {
  Data result(size, 0);
  std::copy_n(data.data(), std::min(size, data.size()), result.data());
  return result;
}

}  // namespace

bool isVud3ControlMessage(const Data& data, DWORD& type) {
  constexpr DWORD kTypes[] = {kVud3AskCache, kVud3Cache,      kVud3Announcement, kVud3Yes,
                              kVud3Register, kVud3Registered, kVud3Report,       kVud3ReportReceived};
  const ByteReader message(data);
  if (message.size() < kHeadSize || !message.beginsWith("VUD3")) return false;
  type = message.big32(16);
  return isOneOfThree(message.big32(4)) && isOneOfThree(message.big32(8)) &&
         std::ranges::find(kTypes, type) != std::end(kTypes);
}

void stripControlHeader(Data& message, DWORD type) {
  const size_t size = type == kVud3Cache ? 40 : type == kVud3Announcement ? 36 : kHeadSize;
  message.consume(std::min(size, message.size()), false);
}

WORD controlTcpPort(DWORD portSelector) {
  return portSelector == 2 ? 9101 : portSelector == 4 ? 9102 : portSelector == 8 ? 9103 : 9100;
}

Data makeCacheRequest() {
  return begin(0xFFFFFFFF, 1, 0, kVud3AskCache, 0).data();
}

Data makeRegistration(const Vud3HostRegistration& host, bool isWanted) {
  constexpr size_t kSizeWithoutName = 18;
  return begin(1, 2, 0, kVud3Register, kSizeWithoutName + host.pcName.size())
      .big32(isWanted)
      .bytes(toSize(host.pin, 4))
      .bytes(toSize(host.uniqueId, 6))
      .big16(host.codePage)
      .big16(static_cast<WORD>(host.pcName.size()))
      .text(host.pcName)
      .data();
}

Data makeReportConfirmation(const Data& report) {
  const ByteReader message(report);
  return begin(message.big32(4), 2, message.big32(12), kVud3ReportReceived, 0).data();
}

int getRegistrationResult(const Data& answer) {
  const ByteReader message(answer);
  if (message.size() < kHeadSize + 4) return ERROR_TIMEOUT;
  switch (message.big32(kHeadSize)) {
    case 0:
      return ERROR_SUCCESS;
    case 1:
      return ERROR_DUP_NAME;
    case 2:
      return ERROR_INSUFFICIENT_BUFFER;
    case 3:
      return ERROR_UNKNOWN_PORT;
    default:
      return ERROR_GEN_FAILURE;
  }
}

}  // namespace kiv
