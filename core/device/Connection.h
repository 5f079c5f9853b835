#pragma once
#include "core/device/Device.h"

namespace kiv {

/// A device's connection, had and perhaps open until the object goes:
///
///   Connection bidi(printer, connection::kBidi);
///   if (int code = bidi.open()) return code;
///   ...
///   return bidi.close();
///
/// To keep it from one operation of the device to a later one, move it into a member. What is left there goes
/// with the device, when its transport may be gone already: so the last close of a device resets it.
class Connection {
public:
  Connection() = default;
  Connection(Device& device, const std::string& name);
  Connection(Connection&& other) noexcept { swap(other); }
  Connection& operator=(Connection&& other) noexcept;
  ~Connection() { reset(); }

  /// Opens the connection for this user; the first of all users opens it on the wire. Once for each object.
  int open();
  /// Ends this use of it and answers what the connection answered; 0 when it was not open.
  int close() noexcept;
  /// Sends data down to the device and answers what became of it. The same data may come a second time.
  int write(Data& data) noexcept;
  /// Closes the connection and gives it back.
  void reset() noexcept;

  explicit operator bool() const { return connection_ != nullptr; }
  Connectable* get() const { return connection_; }
  Connectable& operator*() const { return *connection_; }
  Connectable* operator->() const { return connection_; }

private:
  void swap(Connection& other) noexcept;

  Device* device_ = nullptr;
  Connectable* connection_ = nullptr;
  bool isOpen_ = false;
};

}  // namespace kiv
