#pragma once
// Makes a library that carries the calls of interfaces between processes. It names for each method how every
// parameter travels; all else follows:
//
//   using Toy = ndr::Interface<ndr::Method<&IToy::add, ndr::Number, ndr::Number, ndr::Result>,
//                                    ndr::Method<&IToy::write, ndr::Bytes, ndr::Number>>;
//   const ProxyInterface interfaces[] = {Toy::describe("IToy", IID_IToy)};
//
//   client            in the client's process                           in the server's            server
//   toy->add(1,2,&r)  ndr::Method::call --> channel ==== request ====>  ndr::Method::serve  -->   add(1,2,&r)
//                                           channel <=== answer ======
//
// The library exports DllGetClassObject, DllCanUnloadNow, DllRegisterServer and DllUnregisterServer, which
// pass their work on to the functions below. Nobody trusts the other side: sizes are checked before any
// memory depends on them, and what a method does not fill goes back as zeros.

#include <atomic>
#include <tuple>
#include <type_traits>

#include "objidl.h"
#include "rpcndr.h"

// ---- the library's tables -------------------------------------------------------------------------------

/// What an interface pointer of a proxy leads to.
struct RpcProxy {
  const void* const* methods;
  IRpcChannelBuffer* channel;
  const IID* iid;
};

/// Serves one call: `server` is the object's pointer for this interface. A code other than 0 goes to the client
/// in place of an answer.
using RpcServe = HRESULT (*)(void* server, RPCOLEMESSAGE* message, IRpcChannelBuffer* channel);

struct ProxyInterface {
  const char* name;
  const IID* iid;
  const void* const* methods;  // as the compiler lays them out, IUnknown's first
  const RpcServe* serve;       // without IUnknown's
  ULONG count;                 // of all methods
};

struct ProxyFileInfo {
  const ProxyInterface* interfaces;
  ULONG count;
};

/// Counts what a library has made and others still use. One for each library, zero at first.
struct CStdPSFactoryBuffer {
  std::atomic<LONG> users;
};

/// Answers the library's factory, for its class alone.
PLATFORM_API HRESULT WINAPI NdrDllGetClassObject(REFCLSID clsid, REFIID iid, void** object,
                                                 const ProxyFileInfo* file, const CLSID* libraryClass,
                                                 CStdPSFactoryBuffer* factory);
PLATFORM_API HRESULT WINAPI NdrDllCanUnloadNow(CStdPSFactoryBuffer* factory);
/// Enters the library's class under that id, and each interface with its name and number of methods.
PLATFORM_API HRESULT WINAPI NdrDllRegisterProxy(HMODULE library, const ProxyFileInfo* file,
                                                const CLSID* libraryClass);
PLATFORM_API HRESULT WINAPI NdrDllUnregisterProxy(HMODULE library, const ProxyFileInfo* file,
                                                  const CLSID* libraryClass);

// ---- what the methods below call ------------------------------------------------------------------------

PLATFORM_API HRESULT WINAPI IUnknown_QueryInterface_Proxy(RpcProxy* self, REFIID iid, void** object);
PLATFORM_API ULONG WINAPI IUnknown_AddRef_Proxy(RpcProxy* self);
PLATFORM_API ULONG WINAPI IUnknown_Release_Proxy(RpcProxy* self);

/// The receiver of the message gets a reference on the object, and finds it by the number; 0 is null.
PLATFORM_API HRESULT WINAPI NdrMarshalInterface(RPCOLEMESSAGE* message, REFIID iid, IUnknown* object,
                                                ULONG* number);
/// Each number once.
PLATFORM_API HRESULT WINAPI NdrUnmarshalInterface(RPCOLEMESSAGE* message, ULONG number, REFIID iid,
                                                  IUnknown** object);

