#include "driver/settings/PrinterData.h"

#include <winspool.h>

namespace kiv {

std::string PrinterData::text() const {
  return type == REG_SZ ? bytes.substr(0, bytes.find('\0')) : "";
}

std::optional<PrinterData> readPrinterData(HANDLE printer, const char* name) {
  PrinterData data{};
  DWORD size = 0, code;
  do {  // it may have grown since it was asked
    data.bytes.resize(size);
    code = GetPrinterDataA(printer, const_cast<LPSTR>(name), &data.type,
                           reinterpret_cast<BYTE*>(data.bytes.data()), size, &size);
  } while (code == ERROR_MORE_DATA && size > data.bytes.size());
  if (code != ERROR_SUCCESS) return {};
  data.bytes.resize(size);
  return data;
}

}  // namespace kiv
