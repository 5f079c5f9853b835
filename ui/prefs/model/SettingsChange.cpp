#include "ui/prefs/model/SettingsChange.h"

#include <algorithm>
#include <utility>

#include "framework/base/Exception.h"
#include "ui/prefs/Preferences.h"

namespace kiv {
namespace {

using Record = LCDEVMODE;
using Values = SettingsValues;

// What one that is in force does with a value, if it does not set it.
constexpr LONG kLeaves = -1;  // it is the user's
constexpr LONG kKeeps = -2;   // it is as the user had it, until he changes it; at the end the old one is back
constexpr LONG kBySize = -3;  // as the envelope lies in the printer
constexpr LONG kFirstOfTwo = -4;  // the first tray, where there are two; else it keeps

constexpr struct Value {
  LONG Record::*now;
  LONG Record::*saved;
  LONG Values::*unrecorded = nullptr;  // where it is saved without a place in the record

  LONG& savedIn(Values& values) const { return saved ? values.record.*saved : values.*unrecorded; }
} kValues[] = {
    {&Record::dmCopies, &Record::dmSaveCopies},
    {&Record::dmCollate, &Record::dmSaveCollate},
    {&Record::dmPageOrder, &Record::dmSavePageOrder},
    {&Record::dmOrientation, &Record::dmSaveOrientation},
    {&Record::dmDefaultSource, nullptr, &Values::savedPaperSource},
    {&Record::dmUseBothTrays, nullptr, &Values::savedUseBothTrays},
};

bool has(const Record& record, DWORD category) {
  return (static_cast<DWORD>(record.dmPaperCategory) & category) != 0;
}
bool isTwoSided(const Record& record) {
  return record.dmDuplex == DMDUP_VERTICAL || record.dmDuplex == DMDUP_HORIZONTAL;
}
bool isPoster(const Record& record) {
  return record.dmJFOption == LCDEVMODE::kPoster;
}

constexpr LONG kFirstPage = LCDEVMODE::kFirstPageFirst;

constexpr struct Owner {
  bool (*isInForce)(const Record& record);
  LONG sets[std::size(kValues)];  // copies, collation, page order, orientation, source, both trays
} kOwners[] = {
    {[](const Record& record) { return isTwoSided(record) && record.dmJFOption != LCDEVMODE::kBooklet; },
     {kLeaves, 1, kFirstPage, kLeaves, kLeaves, kLeaves}},
    {[](const Record& record) { return record.dmJFOption == LCDEVMODE::kBooklet; },
     {kLeaves, 1, kFirstPage, kKeeps, kLeaves, kLeaves}},
    {isPoster, {1, 0, kFirstPage, kLeaves, kLeaves, kLeaves}},
    {[](const Record& record) { return has(record, kBanner); },
     {1, 0, kFirstPage, DMORIENT_LANDSCAPE, kFirstOfTwo, 0}},
    {[](const Record& record) { return has(record, kBorderless); },
     {kKeeps, 0, kFirstPage, kKeeps, kFirstOfTwo, 0}},
    {[](const Record& record) { return has(record, kEnvelope); },
     {kLeaves, kLeaves, kLeaves, kBySize, LCDEVMODE::kFirstTray, 0}},
};

bool isUsed(const Record& record, size_t value) {
  return std::ranges::any_of(
      kOwners, [&](const Owner& owner) { return owner.sets[value] != kLeaves && owner.isInForce(record); });
}

/// Several can be in force at once, such as an envelope and a poster: the newest one sets the value, and when it ends
/// one that is left. The user's own is remembered by the first and comes back with the last.
void settle(size_t value, const Record& before, Values& values) {
  Record& now = values.record;
  LONG &current = now.*kValues[value].now, &saved = kValues[value].savedIn(values);
  bool hasEnded = false;
  LONG set = kKeeps, left = kKeeps;
  for (const Owner& owner : kOwners) {
    const LONG sets = owner.sets[value];
    if (sets == kLeaves) continue;
    const bool was = owner.isInForce(before), is = owner.isInForce(now);
    if (was && !is) hasEnded = true;
    if (is && sets != kKeeps) (was ? left : set) = sets;
  }
  const LONG users = isUsed(before, value) ? saved : current;
  saved = users;
  if (set == kKeeps && hasEnded) set = left == kKeeps ? users : left;
  const bool isNewEnvelope =
      left == kBySize && now.dmPaperSize != before.dmPaperSize && now.dmPaperSize != DMPAPER_USER;
  if (isNewEnvelope && set == kKeeps) set = kBySize;
  if (set == kBySize)
    set = PaperSettings::isUprightEnvelope(now.dmPaperSize) ? DMORIENT_PORTRAIT : DMORIENT_LANDSCAPE;
  if (set == kFirstOfTwo)
    set = preferences().product.CompareSetting("IDO_DUALPAPERTRAY", 1) ? LONG{LCDEVMODE::kFirstTray} : kKeeps;
  if (set != kKeeps) current = set;
}

/// What follows from the paper and its trays, whoever has changed them.
void settlePaper(const Record& before, PaperSettings& paper, LayoutSettings& layout) {
  const bool hadIronOn = before.dmMediaType == LCDEVMODE::kIronOnPaper && before.dmMirror == 1;
  if (hadIronOn && paper.GetMediaType() != LCDEVMODE::kIronOnPaper) layout.SetMirror(0);
  const LONG source = paper.GetPaperSource();
  if (source == LCDEVMODE::kFirstTray || source == LCDEVMODE::kSecondTray) paper.SetUseBothTrays(0);
  paper.SetTrayMediaType(paper.GetMediaType());
}

bool differ(const Record& one, const Record& other) {
  return one.dmMirror != other.dmMirror ||
         std::ranges::any_of(kValues, [&](const Value& value) { return one.*value.now != other.*value.now; });
}

}  // namespace

SettingsChange::SettingsChange(PrinterSettings& settings)
    : settings_(settings), isOutermost_(!settings.change_), before_(settings.values_.record) {
  if (isOutermost_) settings_.change_ = this;
}

SettingsChange::~SettingsChange() {
  if (!isOutermost_) return;
  settings_.change_ = nullptr;
  LCDEVMODE& now = settings_.values_.record;
  const LCDEVMODE handled = now;
  for (size_t value = 0; value < std::size(kValues); ++value) settle(value, before_, settings_.values_);
  settlePaper(before_, settings_.paper, settings_.layout);
  if (isPoster(before_) && !isPoster(now)) settings_.layout.forgetPosterPages();
  if (differ(handled, now) && settings_.resolves && settings_.window)
    guard([&] { settings_.window->UpdateTabButton(); });
}

bool SettingsChange::hasBroughtOrientation(const PrinterSettings& settings) {
  const auto orientation = std::ranges::find(kValues, &Record::dmOrientation, &Value::now) - kValues;
  return std::ranges::any_of(kOwners, [&](const Owner& owner) {
    const LONG sets = owner.sets[orientation];
    return sets != kLeaves && sets != kKeeps && owner.isInForce(settings.values_.record);
  });
}

void SettingsChange::renewUnused(LCDEVMODE& record) {
  for (size_t value = 0; value < std::size(kValues); ++value)
    if (kValues[value].saved && !isUsed(record, value))
      record.*kValues[value].saved = record.*kValues[value].now;
}

}  // namespace kiv
