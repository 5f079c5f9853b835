#pragma once
// The two COM interfaces between the host and its clients, derived from the list of calls. Their methods answer
// S_OK whenever they ran; the call's own code is the first result.

#include <unknwn.h>

#include "api/Calls.h"

namespace kiv {

/// Where a list goes that the client then walks through.
struct ListBuffer {
  BYTE* bytes;
  LONG size;
};

/// Where events go: an IEvents.
struct EventTarget {
  IID iid;
  IUnknown* sink;
};

namespace api {

/// What stands in a method for an argument of the call.
template <Travel travel, class Type>
struct Carried {
  using In = Type;
};
template <class Type>
struct Carried<Travel::kDevices, Type> {
  using In = ListBuffer;  // handles in decimal, each followed by ":"
};
template <class Type>
struct Carried<Travel::kWindows, Type> {
  using In = ListBuffer;  // for each printer the length and the letters of its name, the same for its port; 0
};
template <class Type>
struct Carried<Travel::kEvents, Type> {
  using In = EventTarget;
};

template <class Token>
using CarriedIn = typename Carried<Token::kTravel, typename Token::Type>::In;

}  // namespace api

#define KIV_CARRIED(argument) api::CarriedIn<api::argument> argument

/// The host's interface; its id is the setting "ServerIID".
struct IKiv : IUnknown {
#define KIV_METHOD(function, method, ...) \
  virtual HRESULT method(LONG* result, KIV_LIST(KIV_CARRIED, __VA_ARGS__)) = 0;
  KIV_CALLS(KIV_METHOD)
#undef KIV_METHOD
};

/// The methods of IEvents in their order. No event is so important that a client may be waited for: see the
/// host's deliveries.
#define KIV_EVENTS(EVENT)                                                           \
  EVENT(onAlert, Handle, Event, SizeOrNothing, ClientId)                            \
  EVENT(onNotification, Handle, EventKind, EventId, Event, SizeOrNothing, ClientId) \
  EVENT(onAsyncData, Handle, EventKind, Event, SizeOrNothing, ClientId, EventValue) \
  EVENT(onReport, ClientId, Handle, Event, SizeOrNothing)

/// A client's interface; its id is the setting "EventSinkIID".
struct IEvents : IUnknown {
#define KIV_METHOD(method, ...) virtual HRESULT method(KIV_PARAMETERS(__VA_ARGS__)) = 0;
  KIV_EVENTS(KIV_METHOD)
#undef KIV_METHOD
};

}  // namespace kiv
