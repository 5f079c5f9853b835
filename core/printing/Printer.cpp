#include "core/printing/Printer.h"

#include "core/device/Connection.h"
#include "core/device/DeviceRecords.h"
#include "core/device/NamedVisitorTask.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"

namespace kiv {

Printer::~Printer() = default;

void Printer::doWrite(Data& data) {
  if (Connectable* above = getSide(0)) above->doWrite(data);
}

int Printer::doSetByteArray(const std::string& key, const Data& value) {
  TraceScope trace(category::kServer,
                   [&] { return StringBuilder("Printer::doSetByteArray(") << key << ")"; });
  log(category::kServer, kLogDetail,
      [&] { return StringBuilder("Printer::doSetByteArray, value=") << value; });
  return trace.result(writeProperty(key, [&](std::string& properties) {
    setWriteableByteArrayProperty(properties, key, value.data(), static_cast<DWORD>(value.size()));
  }));
}

int Printer::doSetLong(const std::string& key, DWORD value) {
  TraceScope trace(category::kServer, [&] { return StringBuilder("Printer::doSetLong(") << key << ")"; });
  log(category::kServer, kLogDetail, [&] { return StringBuilder("Printer::doSetLong, value=") << value; });
  return trace.result(
      writeProperty(key, [&](std::string& properties) { setWriteableLongProperty(properties, key, value); }));
}

int Printer::doSetString(const std::string& key, const std::string& value) {
  TraceScope trace(category::kServer, [&] { return StringBuilder("Printer::doSetString(") << key << ")"; });
  log(category::kServer, kLogDetail, [&] { return StringBuilder("Printer::doSetString, value=") << value; });
  if (value.find('<') != value.npos) return trace.result(ERROR_INVALID_PARAMETER);
  return trace.result(writeProperty(
      key, [&](std::string& properties) { setWriteableStringProperty(properties, key, value); }));
}

int Printer::writeProperty(const std::string& key, const std::function<void(std::string&)>& change) {
  CriticalSectionLock lock(writeLock_);
  std::string properties = getProperties();
  change(properties);
  Connection configuration(*this, connection::kConfiguration);
  if (int code = NamedVisitorTask(*this, *configuration, properties, key).doExecute()) return code;
  changeProperties(change);  // and not set: others may have changed other properties meanwhile
  return persist();
}

int Printer::doPersist() {
  return DeviceRecords::getInstance().persistPrinter(getProperties());
}

int Printer::doUpdate() {
  return DeviceRecords::getInstance().updatePrinter(getProperties());
}

Connectable* Printer::doGetConnection(const std::string& name) {
  log(category::kServer, kLogDetail, [&] {
    return StringBuilder("Printer::doGetConnection() handle=")
           << getHandle() << ", connectionName=\"" << name << "\"";
  });
  return Device::doGetConnection(name);
}

int Printer::doPersistConnection(Connectable* connection, bool persist) {
  int count = Device::doPersistConnection(connection, persist);
  log(category::kServer, kLogDetail,
      [&] { return StringBuilder("Printer: doPersistConnection() refCount=") << count; });
  return count;
}

}  // namespace kiv
