#include "transports/vud3/connections/Vud3ScanSession.h"

#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/vud3/connections/Vud3ConnectionManager.h"
#include "transports/vud3/connections/Vud3InternalVisitors.h"

namespace kiv {
namespace {

constexpr size_t kBatch = 0x20000;

std::string makePanel(std::string transportString) {
  setStringProperty(transportString, property::kDevice, "CpdHid");
  return transportString;
}

}  // namespace

Vud3ScanSession::Vud3ScanSession(const std::string& transportString) : panel_(makePanel(transportString)) {}

int Vud3ScanSession::doOpen() {
  TraceScope trace(category::kVud3Transport, "Vud3ScanSession::doOpen()");
  auto& connections = Vud3ConnectionManager::getInstance();
  panelConnection_ = connections.findConnection(panel_, connection::kReport);
  Vud3ConnectionOpener opener(*panelConnection_);
  panelConnection_->doAccept(opener);
  if (int code = opener.getResult()) {
    connections.doRelease(std::exchange(panelConnection_, nullptr));
    return trace.result(code);
  }
  const int code = getSide(1)->open();
  if (code != ERROR_SUCCESS) closePanel();
  return trace.result(code);
}

int Vud3ScanSession::doClose() {
  TraceScope trace(category::kVud3Transport, "Vud3ScanSession::doClose()");
  const int code = getSide(1)->release();
  closePanel();
  return trace.result(code);
}

int Vud3ScanSession::closePanel() {
  Connectable* panel = std::exchange(panelConnection_, nullptr);
  if (!panel) return ERROR_SUCCESS;
  Vud3ConnectionCloser closer(*panel);
  panel->doAccept(closer);
  Vud3ConnectionManager::getInstance().doRelease(panel);
  return closer.getResult();
}

void Vud3ScanSession::doAccept(Data& frame) {
  const ByteReader content(frame);
  if (content.beginsWith("\x1Bsd"))
    return passBatch(scanData_.change([&](ScanData& data) {
      data.isComing = true;
      data.gathered.append(frame);
      return data.gathered.size() > kBatch ? std::exchange(data.gathered, Data()) : Data();
    }));
  if (content.beginsWith("\x1BSS"))
    passBatch(scanData_.change([&](ScanData& data) {
      return std::exchange(data.isComing, false) ? std::exchange(data.gathered, Data()) : Data();
    }));
  passUp(frame);
}

void Vud3ScanSession::passBatch(Data batch) {
  if (batch.size() == 0) return;
  log(category::kVud3Transport, kLogDetail,
      [&] { return StringBuilder("Vud3ScanSesion::doAccept() scan data size=") << batch.size(); });
  passUp(batch);
}

int Vud3ScanSession::onConnectionLost() {
  TraceScope trace(category::kVud3Transport, "Vud3ScanSession::onConnectionLost()");
  scanData_.set({});
  return trace.result(ERROR_SUCCESS);
}

}  // namespace kiv
