/*
 * Shows the ink of up to four tanks by giving each one a colour and a percentage. SetInkInfo() has
 * to come before the initializer for four tanks, which takes their number from the record. The
 * initializers and UpdateInkLevels() go through showAll(), which ends in UpdateInkTank() for each
 * tank in use; SetInkInfo() alone redraws nothing.
 */
#include "ui/util/controls/InkDisplay.h"

namespace kiv {

IMPLEMENT_DYNAMIC(InkDisplay, CObject)

using Ink = CGUIInkTank;

void InkDisplay::SetInkInfo(const INKINFO* ink) {
  ink_ = ink;
  record_.SetInkInfo(ink, nullptr);
}

void InkDisplay::initialize(const std::array<InkTank*, 4>& tanks, const std::array<BmpType, 4>& types,
                            size_t count) {
  tanks_ = tanks;
  count_ = count;
  for (size_t i = 0; i < tanks_.size(); ++i) {
    if (!tanks_[i]) continue;
    tanks_[i]->SetBmpType(types[i]);
    if (i >= count_) tanks_[i]->ShowWindow(SW_HIDE);
  }
  showAll();
}

void InkDisplay::UpdateInkLevels(const INKINFO* ink) {
  SetInkInfo(ink);
  showAll();
}

void InkDisplay::SetBmpType(BmpType type) {
  for (size_t i = 0; i < count_; ++i) tanks_[i]->SetBmpType(type);
}

void InkDisplay::UpdateInkTank(InkTank::InkColor colour, int percent, int index) {
  if (index < 0 || index >= std::ssize(tanks_) || !tanks_[static_cast<size_t>(index)]) return;
  InkTank& tank = *tanks_[static_cast<size_t>(index)];
  tank.SetColor(colour);
  tank.SetInkPercent(percent);
}

void InkDisplay::showAll() {
  for (size_t i = 0; i < count_; ++i) {
    const int id = record_.GetCartID(CGUIInkDisplay::kLogical, static_cast<CGUIInkDisplay::CartPosition>(i));
    // With four tanks the position itself is the colour. Otherwise the logical code decides: 0x50
    // and 0x52 give colour, 0x70 photo, and any other code black.
    const auto colour = count_ == 4                ? static_cast<Ink::InkColor>(i)
                        : id == 0x50 || id == 0x52 ? Ink::kColour
                        : id == 0x70               ? Ink::kPhoto
                                                   : Ink::kBlack;
    UpdateInkTank(colour, percentOf(colour), static_cast<int>(i));
  }
}

int InkDisplay::percentOf(InkTank::InkColor colour) const {
  const bool isCartridge = colour == Ink::kBlack || colour == Ink::kColour || colour == Ink::kPhoto;
  const auto place = colour == Ink::kColour ? CGUIInkDisplay::kCartridge1 : CGUIInkDisplay::kCartridge2;
  if (!ink_ || (isCartridge && record_.IsItMissing(CGUIInkDisplay::kPhysical, place))) return -1;
  if (colour != Ink::kPhoto) return record_.percentOf(colour);
  // The photo cartridge shows the lower of its two levels: 20 and 15 give 15. A second level above
  // 100 wins as well, so 20 and 120 give 120, for which the tank takes the picture before its
  // series.
  const bool isSecondLower = ink_->InkPercent7 < ink_->InkPercent6 || ink_->InkPercent7 > 100;
  return isSecondLower ? ink_->InkPercent7 : ink_->InkPercent6;
}

}  // namespace kiv
