#include "core/device/Connection.h"

#include "framework/base/Exception.h"

namespace kiv {

Connection::Connection(Device& device, const std::string& name)
    : device_(&device), connection_(device.getConnection(name)) {}

Connection& Connection::operator=(Connection&& other) noexcept {
  Connection(std::move(other)).swap(*this);
  return *this;
}

int Connection::open() {
  int code = connection_->open();
  isOpen_ = code == ERROR_SUCCESS;
  return code;
}

int Connection::close() noexcept {
  if (!std::exchange(isOpen_, false)) return ERROR_SUCCESS;
  return guard([this] { return connection_->release(); });
}

int Connection::write(Data& data) noexcept {
  data.setStatus(ERROR_SUCCESS);
  return guard([&] {
    connection_->doWrite(data);
    return data.getStatus();
  });
}

void Connection::reset() noexcept {
  close();
  if (Connectable* connection = std::exchange(connection_, nullptr))
    guard([&] { device_->releaseConnection(connection); });
}

void Connection::swap(Connection& other) noexcept {
  std::swap(device_, other.device_);
  std::swap(connection_, other.connection_);
  std::swap(isOpen_, other.isOpen_);
}

}  // namespace kiv
