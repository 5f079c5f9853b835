// A call as a client library makes it: on a thread of its own, to a server that answers on another.

#include <thread>
#include <vector>

#include "measure/Bench.h"
#include "platform/com/toy/ToyServer.h"
#include "platform/computer/BareCall.h"
#include "platform/computer/Computer.h"

using namespace platform;

namespace {

// One pointer for all benches and calling threads; null means that serveToys has not run yet.
IToy* toy = nullptr;

// Setup of all three benches. The first one to run installs the library, registers the class and
// makes the toy; the later ones find it there and return.
void serveToys() {
  if (toy) return;
  Computer::own().install("toyprox.dll", "toyprox.dll");
  reinterpret_cast<HRESULT (*)()>(GetProcAddress(LoadLibraryA("toyprox.dll"), "DllRegisterServer"))();
  CoInitializeEx(nullptr, COINIT_MULTITHREADED);
  DWORD cookie;
  CoRegisterClassObject(kToyClass, Ref<ToyFactory>(new ToyFactory).get(), CLSCTX_LOCAL_SERVER,
                        REGCLS_MULTIPLEUSE, &cookie);
  CoCreateInstance(kToyClass, nullptr, CLSCTX_LOCAL_SERVER, kToy, reinterpret_cast<void**>(&toy));
}

template <size_t size>
void callToy() {
  // Static, so that each size fills its buffer once, at its first call, and not within every call
  // that is timed.
  static const std::vector<BYTE> data(size);
  CoInitializeEx(nullptr, COINIT_MULTITHREADED);
  char answer[16];
  toy->copy("", data.data(), size, answer, sizeof answer);
  CoUninitialize();
}

void onThread(void (*work)()) {
  std::thread(work).join();
}

Bench small(
    "com/call", "a call with 100 bytes, on a thread of its own", [] { onThread(callToy<100>); },
    "the same bytes through a socket", callBare<100, 16>, serveToys);
Bench large(
    "com/write", "a call with 128 KB, on a thread of its own", [] { onThread(callToy<131072>); },
    "the same bytes through a socket", callBare<131072, 16>, serveToys);
// Both sides make the same number of calls: 16 threads at once against 16 rounds of one thread, so
// the difference is what working at once brings.
Bench many(
    "com/clients", "1600 calls by 16 threads", [] { doAtOnce<16>(callToy<100>); }, "as many by one",
    [] {
      for (int i = 0; i < 16; ++i) doAtOnce<1>(callToy<100>);
    },
    serveToys);

}  // namespace
