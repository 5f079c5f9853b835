#pragma once
// The public interface: what any program may ask of the system's devices. Each call is described here, once,
// and five rooms are derived from it:
//
//   core/calls/exports  VR__dude, the system library, which does the work
//   host                the program that loads it and serves all others
//   proxy               what carries a call from process to process
//   client              VR__vevo, the library with the same functions that programs load
//   client/loader       KivClient, which binds that library by name
//
// A new call is one line here, a function of System in core/calls/, and for programs one in client/loader/KivClient.h.
// With ClientId it acts in its client's name alone; with AnyClientId it is everybody's.
//
//   CALL(function, its method in IKiv, argument...)
//
// All functions answer 0 or a Win32 code, and none lets an exception out. A buffer that is too small gets no
// part of the value: the call answers 122, and the length says what is needed.

#include <initializer_list>

#include "api/Arguments.h"
#include "api/ForEach.h"

/// The calls that the host serves, in the order of the methods of IKiv: add new ones at the end.
#define KIV_CALLS(CALL)                                                                                      \
  CALL(KivEnumPrinters, Enumprinters, AnyClientId, Transport, Filter, EachDevice)                            \
  CALL(KivEnumSpecificPrinter, enumSpecificPrinter, AnyClientId, PortName, FoundHandle)                      \
  CALL(KivGetClientId, getClientId, NewClientId, Computer)                                                   \
  CALL(KivDiscovery, discovery, AnyClientId, Transport, DiscoveryParameters)                                 \
  CALL(KivGetDiscoveryDefaults, getDiscoveryDefaults, AnyClientId, Transport, DefaultsBuffer, SizeInSystem,  \
       Length)                                                                                               \
  CALL(KivSetDiscoveryDefaults, setDiscoveryDefaults, AnyClientId, Transport, Defaults)                      \
  CALL(KivSetClientInfo, setClientInfo, AnyClientId, Key, Text)                                              \
  CALL(KivOpenPrinter, openPrinter, ClientId, Handle)                                                        \
  CALL(KivClosePrinter, closePrinter, ClientId, Handle)                                                      \
  CALL(KivStartJobPrinter, startJobPrinter, ClientId, Handle, SpoolerJobId, PrintObject, MachineName,        \
       DocumentName, UserName)                                                                               \
  CALL(KivWritePrinter, writePrinter, ClientId, Handle, Data, DataSize, Written)                             \
  CALL(KivEndJobPrinter, endJobPrinter, ClientId, Handle)                                                    \
  CALL(KivCancelJobPrinter, cancelJobPrinter, AnyClientId, Handle)                                           \
  CALL(KivExchangeNpaPrinter, exchangeNpaPrinter, AnyClientId, Handle, Request, RequestSizeOrNothing, Reply, \
       SizeOrNothing, Length)                                                                                \
  CALL(KivGetCachePrinter, getCachePrinter, AnyClientId, Handle, Cache, SizeOrNothing, Length)               \
  CALL(KivGetStringPrinter, getStringPrinter, AnyClientId, Handle, Key, TextBuffer, Size, Length)            \
  CALL(KivGetByteArrayPrinter, getByteArrayPrinter, AnyClientId, Handle, Key, ByteBuffer, SizeInClient,      \
       Length)                                                                                               \
  CALL(KivGetLongPrinter, getLongPrinter, AnyClientId, Handle, Key, FoundNumber)                             \
  CALL(KivRegisterForAlertsPrinter, registerForAlertsPrinter, NonzeroClientIdInSystem, Handle, Mask,         \
       OnAlert)                                                                                              \
  CALL(KivRegisterForNotificationsPrinter, registerForNotificationsPrinter, NonzeroClientId, Handle,         \
       Category, OnNotification)                                                                             \
  CALL(KivUnregisterForAlertsPrinter, unregisterForAlertsPrinter, NonzeroClientIdInClient, Handle)           \
  CALL(KivUnregisterForNotificationsPrinter, unregisterForNotificationsPrinter, ClientId, Handle)            \
  CALL(KivSetStringPrinter, setStringPrinter, AnyClientId, Handle, Key, CountedText, TextLength)             \
  CALL(KivSetLongPrinter, setLongPrinter, AnyClientId, Handle, Key, Number)                                  \
  CALL(KivSetByteArrayPrinter, setByteArrayPrinter, AnyClientId, Handle, Key, Bytes, SizeInSystem)           \
  CALL(KivGetCurrentStatePrinter, getCurrentStatePrinter, AnyClientId, HandleAtLast, PrinterState)           \
  CALL(KivValidatePortName, validatePortName, AnyClientId, CheckedPortName)                                  \
  CALL(KivDeletePrinter, deletePrinter, AnyClientId, Handle)                                                 \
  CALL(KivEnumScanners, enumScanners, AnyClientId, Transport, Unused, EachDevice)                            \
  CALL(KivEnumSpecificScanner, enumSpecificScanner, AnyClientId, DeviceName, FoundHandle)                    \
  CALL(KivOpenScanner, openScanner, ClientId, Handle)                                                        \
  CALL(KivCloseScanner, closeScanner, ClientId, Handle)                                                      \
  CALL(KivStartJobScanner, startJobScanner, ClientId, Handle, JobParameters)                                 \
  CALL(KivEndJobScanner, endJobScanner, ClientId, Handle)                                                    \
  CALL(KivCancelJobScanner, cancelJobScanner, ClientId, Handle)                                              \
  CALL(KivExchangeDataScanner, exchangeDataScanner, ClientId, Handle, Request, RequestSize, Reply,           \
       SizeInSystem, Length)                                                                                 \
  CALL(KivGetStringScanner, getStringScanner, AnyClientId, Handle, Key, TextBuffer, Size, Length)            \
  CALL(KivGetLongScanner, getLongScanner, AnyClientId, Handle, Key, FoundNumber)                             \
  CALL(KivDeleteScanner, deleteScanner, AnyClientId, Handle)                                                 \
  CALL(KivRegisterForAsyncDataScanner, registerForAsyncDataScanner, NonzeroClientIdInClient, Handle, Mask,   \
       OnAsyncData)                                                                                          \
  CALL(KivUnregisterForAsyncDataScanner, unregisterForAsyncDataScanner, ClientId, Handle)                    \
  CALL(KivSetJobLongScanner, setJobLongScanner, ClientId, Handle, Key, NonzeroNumber)                        \
  CALL(KivSetJobStringScanner, setJobStringScanner, ClientId, Handle, Key, Text)                             \
  CALL(KivGetCurrentStateScanner, getCurrentStateScanner, AnyClientId, HandleAtLast, ScannerState)           \
  CALL(KivEnumHids, enumHids, AnyClientId, Transport, Filter, EachDevice)                                    \
  CALL(KivEnumSpecificHid, enumSpecificHid, AnyClientId, DeviceName, FoundHandle)                            \
  CALL(KivOpenHid, openHid, ClientId, Handle)                                                                \
  CALL(KivCloseHid, closeHid, ClientId, Handle)                                                              \
  CALL(KivRegisterForReportsHid, registerForReprotsHid, ClientId, Handle, OnReport)                          \
  CALL(KivUnregisterForReportsHid, unregisterForReportsHid, ClientId, Handle)                                \
  CALL(KivRegisterForNotificationsHid, registerForNotificationsHid, NonzeroClientIdInSystem, Handle,         \
       OnNotification)                                                                                       \
  CALL(KivUnregisterForNotificationsHid, unregisterForNotificationsHid, NonzeroClientIdInSystem, Handle)     \
  CALL(KivDeleteHid, deleteHid, AnyClientId, Handle)                                                         \
  CALL(KivGetStringHid, getStringHid, AnyClientId, Handle, Key, TextBuffer, SizeInSystem, Length)            \
  CALL(KivGetLongHid, getLongHid, AnyClientId, HandleAtLast, Key, FoundNumber)                               \
  CALL(KivGetCurrentStateHid, getCurrentStateHid, AnyClientId, HandleAtLast, HidState)                       \
  CALL(KivGetHostInfo, getHostInfo, AnyClientId, Key, HostBuffer, Size, HostLength)                          \
  CALL(KivSetHostInfo, setHostInfo, AnyClientId, Key, HostText, Size)                                        \
  CALL(KivEnumWindowsScanners, enumWindowsScanners, AnyClientId, Transport, EachWindowsPrinter)              \
  CALL(KivEnumWindowsHids, enumWindowsHids, AnyClientId, Transport, EachWindowsPrinter)

