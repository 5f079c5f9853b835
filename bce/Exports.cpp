// VR__comm's exports, one line each. Old programs link to any of them, many by its number: the first line here is
// number 1, so the order never changes. So does how many arguments there are, which are machine words, whatever the
// programs take them for.

#include "api/ForEach.h"
#include "bce/Frame.h"

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID) {
  if (reason == DLL_PROCESS_ATTACH) {
    DisableThreadLibraryCalls(module);
    kiv::bce::setModule(module);
    kiv::bce::initialize();
  } else if (reason == DLL_PROCESS_DETACH) {
    kiv::bce::uninitialize();
  }
  return TRUE;
}

namespace kiv::bce {
namespace {

using Word = ULONG_PTR;

/// A caller leaves the rest of a word as it was.
template <class Value>
Value read(Word word) {
  if constexpr (std::is_pointer_v<Value>)
    return reinterpret_cast<Value>(word);
  else
    return static_cast<Value>(word);
}

// What is behind an export. Each of these makes a function that gets the export's name and its arguments.

/// Something that is in Bce.h.
template <class Answer, class... Values>
auto works(Answer (*call)(Values...)) {
  return [=](const char*, auto... words) { return answer([=] { return call(read<Values>(words)...); }); };
}

/// Another export, which stands above.
template <class Answer, class... Words>
auto forwards(Answer (*target)(Words...)) {
  return [=](const char* name, Words... words) {
    return answer([=]() -> Answer {
      TraceScope trace(category::kLegacyClient, name);
      if constexpr (std::is_void_v<Answer>)
        target(words...);
      else
        return static_cast<Answer>(trace.result(target(words...)));
    });
  };
}

/// The same answer for everybody.
auto answers(LONG result, const char* text = "") {
  return [=](const char* name, auto...) {
    return answer([=] {
      TraceScope trace(category::kLegacyClient, name);
      trace.setResult(text);
      return result;
    });
  };
}

const auto unsupported = answers(kFail, "BCE_FAIL (unsupported)");

void nothing(const char* name) {
  TraceScope trace(category::kLegacyClient, name);
}

}  // namespace

#define BCE_EXPORT(name, count, kind) BCE_DEFINE(name, kind, BCE_ARGUMENTS_##count)
#define BCE_DEFINE(name, kind, ...)                                             \
  extern "C" __declspec(dllexport) auto name(KIV_LIST(BCE_WORD, __VA_ARGS__)) { \
    return kind(#name __VA_OPT__(, ) __VA_ARGS__);                              \
  }
#define BCE_WORD(argument) Word argument
#define BCE_ARGUMENTS_0
#define BCE_ARGUMENTS_1 a
#define BCE_ARGUMENTS_2 a, b
#define BCE_ARGUMENTS_3 a, b, c
#define BCE_ARGUMENTS_4 a, b, c, d
#define BCE_ARGUMENTS_5 a, b, c, d, e
#define BCE_ARGUMENTS_6 a, b, c, d, e, f
#define BCE_ARGUMENTS_7 a, b, c, d, e, f, g
#define BCE_ARGUMENTS_8 a, b, c, d, e, f, g, h

BCE_EXPORT(Initialize, 0, works(initialize))
BCE_EXPORT(Uninitialize, 0, works(uninitialize))
BCE_EXPORT(BceCancelJob, 2, works(cancelJob))
BCE_EXPORT(BceCaptureAlerts, 5, works(captureAlerts))
BCE_EXPORT(BceCaptureAlertsEx, 6, unsupported)
BCE_EXPORT(BceCaptureAlertsExLM, 6, forwards(BceCaptureAlertsEx))
BCE_EXPORT(BceCaptureAlertsLM, 5, forwards(BceCaptureAlerts))
BCE_EXPORT(BceClose, 2, works(close))
BCE_EXPORT(BceCloseLM, 2, forwards(BceClose))
BCE_EXPORT(BceDeviceIoControl, 8, unsupported)
BCE_EXPORT(BceDeviceIoControlLM, 8, forwards(BceDeviceIoControl))
BCE_EXPORT(BceEndDoc, 2, works(endDoc))
BCE_EXPORT(BceEndDocLM, 2, forwards(BceEndDoc))
BCE_EXPORT(BceEnumByUNC, 4, works(enumByUNC))
BCE_EXPORT(BceEnumByUNCLM, 4, forwards(BceEnumByUNC))
BCE_EXPORT(BceEnumJobs, 5, unsupported)
BCE_EXPORT(BceEnumPrinters, 3, answers(0))
BCE_EXPORT(BceEnumPrintersLM, 3, forwards(BceEnumPrinters))
BCE_EXPORT(BceEnumQueues, 5, unsupported)
BCE_EXPORT(BceEnumSpecific, 4, answers(0))
BCE_EXPORT(BceEnumSpecificEx, 5, unsupported)
BCE_EXPORT(BceEnumSpecificExLM, 5, forwards(BceEnumSpecificEx))
BCE_EXPORT(BceEnumSpecificLM, 4, forwards(BceEnumSpecific))
BCE_EXPORT(BceEnumSpecificPort, 4, works(enumSpecificPort))
BCE_EXPORT(BceEnumSpecificPortLM, 4, forwards(BceEnumSpecificPort))
BCE_EXPORT(BceExchangeNetInfo, 8, unsupported)
BCE_EXPORT(BceExchangeNetInfoLM, 8, forwards(BceExchangeNetInfo))
BCE_EXPORT(BceFlushMWOBuffer, 2, answers(kOkay, "BCE_OKAY"))
BCE_EXPORT(BceGetCache, 5, works(getCache))
BCE_EXPORT(BceGetConnectionNames, 6, unsupported)
BCE_EXPORT(BceGetConnectionNamesLM, 6, forwards(BceGetConnectionNames))
BCE_EXPORT(BceGetDeviceIDString, 4, unsupported)
BCE_EXPORT(BceGetDeviceIDStringEx, 6, unsupported)
BCE_EXPORT(BceGetDeviceIDStringExLM, 6, forwards(BceGetDeviceIDStringEx))
BCE_EXPORT(BceGetDeviceIDStringLM, 4, forwards(BceGetDeviceIDString))
BCE_EXPORT(BceGetJobAlertInfo, 6, unsupported)
BCE_EXPORT(BceGetNetInfo, 6, unsupported)
BCE_EXPORT(BceGetNetInfoLM, 6, forwards(BceGetNetInfo))
BCE_EXPORT(BceGetNets, 1, unsupported)
BCE_EXPORT(BceGetNetsLM, 1, forwards(BceGetNets))
BCE_EXPORT(BceGetPollingInterval, 4, unsupported)
BCE_EXPORT(BceGetPrinterAddr, 3, unsupported)
BCE_EXPORT(BceGetPrinterAddrEx, 4, unsupported)
BCE_EXPORT(BceGetPrinterAddrExLM, 4, forwards(BceGetPrinterAddrEx))
BCE_EXPORT(BceGetPrinterAddrLM, 3, forwards(BceGetPrinterAddr))
BCE_EXPORT(BceGetPrinterName, 4, unsupported)
BCE_EXPORT(BceGetPrinterNameLM, 4, forwards(BceGetPrinterName))
BCE_EXPORT(BceGetPrtInfo, 3, unsupported)
BCE_EXPORT(BceGetPrtInfoLM, 3, forwards(BceGetPrtInfo))
BCE_EXPORT(BceGetQueueUpdate, 3, unsupported)
BCE_EXPORT(BceGetVersion, 1, unsupported)
BCE_EXPORT(BceGetVersionEx, 1, unsupported)
BCE_EXPORT(BceGetVersionExLM, 1, forwards(BceGetVersionEx))
BCE_EXPORT(BceGetVersionInfoEx, 2, unsupported)
BCE_EXPORT(BceGetVersionInfoExLM, 2, forwards(BceGetVersionInfoEx))
BCE_EXPORT(BceGetVersionLM, 1, forwards(BceGetVersion))
BCE_EXPORT(BceIsUserAdmin, 1, unsupported)
BCE_EXPORT(BceMonitorPrinter, 4, unsupported)
BCE_EXPORT(BceMonitorPrinterLM, 4, forwards(BceMonitorPrinter))
BCE_EXPORT(BceMoveJob, 5, unsupported)
BCE_EXPORT(BceOpen, 3, works(open))
BCE_EXPORT(BceOpenLM, 3, forwards(BceOpen))
BCE_EXPORT(BcePing, 1, unsupported)
BCE_EXPORT(BcePrepareNuboForUninstall, 0, nothing)
BCE_EXPORT(BceQueryAlerts, 6, works(queryAlerts))
BCE_EXPORT(BceQueryAlertsLM, 6, forwards(BceQueryAlerts))
BCE_EXPORT(BceQueryPortType, 3, unsupported)
BCE_EXPORT(BceQueryPrintBuffer, 3, unsupported)
BCE_EXPORT(BceQueryPrinterStatus, 6, works(queryPrinterStatus))
BCE_EXPORT(BceReceiveShutdownNotification, 2, unsupported)
BCE_EXPORT(BceReceiveShutdownNotificationLM, 2, forwards(BceReceiveShutdownNotification))
BCE_EXPORT(BceRegisterApp, 1, works(registerApp))
BCE_EXPORT(BceRegisterAppLM, 1, forwards(BceRegisterApp))
BCE_EXPORT(BceRegisterWithRpcServer, 2, works(registerWithRpcServer))
BCE_EXPORT(BceReleaseAlerts, 3, works(releaseAlerts))
BCE_EXPORT(BceReleaseAlertsLM, 3, forwards(BceReleaseAlerts))
BCE_EXPORT(BceReleaseJobs, 3, unsupported)
BCE_EXPORT(BceReleasePort, 2, unsupported)
BCE_EXPORT(BceReleasePortLM, 2, forwards(BceReleasePort))
BCE_EXPORT(BceReleaseQueues, 3, unsupported)
BCE_EXPORT(BceRetrieveData, 8, unsupported)
BCE_EXPORT(BceSendBidi, 8, works(sendBidi))
BCE_EXPORT(BceSendBidiLM, 8, forwards(BceSendBidi))
BCE_EXPORT(BceSetClientName, 1, works(setClientName))
BCE_EXPORT(BceSetEndOfJobMode, 5, works(setEndOfJobMode))
BCE_EXPORT(BceSetJobCancelMode, 3, works(setJobCancelMode))
BCE_EXPORT(BceSetJobControlMode, 4, works(setJobControlMode))
BCE_EXPORT(BceSetJobStatus, 5, unsupported)
BCE_EXPORT(BceSetNetInfo, 5, unsupported)
BCE_EXPORT(BceSetNetInfoLM, 5, forwards(BceSetNetInfo))
BCE_EXPORT(BceSetPollingInterval, 4, unsupported)
BCE_EXPORT(BceSetQueueStatus, 4, unsupported)
BCE_EXPORT(BceStartDoc, 3, works(startDoc))
BCE_EXPORT(BceStartDocLM, 3, forwards(BceStartDoc))
BCE_EXPORT(BceStartRpcServer, 1, answers(1, "TRUE"))
BCE_EXPORT(BceStartTrace, 2, unsupported)
BCE_EXPORT(BceStartTraceLM, 2, forwards(BceStartTrace))
BCE_EXPORT(BceStopTrace, 0, unsupported)
BCE_EXPORT(BceStopTraceLM, 0, forwards(BceStopTrace))
BCE_EXPORT(BceStoreData, 7, unsupported)
BCE_EXPORT(BceUninstallKIV, 3, answers(kOkay, "BCE_OKAY"))
BCE_EXPORT(BceUnregisterApp, 1, works(unregisterApp))
BCE_EXPORT(BceUnregisterAppLM, 1, forwards(BceUnregisterApp))
BCE_EXPORT(BceWrite, 6, works(write))
BCE_EXPORT(BceWriteLM, 6, forwards(BceWrite))
BCE_EXPORT(BceWriteOverlapped, 6, works(writeOverlapped))
BCE_EXPORT(BceWriteUNI, 3, unsupported)

}  // namespace kiv::bce
