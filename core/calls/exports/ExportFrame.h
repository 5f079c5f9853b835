#pragma once
#include "api/CallText.h"
#include "framework/log/Logger.h"

namespace kiv {

/// What all exports of the system library have in common: they refuse what is missing, let no exception out,
/// and trace both ends:
///
///   +KivGetStringPrinter(8193) clientId=7
///   -KivGetStringPrinter(8193) clientId=7 rc=0 key=<Name>Portname... value=USB001
///
///   return ExportFrame<api::KivOpenPrinter>::run(System::KivOpenPrinter, clientId, handle);
template <class Call, class = typename Call::Description>
class ExportFrame;

template <class Call, class... Tokens>
class ExportFrame<Call, api::Call<Tokens...>> {
public:
  using Function = typename Call::Function;

  static LONG run(Function* operation, typename Tokens::Type... values) {
    return ExportFrame(values...).trace([&] { return call(operation, values...); });
  }

  /// For exports that leave no trace of their own.
  static LONG call(Function* operation, typename Tokens::Type... values) {
    if (int code = Call::refuse(api::kSystem, values...)) return code;
    return guard([&] { return operation(values...); });
  }

private:
  explicit ExportFrame(typename Tokens::Type... values) : text_(values...) {}

  template <std::invocable Work>
  LONG trace(Work work) const {
    TraceScope trace(category::kServer, [this] { return text_.begin(); });
    int code = work();
    // Requests that belong to the printer's own machinery end without a word.
    if (std::is_same_v<Call, api::KivExchangeNpaPrinter> && code == ERROR_ACCESS_DENIED) return code;
    if (trace.isActive()) guard([&] { trace.setResult(text_.end(code)); });
    return code;
  }

  const api::CallText<Call> text_;
};

}  // namespace kiv
