#pragma once
#include <array>

#include "driver/settings/Alignment.h"
#include "ui/util/controls/CGUIInkTank.h"
#include "ui/util/options/QnlProduct.h"
#include "ui/util/registry/StatusRecords.h"

namespace kiv {

/// What a printer says of its ink: which cartridges it has and how full they are. It shows that on up to four tanks,
/// which the caller's window has, and has no window itself. The record stays the caller's and is read when it is
/// needed, so it must live as long; before there is one, all cartridges are unknown.
///
///   ink_.SetInkInfo(&record, nullptr);                        in OnInitDialog
///   ink_.InitializeInkTanks(&tank1_, kPictures, &tank2_, kPictures);
///   ink_.DrawTanks(&dc);                                      in OnEraseBkgnd
///   ink_.UpdateInkLevels(&record);                            when the printer has said something new
///
/// What the ids of cartridges mean says Alignment.h.
class CGUIInkDisplay : public CObject {
  DECLARE_DYNAMIC(CGUIInkDisplay)
public:
  using Tank = CGUIInkTank;
  enum CartIDType { kPhysical, kLogical, kSaved };
  enum CartPosition { kCartridge1, kCartridge2 };

  /// The module has the tanks' pictures; null stands for the search chain. Answers it.
  HINSTANCE SetInkInfo(const INKINFO* ink, HINSTANCE module);

  // ---- tanks ------------------------------------------------------------------------------------------------

  void InitializeInkTanks(Tank* tank, Tank::BmpType type) { initialize({tank}, {type}, 1); }
  void InitializeInkTanks(Tank* tank1, Tank::BmpType type1, Tank* tank2, Tank::BmpType type2) {
    initialize({tank1, tank2}, {type1, type2}, 2);
  }
  /// As many as the printer has; the others are hidden, for good.
  void InitializeInkTanks(Tank* tank1, Tank::BmpType type1, Tank* tank2, Tank::BmpType type2, Tank* tank3,
                          Tank::BmpType type3, Tank* tank4, Tank::BmpType type4) {
    initialize({tank1, tank2, tank3, tank4}, {type1, type2, type3, type4}, tankCount());
  }
  /// How many the printer has: one for each ink, or for each cartridge.
  size_t tankCount() const;
  /// Shows a new record at once, with pictures from the search chain.
  void UpdateInkLevels(const INKINFO* ink);
  /// Shows something else on one tank, counted from 0, until the next record.
  void UpdateInkTank(Tank::InkColor colour, int percent, int index);
  /// For the next record.
  void SetBmpType(Tank::BmpType type);
  void DrawTanks(CDC* dc);

  // ---- cartridges -------------------------------------------------------------------------------------------

  int GetCartID(CartIDType type, CartPosition position) const;

  int IsItBlack(int id) const { return isKind(id, Cartridge::kBlack); }
  /// The alternate colour, too.
  int IsItCMY(int id) const { return isKind(id, Cartridge::kColour) || IsItALTCMY(id); }
  int IsItALTCMY(int id) const { return isKind(id, Cartridge::kOtherColour); }
  int IsItKCM(int id) const { return isKind(id, Cartridge::kPhoto); }
  int IsItLowYield(int id) const { return IsItValid(id) && yieldOf(id) == kLow; }
  int IsItHighYield(int id) const { return IsItValid(id) && yieldOf(id) == kHigh; }
  int IsItGeneric(int id) const { return IsItValid(id) && yieldOf(id) == kGeneric; }
  int IsItValid(int id) const { return !isKind(id, Cartridge::kNone); }
  int IsItMissing(int id) const { return id == int{kNoCartridge}; }
  int IsItInvalid(int id) const { return id == int{kWrongCartridge}; }
  Tank::InkColor WhatIsIt(int id) const;

