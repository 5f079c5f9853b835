#include "ui/status/centre/StatusTexts.h"

#include <algorithm>

#include "ui/status/centre/StatusLibrary.h"
#include "ui/status/resources/pages.h"

namespace kiv {
namespace {

struct Meaning {
  int number;
  UINT text;
  bool hasDetail = false;
};
constexpr Meaning kStates[] = {
    {1, IDS_READY},   {2, IDS_PRINTING}, {3, IDS_BUSY},   {4, IDS_NEEDS_YOU, true}, {5, IDS_BUSY},
    {6, IDS_COPYING}, {7, IDS_SCANNING}, {8, IDS_FAXING}, {9, IDS_STOPPED, true},   {10, IDS_IN_USE},
};
constexpr Meaning kNoAnswer{0, IDS_NO_ANSWER};

const Meaning& findState(int status) {
  const auto found = std::ranges::find(kStates, status, &Meaning::number);
  return found == std::end(kStates) ? kNoAnswer : *found;
}

/// The same paper in the upper and the lower one of two trays, and in the only one.
constexpr struct Paper {
  int media;
  UINT upper, lower, only;
} kPapers[] = {
    {0, IDS_UPPER_0, IDS_LOWER_0, IDS_PAPER_0},
    {1, IDS_UPPER_1, IDS_LOWER_1, IDS_PAPER_1},
    {2, IDS_UPPER_2, IDS_LOWER_2, IDS_PAPER_2},
    {3, IDS_UPPER_3, IDS_LOWER_3, IDS_PAPER_3},
    {4, IDS_UPPER_4, IDS_LOWER_4, IDS_PAPER_4},
    {5, IDS_UPPER_5, IDS_LOWER_5, IDS_PAPER_5},
    {255, IDS_UPPER_EMPTY, IDS_LOWER_EMPTY, IDS_NO_PAPER},
};

std::optional<CString> getPaperText(int media, UINT Paper::*tray) {
  const auto found = std::ranges::find(kPapers, media, &Paper::media);
  if (found == std::end(kPapers)) return {};
  return getText(found->*tray);
}

}  // namespace

CString getStatusText(const PrinterRecords& printer) {
  if (printer.port.iPortType == PrinterRecords::kUnknownPort) return getText(IDS_NOT_KNOWN);
  return getText(findState(printer.m_InfoStruct.iStatus).text);
}

CString getDetailText(const PrinterRecords& printer) {
  const bool isKnown = printer.port.iPortType != PrinterRecords::kUnknownPort;
  return isKnown && findState(printer.m_InfoStruct.iStatus).hasDetail ? GetAlertText(printer.alert)
                                                                      : CString();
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
