#pragma once
#include <map>
#include <memory>

#include "framework/base/Guarded.h"

namespace kiv {

/// One thing for each device handle, made when somebody first asks for it. Whoever has it keeps it, so it may
/// go on when the library ends.
template <class Thing>
class PerDevice {
public:
  std::shared_ptr<Thing> get(DWORD handle) {
    return things_.change([=](auto& all) {
      std::shared_ptr<Thing>& thing = all[handle];
      if (!thing) thing = std::make_shared<Thing>();
      return thing;
    });
  }

  /// Null when nobody has asked for it yet.
  std::shared_ptr<Thing> find(DWORD handle) {
    return things_.change([=](const auto& all) {
      auto found = all.find(handle);
      return found == all.end() ? nullptr : found->second;
    });
  }

private:
  Guarded<std::map<DWORD, std::shared_ptr<Thing>>> things_;
};

}  // namespace kiv
