#include <algorithm>
#include <cstring>
#include <optional>

#include "bce/BidiCommands.h"
#include "bce/Frame.h"

namespace kiv::bce {
namespace {

constexpr size_t kLongestRequest = 512;

std::string packetOf(std::string_view body) {
  return std::string{'\xA5', static_cast<char>(body.size() >> 8), static_cast<char>(body.size())}.append(
      body);
}

/// Data that makes the packet too long is left out. Nothing when no command has that number.
std::optional<std::string> makeRequest(WORD function, std::string_view data) {
  if (function == kWholePacket) return std::string(data);
  for (const BidiCommand& command : kBidiCommands) {
    if (function < command.first || function > command.last) continue;
    std::string body(command.body);
    if (!body.empty()) body.back() = static_cast<char>(body.back() + function - command.first);
    std::string whole = packetOf(body + std::string(data));
    return whole.size() <= kLongestRequest ? whole : packetOf(body);
  }
  return std::nullopt;
}

Result refuse(Trace& trace, int code, BYTE* reply, DWORD length) {
  memset(reply, 0, length);
  Result result = finish(trace, translate(code, {{ERROR_INSUFFICIENT_BUFFER, kMoreData},
                                                 {ERROR_INVALID_HANDLE, kInvalidHandle},
                                                 {ERROR_INVALID_FUNCTION, kPrinterBusy}}));
  if (result == kMoreData && trace.isActive())
    trace.setResult("BCE_MOREDATA, ERROR_INSUFFICIENT_BUFFER, Response=" +
                    toHexString(reply, static_cast<LONG>(length)));
  return result;
}

/// `length` is the room, and then what is in it. Callers want the packet's data alone, unless they made it themselves.
Result hand(Trace& trace, BYTE* reply, DWORD& length, LONG received, WORD function) {
  received = std::clamp(received, LONG{0}, static_cast<LONG>(length));
  if (function != kWholePacket) {
    constexpr LONG kHeader = 5;  // start byte, length, flags and command
    received = std::max(received - kHeader, LONG{0});
    memmove(reply, reply + kHeader, static_cast<size_t>(received));
  }
  length = static_cast<DWORD>(received);
  if (trace.isActive()) trace.setResult("BCE_OKAY, response=" + toHexString(reply, received));
  return kOkay;
}

}  // namespace

LONG sendBidi(Reserved, Device device, Reserved, WORD function, BYTE* reply, DWORD* length, const BYTE* data,
              WORD size) {
  TraceScope trace(category::kLegacyClient, [=] {
    return StringBuilder("BceSendBidi() handle=")
           << device << "  function=" << StringBuilder(DWORD{function}, 16).str();
  });
  return withSession(trace, [&](Session& session) {
    BYTE unwanted[64];
    DWORD unwantedLength = sizeof unwanted;
    if (!reply || !length) {
      reply = unwanted;
      length = &unwantedLength;
    }
    auto request = makeRequest(function, {reinterpret_cast<const char*>(data), data ? size : size_t{0}});
    if (!request) return kBadFunction;
    if (*length > 0x7FFFFFFF) return finish(trace, kFail);

    auto report = [&](const char* call, int code, const char* end) {
      if (code) trace.log([=] { return StringBuilder(call) << " returned " << code << end; });
    };
    auto bytes = reinterpret_cast<const BYTE*>(request->data());
    auto requestSize = static_cast<LONG>(request->size());
    trace.log([&] { return StringBuilder(" sending ") << toHexString(bytes, requestSize); });
    int code = session.client.openPrinter(device);
    report(" openPrinter()", code, ", failing");
    if (code) {
      *length = 0;
      return finish(trace, kInvalidHandle);
    }
    auto room = static_cast<LONG>(*length);
    LONG received = 0;
    code = session.client.exchangeNpaPrinter(device, bytes, requestSize, reply, room, &received);
    report(" exchangeNpaPrinter()", code, ", failing");
    report(" closePrinter()", session.client.closePrinter(device), "");
    return code ? refuse(trace, code, reply, *length) : hand(trace, reply, *length, received, function);
  });
}

}  // namespace kiv::bce
