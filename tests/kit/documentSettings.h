#pragma once
// For programs that know the driver of the printer Office.

#include <winddiui.h>
#include <windows.h>
#include <winspool.h>

#include "driver/settings/DriverDevMode.h"

namespace kiv {

/// The settings that its next device context begins with, for a program with such wishes.
inline DriverDevMode getOwnSettings(DEVMODEW* wishes = nullptr) {
  DriverDevMode own{};
  HANDLE printer;
  char16_t name[] = u"Office";
  if (!OpenPrinterW(name, &printer, nullptr)) return own;
  DOCEVENT_CREATEDCPRE input{nullptr, name, wishes, FALSE};
  DEVMODEW* settings = nullptr;
  DocumentEvent(printer, nullptr, DOCUMENTEVENT_CREATEDCPRE, sizeof input, &input, sizeof settings,
                &settings);
  if (settings) {
    own = reinterpret_cast<const DriverDevMode&>(*settings);
    DocumentEvent(printer, nullptr, DOCUMENTEVENT_CREATEDCPOST, sizeof settings, &settings, 0, nullptr);
  }
  ClosePrinter(printer);
  return own;
}

}  // namespace kiv
