#pragma once
#include <windows.h>

#include <string>
#include <vector>

namespace kiv {

/// A printer as the spooler knows it.
struct SpoolerPrinter {
  std::string name, port, driver;

  /// "Office" of "\\PC\Office".
  std::string lastName() const { return name.substr(name.rfind('\\') + 1); }
};
std::vector<SpoolerPrinter> listPrinters();

/// The documents that wait for a printer. Nobody waits for the printer here. Each operation answers 0 or a Win32 code,
/// ERROR_NOT_FOUND when there is no such document.
class PrinterQueue {
public:
  explicit PrinterQueue(std::string printer);
  ~PrinterQueue();
  PrinterQueue(const PrinterQueue&) = delete;
  PrinterQueue& operator=(const PrinterQueue&) = delete;
  HANDLE handle() const { return printer_; }

  /// These bytes as they are.
  int print(std::string name, std::string bytes) const;
  /// The document that is being printed.
  int cancel() const;
  /// Lets the first document go on that somebody has paused.
  int resume() const;

  /// Of the document that is being printed. One that stands still is one of which the spooler says why.
  enum class Progress { kNone, kMoves, kStandsStill };
  Progress getProgress() const;

private:
  struct Job {
    DWORD id, status;
    bool standsStill;
  };
  int list(std::vector<Job>& jobs) const;
  int control(bool (*isMeant)(DWORD status), DWORD command) const;

  HANDLE printer_ = nullptr;
  int code_ = ERROR_SUCCESS;  // why there is none
};

}  // namespace kiv
