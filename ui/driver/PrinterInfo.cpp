/*
 * Reads a printer's level 2 record from the spooler and makes from it a full settings record of
 * this driver. Stored settings are taken whole when they are this driver's and for the same model;
 * else defaults are built and the stored ones merged into them. A program's wishes are merged last
 * in both cases.
 */
#include "ui/driver/PrinterInfo.h"

#include <algorithm>
#include <cstring>

#include "driver/settings/DevModeOperations.h"
#include "framework/base/Exception.h"
#include "framework/base/Lowercase.h"
#include "framework/base/StringBuilder.h"
#include "ui/driver/Product.h"

namespace kiv {
namespace {

/// Older programs know a shorter record.
void merge(DriverDevMode& record, const DEVMODEW& other) {
  if (IsDriverDevMode(other)) return MergeDevMode(record, other);
  DEVMODEW whole{};
  // A shorter record leaves the rest zero, a longer one is cut at the size of a DEVMODEW.
  std::memcpy(&whole, &other, std::min<size_t>(other.dmSize, sizeof whole));
  whole.dmDriverExtra = 0;  // nothing stands behind the copy
  MergeDevMode(record, whole);
}

}  // namespace

PrinterInfo::PrinterInfo(HANDLE printer) {
  DWORD size = 0;
  // The first round has an empty buffer and only learns the size. A size that is no larger than
  // the buffer ends the loop as a failure, so it cannot turn for ever.
  while (!GetPrinterW(printer, 2, record_.data(), static_cast<DWORD>(record_.size()), &size)) {
    if (GetLastError() != ERROR_INSUFFICIENT_BUFFER || size <= record_.size())
      throwLastError("PrinterInfo::PrinterInfo() GetPrinter");
    record_.resize(size);
  }
}

DriverDevMode GetPrinterDevMode(const PrinterInfo& printer, const DEVMODEW* wishes) {
  DriverDevMode record{};
  toNarrowString(std::u16string(printer->pDriverName)).copy(record.modelName, sizeof record.modelName - 1);

  const DEVMODEW* stored = printer->pDevMode;
  const auto* own =
      stored && IsDriverDevMode(*stored) ? reinterpret_cast<const DriverDevMode*>(stored) : nullptr;
  // The last byte must be zero before the name is read as text, or the comparison would run past
  // the array.
  if (own && own->modelName[sizeof own->modelName - 1] == '\0' &&
      toLower(own->modelName) == toLower(record.modelName)) {
    record = *own;
  } else {
    BuildDefaultDevMode(record, getProductFacts());
    DEVMODEW& general = record.general;
    std::u16string(printer->pPrinterName).copy(general.dmDeviceName, std::size(general.dmDeviceName) - 1);
    if (stored) merge(record, *stored);
  }
  if (wishes) merge(record, *wishes);
  return record;
}

}  // namespace kiv