namespace ndr {

constexpr HRESULT kNullPointer = HRESULT_FROM_WIN32(RPC_X_NULL_REF_POINTER);
constexpr HRESULT kBadData = HRESULT_FROM_WIN32(RPC_X_BAD_STUB_DATA);

struct Output : Writer {
  Output() = default;
  explicit Output(RPCOLEMESSAGE& to) : Writer(to.Buffer), message(&to) {}
  RPCOLEMESSAGE* message = nullptr;  // null when only counting
  HRESULT code = S_OK;
};

struct Input : Reader {
  explicit Input(RPCOLEMESSAGE& from) : Reader(from.Buffer, from.cbBuffer), message(from) {}
  RPCOLEMESSAGE& message;
  HRESULT code = S_OK;
};

// ---- kinds of parameters --------------------------------------------------------------------------------
// `size` is the value of the parameter behind, for arrays that are as long as that one says.

/// Goes nowhere: the server gets null.
struct Nothing {
  // In the client: what it refuses to send, what it sends, what it takes from the answer.
  template <class T>
  static HRESULT refuse(const T&, LONG) {
    return S_OK;
  }
  template <class T>
  static void ask(Output&, const T&, LONG) {}
  template <class T>
  static void fetch(Input&, const T&, LONG) {}

  // In the server: takes it from the request, finds room in the answer, and cleans up after the call.
  template <class T>
  static void take(Input&, T&) {}
  static bool isWrong(LONG) { return false; }
  template <class T>
  static void answer(Output&, T&, LONG) {}
  template <class T>
  static void leave(T&) {}
};

struct Number : Nothing {
  template <class T>
  static void ask(Output& request, const T& value, LONG) {
    request.number(static_cast<ULONG>(value));
  }
  template <class T>
  static void take(Input& request, T& value) {
    value = static_cast<T>(request.number());
  }
};

/// A text that may be null.
struct Text : Nothing {
  static void ask(Output& request, const char* value, LONG) {
    request.number(value != nullptr);
    if (value) request.bytes(value, std::strlen(value) + 1);
  }
  static void take(Input& request, const char*& value) {
    if (!request.number()) return;
    ULONG count = request.number();
    auto* text = reinterpret_cast<const char*>(request.space(count));
    if (text && (count == 0 || std::memchr(text, 0, count) != text + count - 1)) request.spoil();
    value = request.isSpoilt() ? nullptr : text;
  }
};

constexpr bool isWrongSize(LONG size) {
  return size < 0 || size > kMost;
}

/// An array that may be null when its size is 0.
struct OptionalBytes : Nothing {
  template <class T>
  static HRESULT refuse(const T& value, LONG size) {
    return isWrongSize(size) || (!value && size) ? kBadData : S_OK;
  }
  template <class T>
  static void ask(Output& request, const T& value, LONG size) {
    request.number(value != nullptr);
    if (value) request.bytes(value, static_cast<size_t>(size));
  }
  template <class T>
  static void take(Input& request, T& value) {
    ULONG count = 0;
    if (request.number()) {
      count = request.number();
      value = reinterpret_cast<T>(request.space(count));
    }
    if (request.next() != count) request.spoil();
  }
};

/// An array.
struct Bytes : OptionalBytes {
  template <class T>
  static HRESULT refuse(const T& value, LONG size) {
    return value ? OptionalBytes::refuse(value, size) : kNullPointer;
  }
  template <class T>
  static void take(Input& request, T& value) {
    OptionalBytes::take(request, value);
    if (!value) request.spoil();
  }
};

/// An array that comes back.
struct Buffer : Nothing {
  template <class T>
  static HRESULT refuse(const T& value, LONG size) {
    return !value ? kNullPointer : isWrongSize(size) ? kBadData : S_OK;
  }
  static bool isWrong(LONG size) { return isWrongSize(size); }
  template <class T>
  static void answer(Output& answer, T& value, LONG size) {
    if (BYTE* place = answer.space(static_cast<size_t>(size))) value = reinterpret_cast<T>(place);
  }
  template <class T>
  static void fetch(Input& answer, const T& value, LONG size) {
    BYTE* place = answer.space(static_cast<size_t>(size));
    if (place && size) std::memcpy(value, place, static_cast<size_t>(size));
  }
};

/// A number that comes back.
struct Result : Nothing {
  template <class T>
  static HRESULT refuse(const T& value, LONG) {
    return value ? S_OK : kNullPointer;
  }
  template <class T>
  static void answer(Output& answer, T& value, LONG) {
    if (BYTE* place = answer.space(sizeof *value)) value = reinterpret_cast<T>(place);
  }
  template <class T>
  static void fetch(Input& answer, const T& value, LONG) {
    static_assert(sizeof *value == 4);
    if (BYTE* place = answer.space(sizeof *value)) std::memcpy(value, place, sizeof *value);
  }
};

/// A number that goes there and comes back.
struct InOut : Result {
  template <class T>
  static void ask(Output& request, const T& value, LONG) {
    request.number(static_cast<ULONG>(*value));
  }
  template <class T>
  static void take(Input& request, T& value) {
    value = reinterpret_cast<T>(request.space(sizeof *value));
  }
  template <class T>
  static void answer(Output& answer, T& value, LONG) {
    if (BYTE* place = answer.space(sizeof *value))
      value = static_cast<T>(std::memcpy(place, value, sizeof *value));
  }
};

/// An array that comes back, as a record {bytes, size}.
struct Record : Nothing {
  template <class T>
  static HRESULT refuse(const T& value, LONG) {
    return Buffer::refuse(value.bytes, value.size);
  }
  template <class T>
  static void ask(Output& request, const T& value, LONG) {
    Number::ask(request, value.size, 0);
  }
  template <class T>
  static void take(Input& request, T& value) {
    Number::take(request, value.size);
    if (isWrongSize(value.size)) request.spoil();
  }
  template <class T>
  static void answer(Output& answer, T& value, LONG) {
    Buffer::answer(answer, value.bytes, value.size);
  }
  template <class T>
  static void fetch(Input& answer, const T& value, LONG) {
    Buffer::fetch(answer, value.bytes, value.size);
  }
};

/// An object of the client, as a record {iid, sink}. It may be null.
struct Object : Nothing {
  template <class T>
  static void ask(Output& request, const T& value, LONG) {
    ULONG number = 0;
    if (request.message && SUCCEEDED(request.code))
      request.code = NdrMarshalInterface(request.message, value.iid, value.sink, &number);
    request.bytes(&value.iid, sizeof value.iid);
    request.number(number);
  }
  template <class T>
  static void take(Input& request, T& value) {
    if (request.number() != sizeof value.iid) return request.spoil();
    BYTE* iid = request.space(sizeof value.iid);
    ULONG number = request.number();
    if (request.isSpoilt()) return;
    std::memcpy(&value.iid, iid, sizeof value.iid);
    request.code = NdrUnmarshalInterface(&request.message, number, value.iid, &value.sink);
    if (FAILED(request.code)) request.spoil();
  }
  template <class T>
  static void leave(T& value) {
    if (value.sink) value.sink->Release();
  }
};

// ---- methods --------------------------------------------------------------------------------------------

template <auto method, class... Kinds>
struct Method;

template <class Interface, class... Types, HRESULT (Interface::*method)(Types...), class... Kinds>
struct Method<method, Kinds...> {
  static_assert(sizeof...(Types) == sizeof...(Kinds), "one kind for each parameter");
  using Order = std::index_sequence_for<Types...>;

