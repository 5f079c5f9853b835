#include "outside/rlqx/PrinterReport.h"

#include <algorithm>

namespace kiv {
namespace {

LONG percentOf(BYTE level) {
  return level == PrinterFacts::Supplies::kNoInk ? -1 : LONG{level};
}

}  // namespace

void PrinterReport::take(const PrinterFacts& facts) {
  PrinterFacts::Alert found;
  status = facts.judge(found);
  alertCount = status == STATUSINFO::kNeedsHelp ? static_cast<int>(found.size()) : 0;
  std::ranges::copy(found, alert);

  if (facts.portType) setPort(facts.portType, facts.serialNumber);
  if (!facts.supplies) return;
  const PrinterFacts::Supplies& supplies = *facts.supplies;
  media = supplies.media[0];
  media2 = supplies.media[1];
  ink.InkStyle = supplies.style;
  LONG* const levels[] = {&ink.InkPercent1, &ink.InkPercent2, &ink.InkPercent3, &ink.InkPercent4,
                          &ink.InkPercent5, &ink.InkPercent6, &ink.InkPercent7};
  for (size_t i = 0; i < supplies.levels.size(); ++i) *levels[i] = percentOf(supplies.levels[i]);
  ink.iPhysCartID1 = supplies.cartridges[0];
  ink.iPhysCartID2 = supplies.cartridges[1];
  ink.iChangedCartCount1 = supplies.areChanged[0];
  ink.iChangedCartCount2 = supplies.areChanged[1];
}

void PrinterReport::setPort(DWORD type, const std::string& serialNumber) {
  port = {.iPortType = type, .iBidiLevel = type != PORTINFO::kUnknown, .SerialNumber = {}, .iRes = 0};
  serialNumber.copy(port.SerialNumber, sizeof port.SerialNumber - 1);
}

void PrinterReport::copyTo(STATUSINFO& given) {
  given.iStatus = status;
  given.iMedia = media;
  given.iMedia2 = media2;
  if (given.lpInk) *given.lpInk = ink;
  if (given.lpAlign) *given.lpAlign = alignment;
  if (given.lpStatusError) *given.lpStatusError = {alert, alertCount};
}

}  // namespace kiv
