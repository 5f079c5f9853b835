// A client's calls of the toy, on one line after the other. The first byte chooses: bytes as they come, or
// messages that hold together on the outside.
//
//   message = words method object references  number*words  number*references      the first four of a byte each

#include <optional>

#include "platform/com/toy/ToyLine.h"
#include "platform/com/toy/ToyServer.h"
#include "platform/computer/Computer.h"

using namespace platform;

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  Computer::own().install("toyprox.dll", "toyprox.dll");
  reinterpret_cast<HRESULT (*)()>(GetProcAddress(LoadLibraryA("toyprox.dll"), "DllRegisterServer"))();
  CoInitializeEx(nullptr, COINIT_MULTITHREADED);
  DWORD cookie;
  Ref<ToyFactory> factory(new ToyFactory);
  CoAddRefServerProcess();
  return CoRegisterClassObject(kToyClass, factory.get(), CLSCTX_LOCAL_SERVER, REGCLS_MULTIPLEUSE, &cookie);
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  if (size == 0) return 0;
  static std::optional<ToyLine> connection;
  static unsigned count = 0;
  // What the server sends meanwhile is not read, so the connection does not last for ever.
  if (count++ % 64 == 0)
    connection.emplace();
  else
    connection->renew();
  ToyLine& line = *connection;
  if (!line.isOpen()) abort();
  std::string rest(reinterpret_cast<const char*>(bytes + 1), size - 1);
  if (bytes[0] % 2) {
    line.send(rest);
    line.finish();
    while (line.receive()) {
    }
    return 0;
  }
  while (rest.size() >= 4) {
    auto at = [&](size_t i) { return static_cast<uint8_t>(rest[i]); };
    uint32_t frame[] = {at(0) * 4u, at(1), at(2), at(3) % 4u};
    std::string body = rest.substr(4, frame[0] + frame[3] * 4);
    rest.erase(0, 4 + body.size());
    body.resize(frame[0] + frame[3] * 4);
    line.send(std::string(reinterpret_cast<char*>(frame), sizeof frame) + body);
    // The server may wait for an answer itself, when it calls an object that it has got here.
    if (!line.receive(std::chrono::milliseconds(20))) break;
  }
  return 0;
}
