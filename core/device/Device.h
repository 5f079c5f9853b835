#pragma once
#include <functional>

#include "framework/base/Guarded.h"
#include "framework/devices/ConnectionOwner.h"
#include "framework/devices/Subject.h"

namespace kiv {

/// One physical device: what discovery found or the device store remembers. It is the top of its connections,
/// and tells its observers what arrives on them. See core.h for who owns it and which thread may do what.
///
/// For every operation that a kind or family of devices overrides (do...) there is one without the "do",
/// which everybody else calls.
class Device : public ConnectionOwner, public Subject, public std::enable_shared_from_this<Device> {
public:
  /// Called for each open and close of a client; they answer 0 or a Win32 code. (Connectable::open belongs to
  /// the connections.)
  int doOpen() override { return ERROR_SUCCESS; }
  int doClose() override { return ERROR_SUCCESS; }
  /// Null for a device that nobody shares, such as one that only updates its record.
  std::shared_ptr<void> hold() override { return weak_from_this().lock(); }

  /// 0 as long as the properties name none.
  DWORD getHandle() { return doGetHandle(); }
  std::string getProperties() { return doGetProperties(); }
  void setProperties(const std::string& properties) { doSetProperties(properties); }
  /// Changes the properties in one step. No other operation of the device may be called in it.
  void changeProperties(const std::function<void(std::string& properties)>& step);
  /// Writes the properties as the device's record. Both answer 0 or the failure's code.
  int persist() { return doPersist(); }
  /// The same for properties that come from a search: what clients have set in the record stays.
  int update() { return doUpdate(); }

  // Writes a property, named by its descriptor, to the device. They answer 87 when the descriptor does not
  // say Writeable; what the properties themselves say does not matter.
  int setByteArray(const std::string& key, const Data& value);
  int setLong(const std::string& key, DWORD value);
  int setString(const std::string& key, const std::string& value);

  /// Whether commands may be exchanged with the device at the moment.
  bool isBidiAllowed() const { return bidiAllowed_; }
  void storeBidiAllowed(bool allowed) { bidiAllowed_ = allowed; }

  // The transport's connection of that name (TransportNames.h): inert when it cannot be had, never null. Each
  // goes back once. Use Connection, which sees to that.
  Connectable* getConnection(const std::string& name) { return doGetConnection(name); }
  void releaseConnection(Connectable* connection) { doReleaseConnection(connection); }
  /// Adds a reference to a connection, so that it outlives its release, or takes it away again. Answers the
  /// new count.
  int persistConnection(Connectable* connection, bool persist) {
    return doPersistConnection(connection, persist);
  }

protected:
  Device() = default;

  virtual DWORD doGetHandle();
  virtual std::string doGetProperties() { return identity_.get().properties; }
  void doSetProperties(const std::string& properties) override;
  virtual int doPersist();
  int doUpdate() override;
  virtual int doSetByteArray(const std::string& key, const Data& value);
  virtual int doSetLong(const std::string& key, DWORD value);
  virtual int doSetString(const std::string& key, const std::string& value);
  virtual Connectable* doGetConnection(const std::string& name);
  virtual void doReleaseConnection(Connectable* connection);
  virtual int doPersistConnection(Connectable* connection, bool persist);

private:
  struct Identity {
    std::string properties;
    DWORD handle = 0;  // read from the properties when first asked for
  };

  Guarded<Identity> identity_;
  std::atomic<bool> bidiAllowed_ = false;
};

}  // namespace kiv