/// What both libraries do for the process that loads them, and for the installation. The second name is that of
/// the host's action.
#define KIV_LOCAL_CALLS(CALL)                                                                             \
  CALL(KivInitialize, initialize)                                                                         \
  CALL(KivUninitialize, uninitialize)                                                                     \
  CALL(KivGetWideStringPrinter, getWideStringPrinter, AnyClientId, Handle, Key, WideBuffer, Size, Length) \
  CALL(KivInstall, install)                                                                               \
  CALL(KivUninstall, uninstall)                                                                           \
  CALL(KivResume, resume)                                                                                 \
  CALL(KivSuspend, suspend)                                                                               \
  CALL(KivAddMonitor, addMonitor)                                                                         \
  CALL(KivAddTransport, addTransport, Plugin)

/// The exports of the client library, and those of the system library.
#define KIV_CLIENT_CALLS(CALL) KIV_CALLS(CALL) KIV_LOCAL_CALLS(CALL)
#define KIV_ALL_CALLS(CALL) KIV_CLIENT_CALLS(CALL) CALL(KivRemoveTransport, removeTransport, Plugin)

// For the functions that a list declares: their arguments, each under the name of its type.
#define KIV_PARAMETERS(...) KIV_LIST(KIV_PARAMETER, __VA_ARGS__)
#define KIV_PARAMETER(argument) api::argument::Type argument
#define KIV_NAMES(...) KIV_LIST(KIV_NAME, __VA_ARGS__)
#define KIV_NAME(argument) argument

namespace kiv::api {

/// A call as a type, api::KivOpenPrinter, for templates.
template <class... Tokens>
struct Call {
  using Description = Call;
  using Function = LONG(typename Tokens::Type...);
  static constexpr bool kIsInOwnName = (Tokens::kIsOwnClient || ...);

  /// The code with which a side answers the call at once; 0 when the arguments are all there. A missing
  /// device comes first.
  static constexpr int refuse([[maybe_unused]] Side side, typename Tokens::Type... values) {
    int code = 0;
    for ([[maybe_unused]] Turn turn : {Turn::kFirst, Turn::kSecond, Turn::kLast})
      ((code = code == 0 && Tokens::kTurn == turn ? api::refuse<Tokens>(side, values) : code), ...);
    return code;
  }
};

#define KIV_DESCRIBE(function, method, ...)    \
  struct function : Call<__VA_ARGS__> {        \
    static constexpr char kName[] = #function; \
    static constexpr char kMethod[] = #method; \
  };
KIV_ALL_CALLS(KIV_DESCRIBE)
#undef KIV_DESCRIBE

}  // namespace kiv::api
