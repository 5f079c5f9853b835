#include "outside/rlqx/SettingsKey.h"

#include <chrono>
#include <cstdio>

#include "driver/settings/Alignment.h"
#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"
#include "outside/rlqx/PrinterQueue.h"
#include "setup/Product.h"
#include "ui/util/options/QnlProduct.h"

namespace kiv {
namespace {

/// The driver takes its alignment from values with these names, and the windows count them.
constexpr struct {
  DWORD ALIGNINFO::*value;
  const char* name;
} kAlignment[] = {
    {&ALIGNINFO::iAlign1, "AlignA"},  {&ALIGNINFO::iAlign2, "AlignB"},  {&ALIGNINFO::iAlign3, "AlignC"},
    {&ALIGNINFO::iAlign4, "AlignD"},  {&ALIGNINFO::iAlign5, "AlignE"},  {&ALIGNINFO::iAlign6, "AlignF"},
    {&ALIGNINFO::iAlign7, "AlignG"},  {&ALIGNINFO::iAlign8, "AlignH"},  {&ALIGNINFO::iAlign9, "AlignS"},
    {&ALIGNINFO::iAlign10, "AlignP"}, {&ALIGNINFO::iAlign11, "AlignI"}, {&ALIGNINFO::iAlign12, "AlignK"},
    {&ALIGNINFO::iAlign13, "AlignL"}, {&ALIGNINFO::iAlign14, "AlignM"}, {&ALIGNINFO::iAlign15, "AlignN"},
    {&ALIGNINFO::iAlign16, "AlignO"}, {&ALIGNINFO::iAlign17, "AlignQ"}};
constexpr DWORD kNoValue = 0xFFFFFFFF;

/// What is known of the cartridge in each holder.
constexpr struct {
  const char *id, *alignmentDue;
  DWORD INKINFO::*physical;
  DWORD INKINFO::*logical;
  DWORD INKINFO::*saved;
  DWORD INKINFO::*isChanged;
  DWORD INKINFO::*needsAlignment;
} kHolders[] = {{PrinterKey::kCartridge1, "AlignmentDue1", &INKINFO::iPhysCartID1, &INKINFO::iLogCartID1,
                 &INKINFO::iSavedCartID1, &INKINFO::iChangedCartCount1, &INKINFO::iCart1AlignRequired},
                {PrinterKey::kCartridge2, "AlignmentDue2", &INKINFO::iPhysCartID2, &INKINFO::iLogCartID2,
                 &INKINFO::iSavedCartID2, &INKINFO::iChangedCartCount2, &INKINFO::iCart2AlignRequired}};

/// Programs that look for changes are not to see any where there is none.
void write(RegistryKey& key, const char* name, const auto& value) {
  std::remove_cvref_t<decltype(value)> old{};
  const bool isThere = guard([&] { return !key.getValue(name, old); }) == ERROR_SUCCESS;
  if (!isThere || old != value) key.setValue(name, value);
}

std::chrono::year_month_day toDate(int year, unsigned month, unsigned day) {
  return std::chrono::year(year) / std::chrono::month(month) / std::chrono::day(day);
}

}  // namespace

SettingsKey::SettingsKey(const std::string& printer)
    : path_(findSettingsKey(PRODUCT_REGISTRY, PrinterQueue(printer).handle())) {
  // This printer's key is everybody's, but not those above it.
  guard([&] {
    RegistryKey::secured(path_.substr(0, path_.rfind('\\')));
    RegistryKey(path_, true);
  });
}

PrinterReport SettingsKey::readLast(const std::string& port) const {
  PrinterKey key(path_);
  PrinterReport report{};
  INKINFO& ink = report.ink;
  ink.InkStyle = key.getNumber("InkStyle", INKINFO::kTwoCartridges);
  for (LONG* level :
       {&ink.InkPercent1, &ink.InkPercent2, &ink.InkPercent3, &ink.InkPercent4, &ink.InkPercent5,
        &ink.InkPercent6, &ink.InkPercent7, &ink.InkPercent8, &ink.InkPercent9, &ink.InkPercent10})
    *level = -1;
  ink.iPhysCartID1 = kUsualCartridges[0];
  ink.iPhysCartID2 = kUsualCartridges[1];
  report.setPort(
      key.getNumber(PrinterKey::kPortType, port.starts_with("USB") ? PORTINFO::kUsb : PORTINFO::kUnknown),
      key.getText(PrinterKey::kSerialNumber));
  read(report);
  return report;
}

void SettingsKey::read(PrinterReport& report) const {
  PrinterKey key(path_);
  INKINFO& ink = report.ink;
  for (auto& [value, name] : kAlignment) report.alignment.*value = key.getNumber(name, kNoValue);
  for (auto& holder : kHolders) {
    ink.*holder.logical = ink.*holder.saved = key.getNumber(holder.id, ink.*holder.physical);
    ink.*holder.needsAlignment = key.getNumber(holder.alignmentDue);
  }
}

void SettingsKey::keep(const PrinterReport& report, bool hasAnswered) const {
  guard([&] {
    RegistryKey key(path_);
    write(key, PrinterKey::kSerialNumber, std::string(report.port.SerialNumber));
    write(key, PrinterKey::kPortType, report.port.iPortType);
    if (!hasAnswered) return;
    write(key, "InkStyle", report.ink.InkStyle);
    write(key, PrinterKey::kMedia1, static_cast<DWORD>(report.media));
    write(key, PrinterKey::kMedia2, static_cast<DWORD>(report.media2));
    // The first ones that were ever seen are as good as installed.
    for (auto& holder : kHolders)
      if (!key.getValueType(holder.id)) key.setValue(holder.id, report.ink.*holder.physical);
  });
}

int SettingsKey::writeAlignment(const ALIGNINFO& values) const {
  return guard([&] {
    RegistryKey key(path_);
    for (auto& [value, name] : kAlignment)
      if (values.*value != kNoValue) write(key, name, values.*value);
    for (auto& holder : kHolders) write(key, holder.alignmentDue, DWORD{0});
  });
}

int SettingsKey::writeCartridges(const INKINFO& ink) const {
  return guard([&] {
    RegistryKey key(path_);
    for (auto& holder : kHolders) {
      write(key, holder.id, ink.*holder.logical);
      if (ink.*holder.isChanged) write(key, holder.alignmentDue, DWORD{1});
    }
  });
}

bool SettingsKey::isReminderDue(const char* wanted, const char* since) const {
  constexpr std::chrono::days kPatience(7);
  QnlProduct product;
  PrinterKey key(path_);
  if (key.getNumber(product.getText(wanted)) != 1) return false;
  int year;
  unsigned month, day;
  const std::string date = key.getText(product.getText(since));  // "12312026"
  if (sscanf(date.c_str(), "%2u%2u%4d", &month, &day, &year) != 3) return false;
  SYSTEMTIME now;
  GetLocalTime(&now);
  const auto begin = toDate(year, month, day), today = toDate(now.wYear, now.wMonth, now.wDay);
  return begin.ok() && std::chrono::sys_days(begin) + kPatience <= std::chrono::sys_days(today);
}

}  // namespace kiv
