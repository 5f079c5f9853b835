#include "outside/rlqx/PrinterFacts.h"

#include <algorithm>

#include "protocols/npa/CpdPrinterAlert.h"
#include "protocols/npa/CpdPrinterCache.h"

namespace kiv {
namespace {

// A question during a document is refused at once; one that a printer without paper does not take ends unfinished.
constexpr int kIsPrinting = ERROR_INVALID_FUNCTION, kTakesNothing = ERROR_IO_PENDING;
constexpr WORD kSupplies = 32;  // 14 bytes: see PrinterFacts::Supplies

/// Records that answers and alerts have in common.
void takeStatus(PrinterFacts& facts, auto find) {
  Data value;
  if (find(CpdPrinterCache::kStatus, value) == ERROR_SUCCESS && value.size() == 1)
    facts.isPrinting = value.data()[0] == 1;
  if (find(CpdPrinterCache::kStatusDetails, value) == ERROR_SUCCESS && value.size() == facts.trouble.size())
    std::copy_n(value.data(), value.size(), facts.trouble.begin());
}

}  // namespace

void PrinterFacts::takeAnswer(const Data& cache) {
  isKnown = true;
  if (!CpdPrinterCache::isValid(cache)) return;
  hasAnswered = true;
  const CpdPrinterCache records(cache);
  takeStatus(*this, [&](WORD id, Data& value) { return records.getRecord(id, value); });
  Data value;
  static_assert(sizeof(Supplies) == 14);
  if (records.getRecord(kSupplies, value) != ERROR_SUCCESS || value.size() != sizeof(Supplies)) return;
  std::copy_n(value.data(), value.size(), reinterpret_cast<BYTE*>(&supplies.emplace()));
}

void PrinterFacts::takeAlert(const Data& alert) {
  if (!CpdPrinterAlert::isStatusAlert(alert)) return;
  const CpdPrinterAlert records(alert);
  takeStatus(*this, [&](WORD id, Data& value) { return records.getField(id, value); });
  code = ERROR_SUCCESS;  // it speaks again
  if (askedAt) askedAt = GetTickCount();
  isKnown = true;
}

bool PrinterFacts::hasMissed(int code) {
  return code != ERROR_SUCCESS && code != kIsPrinting && code != kTakesNothing;
}

STATUSINFO::Status PrinterFacts::judge(Alert& alert) const {
  constexpr Alert kSomething = {1, 2};
  // Whoever asks may hang with the system's host.
  constexpr DWORD kPatience = 20'000;
  const bool isLost = askedAt && GetTickCount() - *askedAt >= kPatience;
  const bool isStuck = state == PRINTER_PRINTING_AND_ERROR, isOnNetwork = portType == PORTINFO::kNetwork;
  alert = {};
  if (!isLost && code == ERROR_ADDRESS_ALREADY_ASSOCIATED) return STATUSINFO::kReplaced;
  if (isLost || hasMissed(code) || (isStuck && !isOnNetwork)) return STATUSINFO::kSilent;
  if (trouble != Alert{}) return alert = trouble, STATUSINFO::kNeedsHelp;
  if (code == kTakesNothing || isStuck || standsStill) return alert = kSomething, STATUSINFO::kNeedsHelp;
  if (state == PRINTER_PRINTING_AND_OKAY || isPrinting) return STATUSINFO::kPrinting;
  return isKnown ? STATUSINFO::kReady : STATUSINFO::kAsked;
}

}  // namespace kiv