  /// The method with that number in the table of a proxy.
  template <ULONG number>
  static HRESULT call(RpcProxy* self, Types... values) {
    return ask(*self, number, Values{{values...}}, Order());
  }

  static HRESULT serve(void* server, RPCOLEMESSAGE* message, IRpcChannelBuffer* channel) {
    return answer(static_cast<Interface*>(server), *message, *channel, Order());
  }

private:
  struct Values : std::tuple<Types...> {
    template <size_t i>
    LONG size() const {
      if constexpr (i + 1 < sizeof...(Types))
        if constexpr (std::is_integral_v<std::tuple_element_t<i + 1, std::tuple<Types...>>>)
          return static_cast<LONG>(std::get<i + 1>(*this));
      return 0;
    }
  };

  /// The server's: what the client has lent goes back, however the call ends.
  struct Taken : Values {
    ~Taken() { leave(Order()); }
    template <size_t... i>
    void leave(std::index_sequence<i...>) {
      (Kinds::leave(std::get<i>(*this)), ...);
    }
  };

  template <size_t... i>
  static HRESULT ask(RpcProxy& proxy, ULONG number, const Values& values, std::index_sequence<i...>) {
    HRESULT code = S_OK;
    ((code = code ? code : Kinds::refuse(std::get<i>(values), values.template size<i>())), ...);
    if (code) return code;
    auto write = [&](Output& request) {
      (Kinds::ask(request, std::get<i>(values), values.template size<i>()), ...);
    };
    Output count;
    write(count);
    RPCOLEMESSAGE message{nullptr, nullptr, static_cast<ULONG>(count.size()), number};
    if (code = proxy.channel->GetBuffer(&message, *proxy.iid); FAILED(code)) return code;
    Output request(message);
    write(request);
    if (FAILED(request.code)) {
      proxy.channel->FreeBuffer(&message);
      return request.code;
    }
    if (code = proxy.channel->SendReceive(&message, nullptr); FAILED(code)) return code;
    Input answer(message);
    code = static_cast<HRESULT>(answer.number());
    // A failed method has no results: what the caller has there stays.
    if (SUCCEEDED(code)) (Kinds::fetch(answer, std::get<i>(values), values.template size<i>()), ...);
    proxy.channel->FreeBuffer(&message);
    return answer.isSpoilt() ? kBadData : code;
  }

