#pragma once
#include <afxwin.h>

#include <optional>

#include "ui/status/centre/PrinterRecords.h"

namespace kiv {

// What the records say, in words.

enum StatusKind { kReady, kWorking, kNeedsYou, kSilent, kAsked, kReplaced };
StatusKind getStatusKind(const PrinterRecords& printer);

/// "Ready", "Printing" ...
CString getStatusText(const PrinterRecords& printer);
/// What the printer needs, or may need when it does not answer; empty when it needs nobody.
CString getDetailText(const PrinterRecords& printer);
/// What the printer's own bytes say. It may say nothing that we know: then people are to look at it.
CString GetAlertText(const STATUSERROR& alert);

/// The paper in its trays, in two lines; one of them is empty when there is one tray. What is missing stays as it was.
struct PaperTexts {
  std::optional<CString> upper, lower;
};
PaperTexts getPaperTexts(const PrinterRecords& printer, bool isBidirectional);

/// "(USB)", for the titles of wizards.
CString getPortText(DWORD type);

}  // namespace kiv
