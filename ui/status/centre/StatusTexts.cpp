#include "ui/status/centre/StatusTexts.h"

#include <algorithm>

#include "ui/status/centre/StatusLibrary.h"
#include "ui/status/resources/pages.h"

namespace kiv {
namespace {

struct Meaning {
  int status;
  StatusKind kind;
  UINT text;
};
constexpr Meaning kMeanings[] = {
    {STATUSINFO::kReady, kReady, IDS_READY},         {STATUSINFO::kPrinting, kWorking, IDS_PRINTING},
    {STATUSINFO::kBusy, kWorking, IDS_BUSY},         {STATUSINFO::kNeedsHelp, kNeedsYou, IDS_NEEDS_YOU},
    {STATUSINFO::kStillBusy, kWorking, IDS_BUSY},    {STATUSINFO::kCopying, kWorking, IDS_COPYING},
    {STATUSINFO::kScanning, kWorking, IDS_SCANNING}, {STATUSINFO::kFaxing, kWorking, IDS_FAXING},
    {STATUSINFO::kStopped, kNeedsYou, IDS_STOPPED},  {STATUSINFO::kInUse, kWorking, IDS_IN_USE},
    {STATUSINFO::kAsked, kAsked, IDS_ASKED},         {STATUSINFO::kReplaced, kReplaced, IDS_REPLACED}};
constexpr Meaning kNoAnswer{0, kSilent, IDS_NO_ANSWER}, kNotKnown{0, kSilent, IDS_NOT_KNOWN};

const Meaning& getMeaning(const PrinterRecords& printer) {
  if (printer.port.iPortType == PORTINFO::kUnknown) return kNotKnown;
  const auto found = std::ranges::find(kMeanings, printer.m_InfoStruct.iStatus, &Meaning::status);
  return found == std::end(kMeanings) ? kNoAnswer : *found;
}

/// The same paper in the upper and the lower one of two trays, and in the only one.
constexpr struct Paper {
  int media;
  UINT upper, lower, only;
} kPapers[] = {
    {0, IDS_UPPER_PLAIN, IDS_LOWER_PLAIN, IDS_PLAIN},
    {1, IDS_UPPER_COATED, IDS_LOWER_COATED, IDS_COATED},
    {2, IDS_UPPER_PHOTO, IDS_LOWER_PHOTO, IDS_PHOTO},
    {3, IDS_UPPER_TRANSPARENCY, IDS_LOWER_TRANSPARENCY, IDS_TRANSPARENCY},
    {4, IDS_UPPER_IRON_ON, IDS_LOWER_IRON_ON, IDS_IRON_ON},
    {5, IDS_UPPER_CARD, IDS_LOWER_CARD, IDS_CARD},
    {255, IDS_UPPER_EMPTY, IDS_LOWER_EMPTY, IDS_EMPTY},
};

std::optional<CString> getPaperText(int media, UINT Paper::*tray) {
  const auto found = std::ranges::find(kPapers, media, &Paper::media);
  if (found == std::end(kPapers)) return {};
  return getText(found->*tray);
}

}  // namespace

StatusKind getStatusKind(const PrinterRecords& printer) {
  return getMeaning(printer).kind;
}

CString getStatusText(const PrinterRecords& printer) {
  return getText(getMeaning(printer).text);
}

CString getDetailText(const PrinterRecords& printer) {
  const Meaning& meaning = getMeaning(printer);
  // One without paper says so only when it has answered before.
  if (&meaning == &kNoAnswer) return getText(IDS_IS_IT_ON);
  if (meaning.kind == kReplaced) return getText(IDS_IS_IT_NEW);
  return meaning.kind == kNeedsYou ? GetAlertText(printer.alert) : CString();
}

CString GetAlertText(const STATUSERROR& alert) {
  const int count = alert.lpAlertStatusBytes ? alert.iAlertStatusCount : 0;
  auto begins = [&](BYTE first, BYTE second, int compared) {
    const BYTE code[] = {first, second};
    for (int i = 0; i < compared; ++i)
      if (alert.lpAlertStatusBytes[i] != (i < 2 ? code[i] : 0)) return false;
    return true;
  };
  if (count < 2) return getText(IDS_LOOK_AT_PRINTER);
  for (const auto& [code, text] : {std::pair<BYTE, UINT>{3, IDS_COVER_OPEN},
                                   {2, IDS_PAPER_JAM},
                                   {1, isOption("IDO_DUALPAPERTRAY") ? IDS_TRAY_EMPTY : IDS_OUT_OF_PAPER},
                                   {4, IDS_REMOVE_PAPER}})
    if (begins(0x80, code, count)) return getText(text);
  // What is wrong with a cartridge, its last byte says; so all of that kind are one.
  if (begins(0x20, 0x02, count - 1) || begins(0x20, 0x51, count - 1)) return getText(IDS_CHECK_CARTRIDGES);
  return getText(IDS_LOOK_AT_PRINTER);
}

PaperTexts getPaperTexts(const PrinterRecords& printer, bool isBidirectional) {
  const bool hasTwoTrays = isOption("IDO_AUTOMEDIASENSEDUALTRAY");
  const bool isKnown = printer.port.iPortType != PORTINFO::kUnknown;
  if (isKnown && !isOption("IDO_AUTOMEDIASENSE_AUTOQUALITY")) return {};
  if (!isKnown || !isBidirectional) {
    if (hasTwoTrays) return {getText(IDS_UPPER_NOT_SENSED), getText(IDS_LOWER_NOT_SENSED)};
    return {"", getText(IDS_PAPER_NOT_SENSED)};
  }
  const auto [upper, lower] = std::pair(printer.m_InfoStruct.iMedia, printer.m_InfoStruct.iMedia2);
  if (hasTwoTrays) return {getPaperText(upper, &Paper::upper), getPaperText(lower, &Paper::lower)};
  return {"", getPaperText(upper, &Paper::only)};
}

CString getPortText(DWORD type) {
  if (PORTINFO::isNetwork(type)) return getText(IDS_NETWORK_PORT);
  switch (type) {
    case PORTINFO::kParallel:
    case PORTINFO::kOtherParallel:
      return getText(IDS_PARALLEL_PORT);
    case PORTINFO::kUsb:
      return getText(IDS_USB_PORT);
    case PORTINFO::kSerial:
      return getText(IDS_SERIAL_PORT);
    case PORTINFO::kUnknown:
      return getText(IDS_OTHER_PORT);
    default:
      return {};
  }
}

}  // namespace kiv
