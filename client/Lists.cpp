#include "client/Lists.h"

#include <cstdlib>

#include "client/CallFrame.h"

namespace kiv {
namespace {

constexpr size_t kDeviceList = 2048;
constexpr size_t kWindowsList = 0x10101;

template <class Walk>
LONG list(const char* call, LONG clientId, size_t size, const AskForList& ask, Walk walk) {
  return callHost(call, Clients::getInstance().get(clientId), [&](IKiv& host, LONG* code) {
    std::string block(size, '\0');
    HRESULT result =
        ask(host, code, {reinterpret_cast<BYTE*>(block.data()), static_cast<LONG>(block.size())});
    if (SUCCEEDED(result) && *code == ERROR_SUCCESS) walk(block);
    return result;
  });
}

/// One call of the client's function, with its two lines.
template <class Describe, class Call>
void tell(const char* call, Describe describe, Call client) {
  log(category::kComClient, kLogDetail, [&] {
    StringBuilder text(getWorkerName(call, WorkerLine::kCallback));
    text << " client callback()";
    describe(text);
    return text;
  });
  if (int answer = client())
    log(category::kComClient, kLogDetail, [&] {
      return StringBuilder(getWorkerName(call, WorkerLine::kCallbackError))
             << " client callback() error=" << answer;
    });
}

}  // namespace

LONG listDevices(const char* call, LONG clientId, EnumPrintersCallback* client, const AskForList& ask) {
  return list(call, clientId, kDeviceList, ask, [&](const std::string& block) {
    std::string handles(block.c_str());
    for (size_t from = 0, end; (end = handles.find(':', from)) != handles.npos; from = end + 1) {
      DWORD handle = static_cast<DWORD>(strtoul(handles.c_str() + from, nullptr, 10));
      tell(
          call, [&](StringBuilder& text) { text << " clientId=" << clientId << " handle=" << handle; },
          [&] { return client(clientId, handle); });
    }
  });
}

LONG listWindowsPrinters(const char* call, LONG clientId, EnumWindowsCallback* client,
                         const AskForList& ask) {
  return list(call, clientId, kWindowsList, ask, [&](const std::string& block) {
    walkWindowsPrinters(block, [&](const std::string& name, const std::string& port) {
      tell(
          call, [&](StringBuilder& text) { text << " printobjectName=" << name << " portName=" << port; },
          [&] { return client(clientId, name.c_str(), port.c_str()); });
    });
  });
}

void walkWindowsPrinters(const std::string& block,
                         const std::function<void(const std::string&, const std::string&)>& entry) {
  size_t at = 0;
  auto take = [&](std::string& text) {
    if (at >= block.size()) return false;
    size_t length = static_cast<BYTE>(block[at]);
    if (block.size() - at - 1 < length) return false;
    text = block.substr(at + 1, length);
    at += 1 + length;
    return true;
  };
  for (std::string name, port; take(name) && !name.empty() && take(port);) entry(name, port);
}

}  // namespace kiv
