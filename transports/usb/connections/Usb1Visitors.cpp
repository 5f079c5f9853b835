#include "transports/usb/connections/Usb1Visitors.h"

#include "framework/base/Lowercase.h"
#include "framework/settings/Setting.h"
#include "protocols/properties/TagMap.h"
#include "transports/common/SendCopy.h"
#include "transports/usb/connections/Usb1EscProtocol.h"
#include "transports/usb/connections/Usb1NpaPrintProtocol.h"
#include "transports/usb/connections/Usb1ObjectStoreProtocol.h"
#include "transports/usb/connections/Usb1PrintAdapter.h"
#include "transports/usb/connections/Usb1PrintProtocol.h"

namespace kiv {
namespace {

auto trace(const char* text) {
  return TraceScope(category::kUsb1Transport, text);
}

DWORD readWriteTimeout() {
  return readSetting("NpaWriteTimeout", 4000, kUsbSettings);
}

bool isOption(const TagMap& options, const char* name, const char* value) {
  std::string text;
  return options.getValue(name, text) && toLower(text) == value;
}

}  // namespace

void Usb1NpaPrintVisitor::doAtUsb1NpaProtocol(Connectable& component, Connectable*) {
  auto scope = trace("Usb1NpaPrintVisitor::doAtUsb1NpaProtocol: ");
  sendCopy(getData(),
           [&](Data& packet) { static_cast<Usb1NpaPrintProtocol&>(component).doWriteNpa(packet); });
}

void Usb1EscVisitor::doAtUsb1EscProtocol(Connectable& component, Connectable*) {
  auto scope = trace("Usb1EscVisitor::doAtUsb1EscProtocol: ");
  sendCopy(getData(), [&](Data& command) { static_cast<Usb1EscProtocol&>(component).doWriteEsc(command); });
}

void Usb1ObjectStoreDataVisitor::doAtUsb1ObjectStoreProtocol(Connectable& component, Connectable*) {
  auto scope = trace("Usb1ObjectStoreDataVisitor::doAtUsb1ObjectStoreProtocol: ");
  if (Data* data = getData()) static_cast<Usb1ObjectStoreProtocol&>(component).doWriteObjectStore(*data);
}

void Usb1NonBlockingWriteVisitor::doAtUsb1PrintAdapter(Connectable& component, Connectable*) {
  auto scope = trace("Usb1NonBlockingWriteVisitor::doAtUsb1PrintAdapter: ");
  if (Data* data = getData()) static_cast<Usb1PrintAdapter&>(component).write(*data, readWriteTimeout());
}

void Usb1ActivateNpaModePrintVisitor::doAtUsb1PrintAdapter(Connectable& component, Connectable*) {
  auto scope = trace("Usb1ActivateNpaModePrintVisitor::doAtUsb1PrintAdapter: ");
  if (Data* data = getData()) static_cast<Usb1PrintAdapter&>(component).write(*data, readWriteTimeout());
}

void Usb1GetNpaModePrintVisitor::doAtUsb1PrintAdapter(Connectable&, Connectable*) {
  auto scope = trace("Usb1GetNpaModePrintVisitor::doAtUsb1PrintAdapter: ");
  constexpr BYTE kIsActive[] = {1, 0, 0, 0};
  if (Data* data = getData()) data->setTail(kIsActive, sizeof kIsActive);
  setResult(ERROR_SUCCESS);
}

void Usb1SettingsPrintAdapterVisitor::doAtUsb1PrintAdapter(Connectable& component, Connectable*) {
  auto scope = trace("Usb1SettingsPrintAdapterVisitor::doAtUsb1PrintAdapter: ");
  static_cast<Usb1PrintAdapter&>(component).setAlwaysTerminate(true);
  scope.log("Set adapter's alwaysTerminate_=true.");
}

void Usb1SettingsPrintProtocolVisitor::doAtUsb1PrintProtocol(Connectable& component, Connectable*) {
  auto scope = trace("Usb1SettingsPrintProtocolVisitor::doAtUsb1PrintProtocol: ");
  Data* data = getData();
  if (!data) return;
  std::string text(reinterpret_cast<const char*>(data->data()), data->size());
  const TagMap options(text.substr(0, text.find('\0')));
  auto& protocol = static_cast<Usb1PrintProtocol&>(component);
  protocol.setReadLoopbackRspTrap(!isOption(options, "readLoopbackRspTrap", "false"));
  if (!isOption(options, "flushPrintData", "true")) return;
  scope.log("flushPrintData_=true.");
  protocol.setFlushPrintData(true);
}

}  // namespace kiv
