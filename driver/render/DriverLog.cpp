/*
 * Reads the log's threshold from the registry and appends single lines, each with the local time,
 * to a file that is opened anew for every line.
 */
#include "driver/render/DriverLog.h"

#include <cstdio>

#include "driver/settings/DriverFiles.h"
#include "driver/settings/PrinterKey.h"
#include "framework/base/Exception.h"
#include "framework/base/Handle.h"

namespace kiv {

void DriverLog::readThreshold() {
  threshold_ = PrinterKey("SOFTWARE\\Quenlor").getNumber("DriverLog");
}

void DriverLog::write(const std::string& text) noexcept {
  guard([&] {
    // Taken first and put back at the end, because the calls between change it and logging must
    // not disturb a caller that still wants its own error.
    const DWORD error = GetLastError();
    SYSTEMTIME now;
    GetLocalTime(&now);
    char line[260];  // a longer one loses its end, the line feed too
    std::snprintf(line, sizeof line, "dr - %02d:%02d:%02d:%02d - %s\n", now.wHour, now.wMinute, now.wSecond,
                  now.wMilliseconds, text.c_str());
    const Handle file(CreateFileA(("c:\\" + DriverFiles::own().prefix + "print.log").c_str(),
                                  GENERIC_READ | GENERIC_WRITE, FILE_SHARE_WRITE, nullptr, OPEN_ALWAYS,
                                  FILE_ATTRIBUTE_NORMAL, nullptr));
    if (file) {
      DWORD written;
      // OPEN_ALWAYS leaves the position at the start, where old lines would be overwritten.
      SetFilePointer(file.get(), 0, nullptr, FILE_END);
      WriteFile(file.get(), line, static_cast<DWORD>(std::string_view(line).size()), &written, nullptr);
    }
    SetLastError(error);
  });
}

}  // namespace kiv
