// A call as a client library makes it: on a thread of its own, to a server that answers on another.

#include <sys/socket.h>

#include <memory>
#include <thread>
#include <vector>

#include "measure/Bench.h"
#include "platform/com/toy/ToyServer.h"
#include "platform/computer/Computer.h"

using namespace platform;

namespace {

IToy* toy = nullptr;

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
  static const std::vector<BYTE> data(size);
  CoInitializeEx(nullptr, COINIT_MULTITHREADED);
  char answer[16];
  toy->copy("", data.data(), size, answer, sizeof answer);
  CoUninitialize();
}

/// A thread that answers with as much as a call of the toy does.
template <size_t size>
class Echo {
public:
  Echo() {
    socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends_);
    std::thread([socket = ends_[1]] {
      std::vector<char> request(size);
      while (recv(socket, request.data(), size, MSG_WAITALL) == size) send(socket, request.data(), 16, 0);
    }).detach();
  }
  void call() {
    char answer[16];
    send(ends_[0], data_.data(), size, 0);
    recv(ends_[0], answer, sizeof answer, MSG_WAITALL);
  }

private:
  int ends_[2];
  std::vector<char> data_ = std::vector<char>(size);
};

template <size_t size>
void callEcho() {
  static Echo<size> echo;
  echo.call();
}

void onThread(void (*work)()) {
  std::thread(work).join();
}

/// Clients of other processes do not share a socket either.
template <int clients>
void atOnce(void (*work)()) {
  std::vector<std::thread> threads;
  for (int i = 0; i < clients; ++i)
    threads.emplace_back([work] {
      for (int call = 0; call < 100; ++call) work();
    });
  for (auto& thread : threads) thread.join();
}

Bench small(
    "com/call", "a call with 100 bytes, on a thread of its own", [] { onThread(callToy<100>); },
    "the same bytes through a socket", [] { onThread(callEcho<100>); }, serveToys);
Bench large(
    "com/write", "a call with 128 KB, on a thread of its own", [] { onThread(callToy<131072>); },
    "the same bytes through a socket", [] { onThread(callEcho<131072>); }, serveToys);
Bench many(
    "com/clients", "1600 calls by 16 threads", [] { atOnce<16>(callToy<100>); }, "100 calls by one",
    [] { atOnce<1>(callToy<100>); }, serveToys);

}  // namespace
