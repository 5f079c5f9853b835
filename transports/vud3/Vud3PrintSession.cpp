#include "transports/vud3/Vud3PrintSession.h"

#include "transports/vud3/Vud3InternalVisitors.h"

namespace kiv {
namespace {

constexpr char kPowerOn[] = "\xA5\x00\x05\x40\xFF\x01\x00";  // and its NUL

}  // namespace

Vud3PrintSession::Vud3PrintSession()
    : link_(
          *this, category::kVud3Transport, [this](ReaderRun& run) { doRecoverSession(run); },
          [this] {
            Vud3ConnectedVisitor end(*this, false);
            acceptForSideB(end);
          }) {}

int Vud3PrintSession::onConnectionLost() {
  TraceScope trace(category::kVud3Transport, "Vud3PrintSession::onConnectionLost()");
  link_.startRecovery();
  return trace.result(ERROR_SUCCESS);
}

void Vud3PrintSession::doRecoverSession(ReaderRun& run) {
  constexpr DWORD kRetryInterval = 1000;
  TraceScope trace(category::kVud3Transport, "Vud3PrintSession::doRecoverSession()");
  link_.closeLost(run);
  int code = ERROR_CANCELLED;
  do {
    if (!run.isStopping()) code = link_.reopen(run);
  } while (code != ERROR_SUCCESS && run.sleep(kRetryInterval));
  trace.setResult(code);
  if (code != ERROR_SUCCESS || run.isStopping()) return;
  Data alert(kPowerOn, sizeof kPowerOn);
  log(category::kVud3Transport, kLogDetail,
      [&] { return StringBuilder("Vud3PrintSession::doRecoverSession() sending POR alert=") << alert; });
  run.deliver(alert);
}

}  // namespace kiv
