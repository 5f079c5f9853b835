#include "core/device/Device.h"

#include "core/device/Transports.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

/// Goes on with the write when clients may write the property at all.
template <std::invocable Write>
int writeIfAllowed(const char* operation, const std::string& key, Write write) {
  if (isWriteableProperty(key)) return write();
  log(category::kServer, kLogError,
      [&] { return StringBuilder("Device::") << operation << "() Attempt to set a ReadOnly key=" << key; });
  return ERROR_INVALID_PARAMETER;
}

int refuseWrite(const char* operation, const std::string& key) {
  log(category::kServer, kLogError,
      [&] { return StringBuilder("Device::") << operation << " called!!!, key: " << key; });
  return ERROR_INTERNAL_ERROR;
}

}  // namespace

int Device::setByteArray(const std::string& key, const Data& value) {
  return writeIfAllowed("setByteArray", key, [&] { return doSetByteArray(key, value); });
}

int Device::setLong(const std::string& key, DWORD value) {
  return writeIfAllowed("setLong", key, [&] { return doSetLong(key, value); });
}

int Device::setString(const std::string& key, const std::string& value) {
  return writeIfAllowed("setString", key, [&] { return doSetString(key, value); });
}

int Device::doSetByteArray(const std::string& key, const Data&) {
  return refuseWrite("doSetByteArray", key);
}

int Device::doSetLong(const std::string& key, DWORD) {
  return refuseWrite("doSetLong", key);
}

int Device::doSetString(const std::string& key, const std::string&) {
  return refuseWrite("doSetString", key);
}

int Device::doPersist() {
  log(category::kServer, kLogError, "Device::doPersist() called!!!");
  return ERROR_INTERNAL_ERROR;
}

int Device::doUpdate() {
  log(category::kServer, kLogError, "Device::doUpdate() called!!!");
  return ERROR_INTERNAL_ERROR;
}

DWORD Device::doGetHandle() {
  return identity_.change([](Identity& identity) {
    if (identity.handle == 0 &&
        getLongProperty(identity.properties, property::kHandle, identity.handle) != ERROR_SUCCESS)
      identity.handle = 0;
    return identity.handle;
  });
}

void Device::doSetProperties(const std::string& properties) {
  identity_.set({properties});
}

void Device::changeProperties(const std::function<void(std::string&)>& step) {
  identity_.change([&](Identity& identity) {
    step(identity.properties);
    identity.handle = 0;
  });
}

Connectable* Device::doGetConnection(const std::string& name) {
  std::string properties = getProperties();
  return Transports::getInstance().getConnectionManager(properties).doGet(this, properties, name);
}

void Device::doReleaseConnection(Connectable* connection) {
  Transports::getInstance().getConnectionManager(getProperties()).doRelease(connection);
}

int Device::doPersistConnection(Connectable* connection, bool persist) {
  return persist ? connection->addRef() : connection->releaseRef();
}

}  // namespace kiv
