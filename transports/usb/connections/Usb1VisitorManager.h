#pragma once
#include <map>

#include "framework/base/CriticalSection.h"
#include "framework/base/SingleInstance.h"
#include "framework/devices/VisitorManager.h"
#include "transports/usb/connections/Usb1Visitor.h"

namespace kiv {

/// Hands out copies of the visitors that the supported devices need. Any thread may ask.
class Usb1VisitorManager : public VisitorManager, public SingleInstance<Usb1VisitorManager> {
public:
  Usb1VisitorManager();
  /// Registers a visitor under its registration name; the first of a name stays. It has to live as long as
  /// the manager.
  void addVisitor(const Usb1Visitor& visitor);
  Visitor* doGet(const std::string& name) override;

private:
  CriticalSection lock_;
  std::map<std::string, const Usb1Visitor*> visitors_ GUARDED_BY(lock_);
};

}  // namespace kiv
