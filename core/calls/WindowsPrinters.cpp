#include "core/calls/WindowsPrinters.h"

#include <windows.h>
#include <winspool.h>

#include <algorithm>

#include "framework/base/Lowercase.h"

namespace kiv {

int listWindowsPrinters(std::vector<WindowsPrinter>& printers) {
  DWORD size = 0, count = 0;
  EnumPrintersA(PRINTER_ENUM_LOCAL, nullptr, 2, nullptr, 0, &size, &count);
  std::vector<BYTE> buffer(size);
  if (!EnumPrintersA(PRINTER_ENUM_LOCAL, nullptr, 2, buffer.data(), size, &size, &count))
    return GetLastError();
  auto text = [](const char* value) { return std::string(value ? value : ""); };
  auto* records = reinterpret_cast<const PRINTER_INFO_2A*>(buffer.data());
  for (DWORD i = 0; i < count; ++i)
    printers.push_back(
        {text(records[i].pPrinterName), text(records[i].pShareName), text(records[i].pPortName)});
  return ERROR_SUCCESS;
}

std::string findPort(const std::string& name) {
  size_t separator = name.starts_with("\\\\") ? name.find('\\', 2) : name.npos;
  std::string share = separator == name.npos ? "" : toLower(name.substr(separator + 1));
  if (share.empty()) return name;
  std::vector<WindowsPrinter> printers;
  listWindowsPrinters(printers);
  auto found = std::ranges::find_if(printers, [&](auto& printer) { return toLower(printer.share) == share; });
  return found == printers.end() ? name : found->port;
}

}  // namespace kiv
