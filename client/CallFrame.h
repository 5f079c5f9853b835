#pragma once
#include "client/COMServers.h"
#include "client/ClientText.h"
#include "client/Clients.h"
#include "client/WorkerLines.h"
#include "framework/log/Logger.h"

namespace kiv {

/// Runs the work of a call on a thread of its own and waits for it: whatever the caller's thread has to do with
/// COM, the system is called from the multithreaded apartment. Answers the work's code, or that of the failure
/// to have a thread.
LONG runOnWorker(const char* call, const std::function<LONG()>& work);

/// Makes one call to a computer's host, within the worker, and answers its code. `ask` gets the host and where
/// its code goes.
template <class Ask>
LONG callHost(const char* call, const std::string& computer, Ask ask) {
  LONG code = ERROR_SUCCESS;
  HRESULT result = callServer(computer, [&](IKiv& host) { return ask(host, &code); });
  if (SUCCEEDED(result)) return code;
  logComError(call, result);
  return toCode(result);
}

template <class Call, class... Values>
LONG refuseInClient(Values... values) {
  if constexpr (std::is_same_v<Call, api::KivSetStringPrinter>)
    if (DWORD handle = std::get<1>(std::tuple(values...)); handle == 0 || handle == static_cast<DWORD>(-1))
      return ERROR_INVALID_PARAMETER;
  return Call::refuse(api::kClient, values...);
}

/// What all exports but a few have in common: they refuse what is missing, do their work on a worker, let no
/// exception out, and trace both ends.
template <class Call, class... Values, class Work>
LONG runCall(Work work, Values... values) {
  ClientText<Call> text(values...);
  TraceScope trace(category::kComClient, [&] { return text.begin(); });
  if (LONG refusal = refuseInClient<Call>(values...)) {
    if (trace.isActive()) guard([&] { trace.setResult(text.refusal(refusal)); });
    return refusal;
  }
  LONG code = runOnWorker(Call::kName, work);
  if constexpr (ClientShown::isAny<Call, api::KivStartJobScanner, api::KivEndJobScanner>)
    log(category::kComClient, kLogJob, [&] { return text.begin(); });
  if (trace.isActive()) guard([&] { trace.setResult(text.end(code)); });
  return code;
}

}  // namespace kiv
