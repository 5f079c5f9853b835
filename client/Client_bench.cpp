// What a program pays for a call of the client library: it runs on a thread of its own, and is answered by the host's
// process.

#include <cstdlib>

#include "api/Calls.h"
#include "measure/Bench.h"
#include "platform/computer/BareCall.h"
#include "tests/Installation.h"

using namespace kiv;

namespace {

constexpr LONG kSize = 100;

HMODULE library = nullptr;
LONG clientId = 0;

template <class Call, class... Values>
LONG call(Call, Values... values) {
  return reinterpret_cast<typename Call::Function*>(GetProcAddress(library, Call::kName))(values...);
}

void start() {
  installProduct();
  run("regedit /s /i C:\\WINDOWS\\system32\\vr__.loc");
  run("VR__duze.exe -resume");
  library = LoadLibraryA("VR__vevo.dll");
  if (call(api::KivInitialize()) || call(api::KivGetClientId(), &clientId, nullptr)) std::abort();
}

void end() {
  call(api::KivUninitialize());
  FreeLibrary(library);
  run("VR__duze.exe -suspend");
}

/// The host has little to do for it: there is no such device.
void ask() {
  char text[kSize];
  LONG length;
  if (call(api::KivGetStringPrinter(), clientId, 8193, "PortName", text, kSize, &length) != ERROR_NOT_FOUND)
    std::abort();
}

Bench one("client/call", "a call of the client library, 100 bytes back", ask,
          "the same bytes through a socket, on a thread", platform::callBare<32, kSize>, start, end);
Bench many(
    "client/clients", "1600 calls by 16 clients", [] { platform::doAtOnce<16>(ask); }, "100 calls by one",
    [] { platform::doAtOnce<1>(ask); }, start, end);

}  // namespace
