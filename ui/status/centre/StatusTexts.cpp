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
constexpr Meaning kMeanings[] = {{1, kReady, IDS_READY},      {2, kWorking, IDS_PRINTING},
                                 {3, kWorking, IDS_BUSY},     {4, kNeedsYou, IDS_NEEDS_YOU},
                                 {5, kWorking, IDS_BUSY},     {6, kWorking, IDS_COPYING},
                                 {7, kWorking, IDS_SCANNING}, {8, kWorking, IDS_FAXING},
                                 {9, kNeedsYou, IDS_STOPPED}, {10, kWorking, IDS_IN_USE}};
constexpr Meaning kNoAnswer{0, kSilent, IDS_NO_ANSWER}, kNotKnown{0, kSilent, IDS_NOT_KNOWN};

const Meaning& getMeaning(const PrinterRecords& printer) {
  if (printer.port.iPortType == PrinterRecords::kUnknownPort) return kNotKnown;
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
  return getStatusKind(printer) == kNeedsYou ? GetAlertText(printer.alert) : CString();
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
  for (const auto& [code, text] :
       {std::pair<BYTE, UINT>{3, IDS_COVER_OPEN},
        {2, IDS_PAPER_JAM},
        {1, shared().product.CompareSetting("IDO_DUALPAPERTRAY", 1) ? IDS_TRAY_EMPTY : IDS_OUT_OF_PAPER},
        {4, IDS_REMOVE_PAPER}})
    if (begins(0x80, code, count)) return getText(text);
  // What is wrong with a cartridge, its last byte says; so all of that kind are one.
  if (begins(0x20, 0x02, count - 1) || begins(0x20, 0x51, count - 1)) return getText(IDS_CHECK_CARTRIDGES);
  return getText(IDS_LOOK_AT_PRINTER);
}

PaperTexts getPaperTexts(const PrinterRecords& printer, bool isBidirectional) {
  QnlProduct& product = shared().product;
  const bool hasTwoTrays = product.CompareSetting("IDO_AUTOMEDIASENSEDUALTRAY", 1);
  const bool isKnown = printer.port.iPortType != PrinterRecords::kUnknownPort;
  if (isKnown && !product.CompareSetting("IDO_AUTOMEDIASENSE_AUTOQUALITY", 1)) return {};
  if (!isKnown || !isBidirectional) {
    if (hasTwoTrays) return {getText(IDS_UPPER_NOT_SENSED), getText(IDS_LOWER_NOT_SENSED)};
    return {"", getText(IDS_PAPER_NOT_SENSED)};
  }
  const auto [upper, lower] = std::pair(printer.m_InfoStruct.iMedia, printer.m_InfoStruct.iMedia2);
  if (hasTwoTrays) return {getPaperText(upper, &Paper::upper), getPaperText(lower, &Paper::lower)};
  return {"", getPaperText(upper, &Paper::only)};
}

CString getPortText(DWORD type) {
  switch (type) {
    case 1:
    case 2:
      return getText(IDS_PARALLEL_PORT);
    case 3:
      return getText(IDS_USB_PORT);
    case 4:
      return getText(IDS_SERIAL_PORT);
    case 5:
    case 6:
    case 7:
      return getText(IDS_NETWORK_PORT);
    case 9:
      return getText(IDS_OTHER_PORT);
    default:
      return {};
  }
}

}  // namespace kiv
