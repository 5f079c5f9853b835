// A client's calls of the toy, on one line after the other. The first byte chooses: bytes as they come, or
// messages that hold together on the outside, each of which the server answers.
//
//   message = words method object references  number*words  number*references      the first four of a byte each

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
  ToyLine line;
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
    if (!line.receive()) abort();
  }
  return 0;
}
