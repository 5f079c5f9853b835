// What another process may send as a call of IKiv: the first byte is the method, the rest its arguments. Whatever
// then reaches the host's object can be read or filled to its end.

#include <objidl.h>

#include <cstdlib>
#include <cstring>
#include <vector>

#include "api/IKiv.h"
#include "framework/libraries/ServerGuids.h"

extern "C" HRESULT DllGetClassObject(REFCLSID clsid, REFIID iid, void** object);

using namespace kiv;

namespace {

// The volatile sum forces each byte to be loaded, as the compiler would drop reads whose result
// nobody uses.
void read(const void* bytes, size_t size) {
  static volatile unsigned sum;
  for (size_t i = 0; i < size; ++i) sum = sum + static_cast<const BYTE*>(bytes)[i];
}

/// `next` is the argument behind, which is the size of an array.
template <class Argument, class Value>
void use(const Value& value, LONG next) {
  using api::Travel;
  // The branch is chosen at compile time. Kinds not named here, such as plain numbers, are left
  // alone.
  constexpr Travel travel = Argument::kTravel;
  if constexpr (travel == Travel::kText) {
    if (value) read(value, std::strlen(value));
  } else if constexpr (travel == Travel::kBytes) {
    read(value, static_cast<size_t>(next));
  } else if constexpr (travel == Travel::kBuffer) {
    std::memset(value, 1, static_cast<size_t>(next));
  } else if constexpr (travel == Travel::kResult || travel == Travel::kInOut) {
    read(value, sizeof *value);
    *value = 1;
  } else if constexpr (travel == Travel::kDevices || travel == Travel::kWindows) {
    std::memset(value.bytes, 1, static_cast<size_t>(value.size));
  }
}

template <class... Arguments>
struct All {
  template <class... Values>
  static void use(const Values&... values) {
    // Gives each argument the number behind it. For a pointer and 5, numbers is {0, 5, 0}: the
    // pointer gets 5, and the last argument gets the closing 0, which keeps the step past it
    // inside the array.
    const LONG numbers[] = {numberOf(values)..., 0};
    const LONG* next = numbers;
    (::use<Arguments>(values, *++next), ...);
  }

private:
  template <class Value>
  static LONG numberOf(const Value& value) {
    if constexpr (std::is_integral_v<Value>)
      return static_cast<LONG>(value);
    else
      return 0;
  }
};

struct Host final : IKiv {
  HRESULT QueryInterface(REFIID, void** object) override {
    *object = this;
    return S_OK;
  }
  // The counts are fixed because the one object is static and must outlive the stub's references.
  ULONG AddRef() override { return 2; }
  ULONG Release() override { return 1; }

#define TOKEN(argument) api::argument
#define METHOD(function, method, ...)                                         \
  HRESULT method(LONG* result, KIV_LIST(KIV_CARRIED, __VA_ARGS__)) override { \
    *result = 1;                                                              \
    All<KIV_LIST(TOKEN, __VA_ARGS__)>::use(KIV_NAMES(__VA_ARGS__));           \
    return S_OK;                                                              \
  }
  KIV_CALLS(METHOD)
};

struct Channel final : IRpcChannelBuffer {
  HRESULT QueryInterface(REFIID, void**) override { return E_NOINTERFACE; }
  ULONG AddRef() override { return 2; }
  ULONG Release() override { return 1; }

  // The stub asks here for room for its answer. The vector owns it until the channel goes, so
  // FreeBuffer has nothing to do.
  HRESULT GetBuffer(RPCOLEMESSAGE* message, REFIID) override {
    answer.resize(message->cbBuffer);
    message->Buffer = answer.data();
    return S_OK;
  }
  HRESULT SendReceive(RPCOLEMESSAGE*, ULONG*) override { return E_UNEXPECTED; }
  HRESULT FreeBuffer(RPCOLEMESSAGE*) override { return S_OK; }

  std::vector<BYTE> answer;
};

// Goes through the library's own class factory, whose class id is the server interface's id. The
// stub is kept for good; without one nothing can be tested, hence the abort.
IRpcStubBuffer* makeStub() {
  static Host host;
  const GUID server = ServerGuids().serverInterface;
  IPSFactoryBuffer* factory = nullptr;
  IRpcStubBuffer* stub = nullptr;
  if (FAILED(DllGetClassObject(server, IID_IPSFactoryBuffer, reinterpret_cast<void**>(&factory))) ||
      FAILED(factory->CreateStub(server, &host, &stub)))
    abort();
  factory->Release();
  return stub;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  static IRpcStubBuffer* const stub = makeStub();
  if (size == 0) return 0;
  // The method number is cut off and the rest copied to a block of exactly its size, so a read
  // past the arguments leaves the block: from {3, 8, 9} method 3 gets two bytes.
  std::vector<BYTE> request(bytes + 1, bytes + size);
  Channel channel;
  RPCOLEMESSAGE message{nullptr, request.data(), static_cast<ULONG>(request.size()), bytes[0]};
  stub->Invoke(&message, &channel);
  return 0;
}
