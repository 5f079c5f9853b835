#pragma once
#include <winspool.h>

#include <string>

#include "framework/Logger.h"

namespace kiv {

/// A printer of the spooler's, opened to tell what became of its documents.
class SpoolerQueue {
public:
  explicit SpoolerQueue(std::u16string name) {
    PRINTER_DEFAULTSW use = {nullptr, nullptr, PRINTER_ACCESS_USE};
    if (!OpenPrinterW(name.data(), &printer_, &use)) printer_ = nullptr;
  }
  ~SpoolerQueue() {
    if (printer_) ClosePrinter(printer_);
  }
  SpoolerQueue(const SpoolerQueue&) = delete;
  SpoolerQueue& operator=(const SpoolerQueue&) = delete;

  explicit operator bool() const { return printer_ != nullptr; }

  /// Says that the document was sent, or that its last page is out. `who` is for the log.
  bool mark(DWORD spoolerJobId, DWORD command, const char* who) {
    const char* name = command == JOB_CONTROL_SENT_TO_PRINTER ? "SENT_TO_PRINTER" : "LAST_PAGE_EJECTED";
    bool succeeded = SetJobA(printer_, spoolerJobId, 0, nullptr, command);
    DWORD error = GetLastError();
    log(category::kPrintMonitor, kLogDetail, [&] {
      StringBuilder text(who);
      text << " ::SetJob(" << name << ")";
      if (succeeded) return text << " was successful for jobId = " << spoolerJobId;
      return text << " for jobId = " << spoolerJobId << " failed with error= " << error;
    });
    return succeeded;
  }

private:
  HANDLE printer_ = nullptr;
};

}  // namespace kiv
