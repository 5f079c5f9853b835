#pragma once
// What events mean: the numbers that come with the callbacks of Callbacks.h. Whoever shows how a printer or a scanner
// is goes by them.

#include <windows.h>

namespace kiv {

/// A notification's category says what its ids mean. Those of a button panel are the panel's own.
enum NotificationCategory : DWORD {
  PRINTER_NOTIFICATIONS = 1,
  PANEL_NOTIFICATIONS = 2,
  SCANNER_PERFORMANCE_NOTIFICATIONS = 3,
};

/// How a printer's jobs go. It tells whoever has registered, whatever category that was for.
enum PrinterNotification : DWORD {
  PRINTER_PRINTING_AND_OKAY = 1,  // the first three are also the codes of the printer's states
  PRINTER_PRINTING_AND_ERROR = 2,
  PRINTER_IDLE_AND_OKAY = 3,
  NOTIFICATION_START_JOB_REQUESTED = 4,
  NOTIFICATION_FIRST_WRITE = 5,
  NOTIFICATION_END_JOB_REQUESTED = 6,
  NOTIFICATION_JOB_CANCELED = 7,
  NOTIFICATION_TRUE_END_OF_JOB = 8,  // with the low 16 bits of the spooler's job id, low byte first
};

/// How far a scan is, for whoever measures it. Only while "CpdScanPerformanceNotifications" is set.
enum PerformanceNotification : DWORD { SCAN_STARTED = 50, SCAN_DATA_ENDED = 51, SCAN_JOB_ENDED = 53 };

/// What a Bpd scanner sends: the bits of a client's mask, of which each callback has one.
enum ScanDataKind : DWORD {
  SCAN_DATA = 0x1000,
  SCAN_JOB_EVENT = 0x2000,  // such as "Job.End"
  SCAN_EVENT = 0x4000,      // such as "Lamp.Warming"
};

/// Which alerts a client wants: any bits of these groups. Each group is one more command by which the printer is told
/// to send them, so a mask asks for no more than somebody reads.
enum PrinterAlerts : DWORD {
  ALERTS_DEVICE_STATUS = 0x3FF,
  ALERTS_EXTENSION = 0x7FC00,
  ALERTS_PANEL = 0x80000,
  ALERTS_PRINTER_INKJET = 0x100000,  // ink, paper, covers: what status windows live by
  ALERTS_EXTENDED = 0x3E00000,       // in the host's language
};

}  // namespace kiv
