#pragma once
#include <string>

#include "framework/base/Data.h"

namespace kiv {

class Connectable;

/// An operation of the core on its way through a connection:
///
///     Visitor* visitor = manager.doGet("setMaxPacketSizeVisitor");
///     visitor->setData(&data);
///     visitor->setDevice(device);
///     connection->doAccept(*visitor);
///     int code = visitor->getResult();
///     manager.doRelease(visitor);
///
/// Each component calls the operation for its kind, with itself and its side A. Where the visitor has nothing
/// to do it passes on to the side that it did not come from. It belongs to one call and one thread.
///
/// The virtual operations keep their order, and transports add their kinds behind the last.
class Visitor {
public:
  virtual ~Visitor() = default;
  virtual void doAtPrintProtocol(Connectable& component, Connectable* from);
  virtual void doAtPrintAdapter(Connectable& component, Connectable* from);
  virtual void doAtMux(Connectable& component, Connectable* from);
  virtual void doAtGeneric(Connectable& component, Connectable* from);
  virtual void doAtDevice(Connectable& component, Connectable* from);
  /// The component visited last; at first the device.
  virtual Connectable* setDevice(Connectable* component) { return device_ = component; }
  /// What the operation works on; its status tells how that went.
  virtual void setData(Data* data) { data_ = data; }
  virtual Data* getData() const { return data_; }
  virtual Connectable* getDevice() const { return device_; }
  virtual void setFlag(int flag) { flag_ = flag; }
  virtual int getFlag() const { return flag_; }

  /// A Win32 code. Still 0 when nobody on the way had anything to do with the visitor.
  void setResult(int code) { result_ = code; }
  int getResult() const { return result_; }
  void setName(const std::string& name) { name_ = name; }
  std::string getName() const { return name_; }

protected:
  void passOn(Connectable& component, Connectable* from);

private:
  int result_ = 0;
  Connectable* device_ = nullptr;
  Data* data_ = nullptr;
  int flag_ = 0;
  std::string name_;
};

/// Stands for an operation that a transport does not have.
class NullVisitor : public Visitor {
public:
  void doAtPrintProtocol(Connectable&, Connectable*) override { setResult(ERROR_INVALID_FUNCTION); }
  void doAtPrintAdapter(Connectable&, Connectable*) override { setResult(ERROR_INVALID_FUNCTION); }
  void doAtMux(Connectable&, Connectable*) override { setResult(ERROR_INVALID_FUNCTION); }
};

}  // namespace kiv
