/*
 * Each table takes a macro and applies it to its rows, so one list can yield an enum here and a
 * set of names elsewhere, and the two can't drift apart. The tables share numbers: -5 is
 * SCANCORE_NOTENOUGHMEMORY after a scan but SCANCORE_ERROR_SENDINGTOPRINTER after a send. Whoever
 * passes a bare code on must therefore also pass on which table it belongs to.
 */
#pragma once
// What the functions of the scan core answer when something went wrong. A code means one thing after a scan and another
// one after a send.

namespace kiv {

#define SCAN_RESULTS(ROW)                   \
  ROW(SCANCORE_DIB_ERROR, -1)               \
  ROW(SCANCORE_BANDHEIGHT_ERROR, -2)        \
  ROW(SCANCORE_NOFILENAME, -3)              \
  ROW(SCANCORE_INVALID_ARGUMENT_PASSED, -4) \
  ROW(SCANCORE_NOTENOUGHMEMORY, -5)         \
  ROW(SCANCORE_NOTLOCKED, -6)               \
  ROW(SCANCORE_NOT_IMPLEMENTED, -7)         \
  ROW(SCANCORE_NO_DRS, -8)                  \
  ROW(SCANCORE_NO_IPTK, -9)                 \
  ROW(SCANCORE_NO_DDS, -10)                 \
  ROW(SCANCORE_LAMP_WARMING, -11)           \
  ROW(SCANCORE_POWER_OFF, -12)              \
  ROW(SCANCORE_SCAN_STOPPED, -13)           \
  ROW(SCANCORE_PARAM_IN_USE, -14)           \
  ROW(SCANNER_STATUS_PAPER_JAM_IN_ADF, 256)

// "SCANCROE" is how people know it.
#define SEND_RESULTS(ROW)                       \
  ROW(SCANCORE_ERROR_MEMORYALLOC, -1)           \
  ROW(SCANCORE_ERROR_SENDINGTOPRINTER, -5)      \
  ROW(SCANCORE_ERROR_SENDINGTOEMAIL, -6)        \
  ROW(SCANCORE_ERROR_SENDINGTOCLIPBOARD, -7)    \
  ROW(SCANCORE_ERROR_SENDINGTOFAX, -8)          \
  ROW(SCANCORE_ERROR_SENDINGTOWALLPAPER, -9)    \
  ROW(SCANCORE_ERROR_SENDINGTOFILE, -10)        \
  ROW(SCANCORE_ERROR_SENDINGTOAPPLICATION, -11) \
  ROW(SCANCORE_ERROR_INFASTPATHBANDING, -12)    \
  ROW(SCANCORE_ERROR_INDIB, -13)                \
  ROW(ERROR_CAN_NOT_SCAN, -14)                  \
  ROW(SCANCROE_ERROR_FASTPATHBANDING, -15)      \
  ROW(SCANCORE_SCAN_CANCEL, -16)                \
  ROW(SCANCORE_IMAGESIZE_BIG4GB, -20)           \
  ROW(SCANCORE_IMAGESIZE_VMNOTENOUGH, -21)      \
  ROW(SCANCORE_IMAGESIZE_DISKNOTENOUGH, -22)    \
  ROW(SCANCORE_IMAGESIZE_GMNOTENOUGH, -23)

// ROW(SCANCORE_NO_DRS, -8) becomes SCANCORE_NO_DRS = -8, and the comma after the last one is
// allowed in an enum.
#define SCAN_RESULT(name, code) name = code,
enum ScanResult : int { SCAN_RESULTS(SCAN_RESULT) };
// Both enums are unscoped, so a name may stand in one table only, though a number may stand in
// both.
enum SendResult : int { SEND_RESULTS(SCAN_RESULT) };
#undef SCAN_RESULT

}  // namespace kiv
