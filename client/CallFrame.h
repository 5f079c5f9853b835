#pragma once
#include "api/CallText.h"
#include "client/COMServers.h"
#include "client/Clients.h"
#include "client/WorkerLines.h"
#include "framework/Logger.h"

namespace kiv {

/// What the client library shows of a call: less than the system library, which has the rest.
struct ClientShown {
  template <class T, class... Others>
  static constexpr bool isAny = (std::is_same_v<T, Others> || ...);

  template <class Call>
  static constexpr bool kIdInside = false;
  template <class Call, class Token>
  static constexpr bool kBegin = isAny<Token, api::PortName, api::DeviceName>;
  template <class Call, class Token>
  static constexpr bool kEnd = isAny<Token, api::Transport, api::PortName, api::DeviceName, api::FoundHandle,
                                     api::Key, api::Cache, api::TextBuffer, api::ByteBuffer> ||
                               (isAny<Call, api::KivSetClientInfo> && isAny<Token, api::Text>) ||
                               (isAny<Call, api::KivGetLongPrinter> && isAny<Token, api::FoundNumber>);
};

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

/// What all exports but a few have in common: they refuse what is missing, do their work on a worker, let no
/// exception out, and trace both ends.
template <class Call, class... Values, class Work>
LONG runCall(Work work, Values... values) {
  api::CallText<Call, ClientShown> text(values...);
  TraceScope trace(category::kComClient, [&] { return text.begin(); });
  LONG code = Call::refuse(api::kClient, values...);
  if (code == ERROR_SUCCESS) code = runOnWorker(Call::kName, work);
  if constexpr (ClientShown::isAny<Call, api::KivStartJobScanner, api::KivEndJobScanner>)
    log(category::kComClient, kLogJob, [&] { return text.begin(); });
  if (trace.isActive()) guard([&] { trace.setResult(text.end(code)); });
  return code;
}

}  // namespace kiv
