#include "ui/driver/OpenPrinter.h"

#include <winspool.h>

#include "framework/base/Exception.h"
#include "framework/base/StringBuilder.h"
#include "ui/driver/StringLibrary.h"
#include "ui/driver/strings/resource.h"

namespace kiv {

OpenPrinter::OpenPrinter(LPWSTR name) {
  PRINTER_DEFAULTSW defaults{nullptr, nullptr, PRINTER_ALL_ACCESS};
  if (!OpenPrinterW(name, &printer_, &defaults))
    throw Win32Exception("OpenPrinter::OpenPrinter()", ERROR_INVALID_PARAMETER, SourcePlace::here());
}

OpenPrinter::~OpenPrinter() {
  ClosePrinter(printer_);
}

bool mayWritePrinterData(HANDLE printer) {
  std::string name = StringLibrary::getText(IDS_PERMISSION_VALUE);
  DWORD value = 1;
  return SetPrinterDataA(printer, name.data(), REG_DWORD, reinterpret_cast<LPBYTE>(&value), sizeof value) ==
         ERROR_SUCCESS;
}

}  // namespace kiv
