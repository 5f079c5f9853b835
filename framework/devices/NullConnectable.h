#pragma once
#include "framework/devices/Connectable.h"

namespace kiv {

/// Stands for a connection that cannot be had: answers everything with 6, ERROR_INVALID_HANDLE, and visitors
/// as any component that knows none.
class NullConnectable : public Connectable {
public:
  NullConnectable() { setName("null"); }
  /// The module's own, which nobody deletes.
  static NullConnectable& getInstance();

  using Connectable::doAccept;
  void doAccept(Data& data) override { data.setStatus(ERROR_INVALID_HANDLE); }
  void doWrite(Data& data) override { data.setStatus(ERROR_INVALID_HANDLE); }
  int doOpen() override { return ERROR_INVALID_HANDLE; }
  int doClose() override { return ERROR_INVALID_HANDLE; }
};

}  // namespace kiv
