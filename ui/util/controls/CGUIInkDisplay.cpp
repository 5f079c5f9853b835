/*
 * Turns an ink record into colours and levels for up to four tanks. The record is held by pointer;
 * its cartridge ids are sorted into kinds, and showAll gives each tank in use a colour and then a
 * level. SetInkInfo comes first, then InitializeInkTanks, which fixes the tanks and their number;
 * UpdateInkLevels runs showAll again with a new record. Questions about cartridges and alignment
 * need no tanks. The last part starts another program with a command line built from product
 * texts.
 */
#include "ui/util/controls/CGUIInkDisplay.h"

#include <algorithm>
#include <span>
#include <string>

#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/services/startProgram.h"

namespace kiv {

IMPLEMENT_DYNAMIC(CGUIInkDisplay, CObject)

using InkTank = CGUIInkTank;

// ---- cartridges ---------------------------------------------------------------------------------------------

int CGUIInkDisplay::GetCartID(CartIDType type, CartPosition position) const {
  // Both enums index the table below, so they are checked first. kLogical with kCartridge2 reads
  // ids[1][1], which is iLogCartID2.
  if (!ink_ || type < kPhysical || type > kSaved || position < kCartridge1 || position > kCartridge2)
    return 0;
  const DWORD ids[][2] = {{ink_->iPhysCartID1, ink_->iPhysCartID2},
                          {ink_->iLogCartID1, ink_->iLogCartID2},
                          {ink_->iSavedCartID1, ink_->iSavedCartID2}};
  return static_cast<int>(ids[type][position]);
}

InkTank::InkColor CGUIInkDisplay::WhatIsIt(int id) const {
  const bool isGeneric = IsItGeneric(id);
  if (IsItMissing(id)) return InkTank::kMissing;
  if (IsItBlack(id)) return isGeneric ? InkTank::kGenericBlack : InkTank::kBlack;
  if (IsItKCM(id)) return isGeneric ? InkTank::kGenericPhoto : InkTank::kPhoto;
  // Has to come before IsItCMY, which accepts the alternate colour as well and would report it as
  // the plain one.
  if (IsItALTCMY(id)) return isGeneric ? InkTank::kGenericAlternateColour : InkTank::kAlternateColour;
  if (IsItCMY(id)) return isGeneric ? InkTank::kGenericColour : InkTank::kColour;
  return InkTank::kUnknown;
}

int CGUIInkDisplay::IsItWrongPosition(CartIDType type, CartPosition position) const {
  const int id = GetCartID(type, position);
  if (position == kCartridge1) return IsItBlack(id) || IsItKCM(id);
  if (position == kCartridge2) return IsItCMY(id);
  // Reached just by a position outside the enum; it leaves a trace and counts as not wrong.
  CSpy spy;
  const std::string line(41, '!');
  for (const char* text : {line.c_str(), "IsItWrongPosition() default = never error", line.c_str()})
    spy.OutputData(text);
  return FALSE;
}

int CGUIInkDisplay::IsChangeBitSet(CartPosition position) const {
  if (!ink_ || position < kCartridge1 || position > kCartridge2) return FALSE;
  // Exactly 1 counts as changed; any other value does not.
  return (position == kCartridge1 ? ink_->iChangedCartCount1 : ink_->iChangedCartCount2) == 1;
}

int CGUIInkDisplay::alignment(CartPosition position) const {
  // -1 rather than 0, so that without a record IsNoAlignSet is false too.
  if (!ink_ || position < kCartridge1 || position > kCartridge2) return -1;
  return static_cast<int>(position == kCartridge1 ? ink_->iCart1AlignRequired : ink_->iCart2AlignRequired);
}

// ---- tanks --------------------------------------------------------------------------------------------------

HINSTANCE CGUIInkDisplay::SetInkInfo(const INKINFO* ink, HINSTANCE module) {
  ink_ = ink;
  return module_ = module;
}

// The form of InitializeInkTanks with four tanks asks this once, so the record must be set before
// it.
size_t CGUIInkDisplay::tankCount() const {
  const DWORD style = ink_ ? ink_->InkStyle : 0;
  return style == INKINFO::kTanks ? 4 : style == INKINFO::kTwoCartridges ? 2 : 1;
}

// The first count tanks must not be null, since showAll uses them unchecked; later places may be.
// With four tanks and a count of 2, the third and fourth are hidden.
void CGUIInkDisplay::initialize(const std::array<Tank*, 4>& tanks, const std::array<Tank::BmpType, 4>& types,
                                size_t count) {
  tanks_ = tanks;
  count_ = count;
  for (size_t i = 0; i < tanks_.size(); ++i) {
    if (!tanks_[i]) continue;
    // The type goes in before showAll, because SetColor uses it to choose the series of pictures.
    tanks_[i]->SetBmpType(types[i]);
    if (i < count_) continue;
    tanks_[i]->ShowWindow(SW_HIDE);
    RedrawUnder(*tanks_[i]);
  }
  showAll();
}

void CGUIInkDisplay::UpdateInkLevels(const INKINFO* ink) {
  // This also drops a module given to SetInkInfo earlier.
  SetInkInfo(ink, nullptr);
  showAll();
}

void CGUIInkDisplay::SetBmpType(Tank::BmpType type) {
  for (size_t i = 0; i < count_; ++i) tanks_[i]->SetBmpType(type);
}

void CGUIInkDisplay::UpdateInkTank(Tank::InkColor colour, int percent, int index) {
  // The index is checked against all four places, not against count_; a place without a tank is
  // ignored.
  if (index < 0 || index >= std::ssize(tanks_) || !tanks_[static_cast<size_t>(index)]) return;
  Tank& tank = *tanks_[static_cast<size_t>(index)];
  tank.SetColor(colour);
  tank.SetInkPercent(percent);
}

CGUIInkDisplay::CartPosition CGUIInkDisplay::cartridgeOf(size_t tank) {
  const bool isInOrder = count_ == 1 || product_.CompareSetting("IDO_PRINTHEADFORMAT", 2);
  // In order, tank 0 shows the first cartridge and tank 1 the second. Otherwise tank 0 compares
  // true with false and gets the second, and tank 1 gets the first. A single tank is in order
  // whatever the setting.
  return (tank == 0) == isInOrder ? kCartridge1 : kCartridge2;
}

void CGUIInkDisplay::showAll() {
  for (size_t i = 0; i < count_; ++i) {
    if (count_ == 4) {
      // Relies on the order of InkColor: tank 0 is kBlack, tank 3 is kThirdOfFour.
      show(i, static_cast<Tank::InkColor>(Tank::kBlack + i));
      continue;
    }
    const Tank::InkColor colour = WhatIsIt(kLogical, cartridgeOf(i));
    show(i, colour == Tank::kUnknown ? Tank::kMissing : colour);
  }
}

void CGUIInkDisplay::show(size_t tank, Tank::InkColor colour) {
  // The colour goes first, as setting the level draws at once from the series chosen by it.
  tanks_[tank]->SetColor(colour);
  tanks_[tank]->SetInkPercent(percentOf(colour), module_);
}

// A cartridge of several inks is as full as the least of them; but a later level that the printer does not know wins.
static int least(std::span<const LONG> levels) {
  // There must be at least one level. 40, 25, 60 gives 25; 40, 60, 120 gives 120, which a tank
  // shows as unknown.
  LONG result = levels[0];
  for (LONG level : levels.subspan(1))
    if (level < result || level > 100) result = level;
  return result;
}

int CGUIInkDisplay::percentOf(Tank::InkColor colour) const {
  if (!ink_) return -1;
  switch (colour) {
    case Tank::kBlack:
    case Tank::kGenericBlack:
      return ink_->InkPercent1;
    case Tank::kFirstOfFour:
      return ink_->InkPercent2;
    case Tank::kSecondOfFour:
      return ink_->InkPercent3;
    case Tank::kThirdOfFour:
      return ink_->InkPercent4;
    case Tank::kColour:
    case Tank::kAlternateColour:
    case Tank::kGenericColour:
    case Tank::kGenericAlternateColour:
      // The three levels that belong to separate tanks on a printer with four are here the inks of
      // one cartridge.
      return least({{ink_->InkPercent2, ink_->InkPercent3, ink_->InkPercent4}});
    case Tank::kPhoto:
    case Tank::kGenericPhoto:
      return least({{ink_->InkPercent5, ink_->InkPercent6, ink_->InkPercent7}});
    case Tank::kMissing:
    case Tank::kUnknown:
      break;
  }
  return -1;
}

void CGUIInkDisplay::DrawTanks(CDC* dc) {
  // With two tanks and this setting, the tank of a missing cartridge is left out, so the ground
  // shows there.
  const bool hidesMissing = count_ == 2 && product_.CompareSetting("IDO_PRINTSTYLE", 2);
  for (size_t i = 0; i < count_; ++i)
    if (!hidesMissing || !IsItMissing(kLogical, cartridgeOf(i))) tanks_[i]->DrawBmp(dc);
}

// ---- the status program -------------------------------------------------------------------------------------

void CGUIInkDisplay::LaunchReorderInkApp() {
  launch(product_.getText("IDO_DESKTOPICON_EXECUTABLENAME_ARGUMENTS"));
}

void CGUIInkDisplay::LaunchReorderInkAppSilentMode() {
  launch("/M=" + product_.getText("IDO_PRINTER_MODEL") + " /T=701 /L=a");
}

void CGUIInkDisplay::launch(const CString& arguments) {
  char system[MAX_PATH];
  if (!GetSystemDirectoryA(system, sizeof system)) return;
  // The product texts are joined as they are; any separator between them must be part of them.
  const CString program = CString(system) + "\\" + product_.getText("IDO_TSA_EXECUTABLENAME_PATH") +
                          product_.getText("IDO_RLQX_NT");
  startProgram((program + " " + arguments).GetString());
}

}  // namespace kiv
