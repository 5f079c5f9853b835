#include <cstring>
#include <utility>

#include "platform/include/winspool.h"
#include "platform/laws/LastError.h"
#include "platform/spooler/PrintKey.h"

using namespace platform;

namespace {

struct Printer {
  std::string name, share, port;

  size_t size() const { return sizeof(PRINTER_INFO_2A) + name.size() + share.size() + port.size() + 3; }
};

Printer printerOf(const std::string& name) {
  PrintKey key("Printers\\" + name);
  return {name, key.text("Share Name"), key.text("Port")};
}

}  // namespace

BOOL WINAPI EnumPrintersA(DWORD flags, LPSTR, DWORD level, LPBYTE buffer, DWORD size, LPDWORD needed,
                          LPDWORD returned) {
  if (!needed || !returned) return fail(ERROR_INVALID_PARAMETER);
  *needed = *returned = 0;
  if (flags != PRINTER_ENUM_LOCAL) return fail(ERROR_INVALID_FLAGS);
  if (level != 2) return fail(ERROR_INVALID_LEVEL);

  std::vector<Printer> printers;
  for (auto& name : PrintKey("Printers").keys())
    *needed += static_cast<DWORD>(printers.emplace_back(printerOf(name)).size());
  if (size < *needed || (*needed && !buffer)) return fail(ERROR_INSUFFICIENT_BUFFER);

  auto* record = reinterpret_cast<PRINTER_INFO_2A*>(buffer);
  auto* place = reinterpret_cast<char*>(record + printers.size());
  auto put = [&](const std::string& text) {
    std::memcpy(place, text.c_str(), text.size() + 1);
    return std::exchange(place, place + text.size() + 1);
  };
  for (auto& printer : printers) {
    *record = {};
    record->pPrinterName = put(printer.name);
    record->pShareName = put(printer.share);
    record->pPortName = put(printer.port);
    ++record;
  }
  *returned = static_cast<DWORD>(printers.size());
  return TRUE;
}
