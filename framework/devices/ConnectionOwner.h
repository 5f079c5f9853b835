#pragma once
#include "framework/devices/PrintAdapter.h"

namespace kiv {

/// The device on top of its connections, as a transport sees it: the owner that ConnectionManager::doGet is
/// told, and the component that Visitor::doAtDevice meets. All operations may be called on any thread, and
/// none of them waits for anything that a transport does.
class ConnectionOwner : public PrintAdapter {
public:
  using Connectable::doAccept;
  void doAccept(Visitor& visitor) override;
  /// The search for who can be held ends here: a device that nobody shares cannot. Its own side A may be the
  /// connection below it.
  std::shared_ptr<void> hold() override { return nullptr; }

  /// Replaces the property text.
  virtual void doSetProperties(const std::string& properties) = 0;
  /// Stores the properties, which a search has found: what clients have set in the device's record stays.
  /// Answers 0 or a Win32 code.
  virtual int doUpdate() = 0;
  /// Answers 1 when the device does nothing about it.
  virtual int doOnConnectionLost() { return ERROR_INVALID_FUNCTION; }
};

}  // namespace kiv
