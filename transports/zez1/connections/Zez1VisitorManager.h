#pragma once
#include "framework/base/SingleInstance.h"
#include "framework/devices/VisitorManager.h"

namespace kiv {

/// Hands out the visitors in Zez1Visitors.h, and for any other name one that does nothing and answers 1. Any thread may
/// ask.
class Zez1VisitorManager : public VisitorManager, public SingleInstance<Zez1VisitorManager> {
public:
  Visitor* doGet(const std::string& name) override;
  void doRelease(Visitor* visitor) override;
};

}  // namespace kiv
