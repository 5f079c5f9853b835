#pragma once
#include "ui/util/controls/CGUIInkDisplay.h"
#include "ui/util/controls/InkTank.h"

namespace kiv {

/// The older display, for printers whose cartridges lie in the order of the record. Nothing of the system uses it any
/// more; CGUIInkDisplay has taken its place.
class InkDisplay : public CObject {
  DECLARE_DYNAMIC(InkDisplay)
public:
  using BmpType = InkTank::BmpType;

  /// The record stays the caller's and is read when it is needed.
  void SetInkInfo(const INKINFO* ink);
  void InitializeInkTanks(InkTank* tank, BmpType type) { initialize({tank}, {type}, 1); }
  void InitializeInkTanks(InkTank* tank1, BmpType type1, InkTank* tank2, BmpType type2) {
    initialize({tank1, tank2}, {type1, type2}, 2);
  }
  /// As many as the printer has; the others are hidden.
  void InitializeInkTanks(InkTank* tank1, BmpType type1, InkTank* tank2, BmpType type2, InkTank* tank3,
                          BmpType type3, InkTank* tank4, BmpType type4) {
    initialize({tank1, tank2, tank3, tank4}, {type1, type2, type3, type4}, record_.tankCount());
  }
  void UpdateInkLevels(const INKINFO* ink);
  void UpdateInkTank(InkTank::InkColor colour, int percent, int index);
  void SetBmpType(BmpType type);

  void LaunchReorderInkApp() { record_.LaunchReorderInkApp(); }
  void LaunchReorderInkAppSilentMode() { record_.LaunchReorderInkAppSilentMode(); }

private:
  void initialize(const std::array<InkTank*, 4>& tanks, const std::array<BmpType, 4>& types, size_t count);
  void showAll();
  int percentOf(InkTank::InkColor colour) const;

  const INKINFO* ink_ = nullptr;
  CGUIInkDisplay record_;
  std::array<InkTank*, 4> tanks_{};
  size_t count_ = 0;
};

}  // namespace kiv
