#pragma once
#include <winspool.h>

#include <string>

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

  /// Says that the document was sent, that its last page is out, or that it has to begin again. False with the last
  /// error.
  bool mark(DWORD spoolerJobId, DWORD command) {
    return SetJobA(printer_, spoolerJobId, 0, nullptr, command);
  }

private:
  HANDLE printer_ = nullptr;
};

}  // namespace kiv
