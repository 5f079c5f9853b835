#pragma once
#include "framework/base/SingleInstance.h"
#include "framework/devices/VisitorManager.h"

namespace kiv {

/// Hands out copies of the visitors in Vud3Visitors.h, and for any other name one that does nothing and answers 1. Any
/// thread may ask.
class Vud3VisitorManager : public VisitorManager, public SingleInstance<Vud3VisitorManager> {
public:
  Visitor* doGet(const std::string& name) override;
};

}  // namespace kiv
