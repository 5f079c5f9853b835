/*
 * Writes single values and whole records as text for the log. Most records are described by a
 * constant table of Field rows: dump() walks the table, and valueOf() fetches each value by its
 * offset and, except for hex numbers, passes it to the toLogText() of its type, so that a field
 * looks like a single value. STATUSINFO and UPDPROXYINFO hold pointers and are put together by
 * hand. The order of the rows is the order of the lines, and a member without a row does not
 * appear.
 */
#include "ui/util/registry/RecordText.h"

#include <cstddef>
#include <cstdio>
#include <cstring>
#include <span>

namespace kiv {
namespace {

struct Field {
  // The order is that of kTypes in valueOf(), which is indexed by the kind; a new one needs a name
  // at the same place there.
  enum Kind { kDword, kHex, kLong, kInt, kText };

  const char* label;
  Kind kind;
  size_t offset;
  size_t size;
};
// Works only where Record names the type to describe, so the functions that use it set that alias
// before their table. The size counts for texts alone; numbers are read as four bytes.
#define FIELD(kind, name) \
  { #name, Field::kind, offsetof(Record, name), sizeof(Record::name) }
#define DWORD_FIELD(name) FIELD(kDword, name)
#define LONG_FIELD(name) FIELD(kLong, name)
// A text that says how long it can be.
#define TEXT_FIELD(name, size) \
  { #name "[" #size "]", Field::kText, offsetof(Record, name), size }

// Cuts what is longer than 399 characters, so texts of unknown length do not go through here. The
// 47 are a sign, 39 digits, the point and 6 decimals.
template <class... Values>
std::string print(const char* format, Values... values) {
  char text[400];  // the longest float has 47 characters
  snprintf(text, sizeof text, format, values...);
  return text;
}

std::string valueOf(const Field& field, const char* record) {
  constexpr const char* kTypes[] = {"DWORD", "DWORD", "long", "int", "char"};  // of the kinds
  // A missing record still gets a line for each field, and this must come before anything is read
  // at record + offset.
  if (!record) return print("(%s)NULL\n", kTypes[field.kind]);
  if (field.kind == Field::kText) {
    const char* text = record + field.offset;
    // The array may be full and without a zero, so the search for the end stops at its size: 256
    // letters in a field of 256 come out complete.
    return toLogText(std::string(text, strnlen(text, field.size)).c_str());
  }
  LONG number;
  // Copying the bytes reads DWORD, LONG and int fields alike, without a pointer of the wrong type.
  memcpy(&number, record + field.offset, sizeof number);
  switch (field.kind) {
    case Field::kHex:
      // There is no prefix: 0x10000000 is written as 10000000.
      return print("(DWORD)%x\n", static_cast<unsigned>(number));
    case Field::kLong:
      // Widening picks the overload for long; the number as it stands would be written as "(int)".
      return toLogText(long{number});
    case Field::kInt:
      return toLogText(number);
    default:
      return toLogText(static_cast<DWORD>(number));
  }
}

std::string dump(const char* heading, const void* record, std::span<const Field> fields) {
  std::string text = heading;
  for (const Field& field : fields)
    text += std::string("\t") + field.label + valueOf(field, static_cast<const char*>(record));
  return text;
}

}  // namespace

std::string toLogText(int value) {
  return print("(int)%d\n", value);
}
std::string toLogText(DWORD value) {
  // Shown with a sign, so 0xFFFFFFFF reads -1.
  return print("(DWORD)%d\n", static_cast<int>(value));
}
std::string toLogText(long value) {
  return print("(long)%ld\n", value);
}
std::string toLogText(float value) {
  return print("(float)%f\n", value);
}
std::string toLogText(const char* text) {
  return std::string("(char)") + (text ? text : "NULL") + '\n';
}

std::string toLogText(const BYTE* bytes, int count) {
  std::string text = bytes ? "(LPBYTE)" : "(LPBYTE)NULL";
  // Without bytes the count is ignored; with a count of 0 or less only the type is written.
  for (int i = 0; bytes && i < count; ++i) text += print("%x  ", bytes[i]);
  return text + '\n';
}

std::string toLogText(const INKINFO* record) {
  using Record = INKINFO;
  static constexpr Field kFields[] = {
      DWORD_FIELD(InkStyle),           LONG_FIELD(InkPercent1),          LONG_FIELD(InkPercent2),
      LONG_FIELD(InkPercent3),         LONG_FIELD(InkPercent4),          LONG_FIELD(InkPercent5),
      LONG_FIELD(InkPercent6),         LONG_FIELD(InkPercent7),          LONG_FIELD(InkPercent8),
      LONG_FIELD(InkPercent9),         LONG_FIELD(InkPercent10),         DWORD_FIELD(iChangedCartCount1),
      DWORD_FIELD(iChangedCartCount2), DWORD_FIELD(iLogCartID1),         DWORD_FIELD(iLogCartID2),
      DWORD_FIELD(iPhysCartID1),       DWORD_FIELD(iPhysCartID2),        DWORD_FIELD(iSavedCartID1),
      DWORD_FIELD(iSavedCartID2),      DWORD_FIELD(iCart1AlignRequired), DWORD_FIELD(iCart2AlignRequired),
  };
  return dump("(LPINKINFO)\n", record, kFields);
}

std::string toLogText(const ALIGNINFO* record) {
  using Record = ALIGNINFO;
  static constexpr Field kFields[] = {
      DWORD_FIELD(iAlignmentType), DWORD_FIELD(iAlign1),  DWORD_FIELD(iAlign2),  DWORD_FIELD(iAlign3),
      DWORD_FIELD(iAlign4),        DWORD_FIELD(iAlign5),  DWORD_FIELD(iAlign6),  DWORD_FIELD(iAlign7),
      DWORD_FIELD(iAlign8),        DWORD_FIELD(iAlign9),  DWORD_FIELD(iAlign10), DWORD_FIELD(iAlign11),
      DWORD_FIELD(iAlign12),       DWORD_FIELD(iAlign13), DWORD_FIELD(iAlign14), DWORD_FIELD(iAlign15),
      DWORD_FIELD(iAlign16),       DWORD_FIELD(iAlign17),
  };
  return dump("(LPALIGNINFO)\n", record, kFields);
}

std::string toLogText(const STATUSINFO* record) {
  // A missing STATUSINFO is a single line, unlike the records with a table.
  if (!record) return "(LPSTATUSINFO)NULL\n";
  // An absent error stands as null bytes and a count of 0, which the version for bytes writes as
  // NULL.
  const STATUSERROR alert = record->lpStatusError ? *record->lpStatusError : STATUSERROR{};
  // The parts bring their own headings and one tab for each field, so the lines of ink and
  // alignment are not indented deeper than those of the status.
  return "(LPSTATUSINFO)\n\tiStatus" + toLogText(record->iStatus) +  //
         "\tlpStatusError->lpAlertStatusBytes" +
         toLogText(alert.lpAlertStatusBytes, alert.iAlertStatusCount) +  //
         "\tiMedia" + toLogText(record->iMedia) +                        //
         "\tiMedia2" + toLogText(record->iMedia2) +                      //
         "\tlpInk" + toLogText(record->lpInk) +                          //
         "\tlpAlign" + toLogText(record->lpAlign);
}

std::string toLogText(const PORTINFO* record) {
  using Record = PORTINFO;
  // TEXT_FIELD takes the length by hand for the label "SerialNumber[32]". It also limits the
  // reading, so it must match the array in the struct.
  static constexpr Field kFields[] = {DWORD_FIELD(iPortType), DWORD_FIELD(iBidiLevel),
                                      TEXT_FIELD(SerialNumber, 32), DWORD_FIELD(iRes)};
  return dump("(LPPORTINFO)\n", record, kFields);
}

std::string toLogText(const LCDEVMODE* record) {
  using Record = LCDEVMODE;
  // FIELD with kText gives the name a label without a length and takes the limit from the array.
  // dmPaperCategory alone is written in hex.
  static constexpr Field kFields[] = {
      FIELD(kText, dmPrinterFriendlyName),
      DWORD_FIELD(dmReturnState),
      DWORD_FIELD(dmOrientation),
      DWORD_FIELD(dmPageOrder),
      DWORD_FIELD(dmPaperSize),
      DWORD_FIELD(dmCustomPaperLength),
      DWORD_FIELD(dmCustomPaperWidth),
      DWORD_FIELD(dmCustomPaperUnits),
      DWORD_FIELD(dmCopies),
      DWORD_FIELD(dmDefaultSource),
      DWORD_FIELD(dmPrintQuality),
      DWORD_FIELD(dmColor),
      DWORD_FIELD(dmDuplex),
      DWORD_FIELD(dmCollate),
      FIELD(kHex, dmPaperCategory),
      DWORD_FIELD(dmMediaType),
      DWORD_FIELD(dmPrintInstructionSheet),
      DWORD_FIELD(dmColorMode),
      DWORD_FIELD(dmHalftoning),
      DWORD_FIELD(dmMirror),
      DWORD_FIELD(dmJFOption),
      DWORD_FIELD(dmAutoMedia),
      DWORD_FIELD(dmMediaType1),
      DWORD_FIELD(dmMediaType2),
      DWORD_FIELD(dmUpdateMediaType2),
      DWORD_FIELD(dmRegion),
      DWORD_FIELD(dmPosterRows),
      DWORD_FIELD(dmPosterColumns),
      DWORD_FIELD(dmPosterCropMarks),
      DWORD_FIELD(dmPosterOverlap),
      DWORD_FIELD(dmNupPages),
      DWORD_FIELD(dmNupPageBorders),
      DWORD_FIELD(dmBookletSheetsPerBundle),
      DWORD_FIELD(dmBookletUnscaledPaperSize),
      DWORD_FIELD(dmBookletScaledPaperSize),
      DWORD_FIELD(dmBookletBookScaled),
      DWORD_FIELD(dmBookletFoldMarks),
      DWORD_FIELD(dmWebSmoothing),
      DWORD_FIELD(dmFitToPaperSize),
      DWORD_FIELD(dmSequenceBeginRight),
      DWORD_FIELD(dmSequenceBeginBottom),
      DWORD_FIELD(dmSequenceVertical),
      DWORD_FIELD(dmSaveCollate),
      DWORD_FIELD(dmSavePageOrder),
      DWORD_FIELD(dmSaveCopies),
      DWORD_FIELD(dmSavePrintQuality),
      DWORD_FIELD(dmSaveOrientation),
      DWORD_FIELD(dmSaveMediaType),
      DWORD_FIELD(dmSavePaperSize1),
      DWORD_FIELD(dmAutoImageSharpening),
      DWORD_FIELD(dmManualImageSharpeningValue),
      DWORD_FIELD(dmClaimPrintMode),
  };
  return dump("(LPLCDEVMODE)\n", record, kFields);
}

std::string toLogText(const UPDPROXYINFO* record) {
  if (!record) return "(LPUPDPROXYINFO)NULL\n";
  // A null proxy is written as "(char)NULL", and the port still follows.
  return "(LPUPDPROXYINFO)\n\tlpProxy" + toLogText(record->lpProxy) + "\tiPort" + toLogText(record->iPort);
}

std::string toLogText(const SUBNETINFO* record) {
  using Record = SUBNETINFO;
  static constexpr Field kFields[] = {TEXT_FIELD(Subnet, 16)};
  return dump("(LPSUBNETINFO)\n", record, kFields);
}

std::string toLogText(const PRINTERPORTINFO* record) {
  using Record = PRINTERPORTINFO;
  static constexpr Field kFields[] = {TEXT_FIELD(PortName, 32),       TEXT_FIELD(IPAddress, 16),
                                      TEXT_FIELD(Model, 32),          TEXT_FIELD(MACAddress, 32),
                                      FIELD(kInt, Printer_installed), FIELD(kInt, Printer_configured)};
  return dump("(LPPRINTERPORTINFO)\n", record, kFields);
}

}  // namespace kiv
