#include "ui/status/centre/PrinterRecords.h"

namespace kiv {

void PrinterRecords::CopyStatusInfo(const STATUSINFO* status) {
  if (!status) return;
  m_InfoStruct.iStatus = status->iStatus;
  m_InfoStruct.iMedia = status->iMedia;
  m_InfoStruct.iMedia2 = status->iMedia2;
  if (status->lpInk) ink = *status->lpInk;
  if (status->lpAlign) align = *status->lpAlign;
  alert = status->lpStatusError ? *status->lpStatusError : STATUSERROR{};
}

void PrinterRecords::CopyPortInfo(const PORTINFO* given) {
  if (!given) return;
  port = *given;
  port.SerialNumber[sizeof port.SerialNumber - 1] = '\0';
}

}  // namespace kiv