  int IsItBlack(CartIDType type, CartPosition position) const { return IsItBlack(GetCartID(type, position)); }
  int IsItCMY(CartIDType type, CartPosition position) const { return IsItCMY(GetCartID(type, position)); }
  int IsItALTCMY(CartIDType type, CartPosition position) const {
    return IsItALTCMY(GetCartID(type, position));
  }
  int IsItKCM(CartIDType type, CartPosition position) const { return IsItKCM(GetCartID(type, position)); }
  int IsItLowYield(CartIDType type, CartPosition position) const {
    return IsItLowYield(GetCartID(type, position));
  }
  int IsItHighYield(CartIDType type, CartPosition position) const {
    return IsItHighYield(GetCartID(type, position));
  }
  int IsItGeneric(CartIDType type, CartPosition position) const {
    return IsItGeneric(GetCartID(type, position));
  }
  int IsItValid(CartIDType type, CartPosition position) const { return IsItValid(GetCartID(type, position)); }
  int IsItMissing(CartIDType type, CartPosition position) const {
    return IsItMissing(GetCartID(type, position));
  }
  int IsItInvalid(CartIDType type, CartPosition position) const {
    return IsItInvalid(GetCartID(type, position));
  }
  Tank::InkColor WhatIsIt(CartIDType type, CartPosition position) const {
    return WhatIsIt(GetCartID(type, position));
  }

  int AreAnyMissing(CartIDType type) const {
    return IsItMissing(type, kCartridge1) || IsItMissing(type, kCartridge2);
  }
  int AreAnyKCM(CartIDType type) const { return IsItKCM(type, kCartridge1) || IsItKCM(type, kCartridge2); }
  /// Black and photo cartridges belong into the second place, coloured ones into the first.
  int IsItWrongPosition(CartIDType type, CartPosition position) const;
  int AreTheySwapped(CartIDType type) const {
    return IsItWrongPosition(type, kCartridge1) && IsItWrongPosition(type, kCartridge2);
  }

  /// How full a cartridge of that colour is; above 100 and below 0 nobody knows.
  int percentOf(Tank::InkColor colour) const;

  // ---- what the printer wants -------------------------------------------------------------------------------

  int IsChangeBitSet(CartPosition position) const;
  int IsForceAlignSet(CartPosition position) const { return alignment(position) == 1; }
  int IsOptionalAlignSet(CartPosition position) const { return alignment(position) == 2; }
  int IsNoAlignSet(CartPosition position) const { return alignment(position) == 0; }
  int AnyChangeBitSet() const { return IsChangeBitSet(kCartridge1) || IsChangeBitSet(kCartridge2); }
  int AnyForceAlignSet() const { return IsForceAlignSet(kCartridge1) || IsForceAlignSet(kCartridge2); }
  int AnyOptionalAlignSet() const {
    return IsOptionalAlignSet(kCartridge1) || IsOptionalAlignSet(kCartridge2);
  }
  int AnyNoAlignSet() const { return IsNoAlignSet(kCartridge1) || IsNoAlignSet(kCartridge2); }

  /// Starts the status program where ink is ordered.
  void LaunchReorderInkApp();
  /// The same without its main window.
  void LaunchReorderInkAppSilentMode();

private:
  enum Yield { kLow = 1, kHigh, kGeneric = 0xF };

  /// The cartridge that a tank of a printer with two of them shows.
  CartPosition cartridgeOf(size_t tank);
  /// 0 none, 1 it must be, 2 it may be, -1 nobody knows.
  int alignment(CartPosition position) const;
  void initialize(const std::array<Tank*, 4>& tanks, const std::array<Tank::BmpType, 4>& types, size_t count);
  void show(size_t tank, Tank::InkColor colour);
  void showAll();
  void launch(const CString& arguments);

  static int yieldOf(int id) { return id & 0xF; }
  static bool isKind(int id, Cartridge kind) { return getCartridge(static_cast<DWORD>(id)) == kind; }

  const INKINFO* ink_ = nullptr;
  HINSTANCE module_ = nullptr;
  std::array<Tank*, 4> tanks_{};
  size_t count_ = 0;
  QnlProduct product_;
};

}  // namespace kiv