  template <size_t... i>
  static HRESULT answer(Interface* server, RPCOLEMESSAGE& message, IRpcChannelBuffer& channel,
                        std::index_sequence<i...>) {
    Taken values{};
    Input request(message);
    (Kinds::take(request, std::get<i>(values)), ...);
    if (FAILED(request.code)) return request.code;
    if (request.isSpoilt() || (Kinds::isWrong(values.template size<i>()) || ...)) return kBadData;
    auto place = [&](Output& answer) {
      BYTE* code = answer.space(sizeof(HRESULT));
      (Kinds::answer(answer, std::get<i>(values), values.template size<i>()), ...);
      return code;
    };
    Output count;
    place(count);
    message.cbBuffer = static_cast<ULONG>(count.size());
    if (HRESULT code = channel.GetBuffer(&message, IID_IUnknown); FAILED(code)) return code;
    Output answer(message);
    BYTE* result = place(answer);
    HRESULT code = (server->*method)(std::get<i>(values)...);
    std::memcpy(result, &code, sizeof code);
    return S_OK;
  }
};

/// All methods of an interface in their order, after those of IUnknown.
template <class... Methods>
class Interface {
public:
  static ProxyInterface describe(const char* name, const IID& iid) {
    return {name, &iid, Calls<std::index_sequence_for<Methods...>>::table, kServe, 3 + sizeof...(Methods)};
  }

private:
  template <class>
  struct Calls;
  template <size_t... i>
  struct Calls<std::index_sequence<i...>> {
    // A client's compiler takes this for the table of virtual functions that every interface begins with.
    static inline const void* const table[] = {
        reinterpret_cast<const void*>(&IUnknown_QueryInterface_Proxy),
        reinterpret_cast<const void*>(&IUnknown_AddRef_Proxy),
        reinterpret_cast<const void*>(&IUnknown_Release_Proxy),
        reinterpret_cast<const void*>(&Methods::template call<3 + i>)...};
  };
  static constexpr RpcServe kServe[] = {&Methods::serve...};
};

}  // namespace ndr
