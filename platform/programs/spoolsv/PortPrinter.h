#pragma once
#include <string>

#include "platform/programs/spoolsv/JobList.h"
#include "platform/programs/spoolsv/MonitorList.h"
#include "platform/spooler/PrintKey.h"

namespace platform {

/// Prints what is for one port, one document at a time. It has a thread of its own and runs as long as the spooler.
///
///   turn = open the port unless it is, StartDocPort, WritePort..., EndDocPort
///
/// A turn that does not work out ends with the document in the queue again, after a rest; so does one in which nothing
/// was taken until the printer got another port. The monitor's marks alone say that a document is through. For a
/// printer that another computer shares, a turn is a HandOver; and what a printer does not understand as it is, comes
/// from a PrintProcess.
class PortPrinter {
public:
  PortPrinter(std::string port, JobList& jobs, MonitorList& monitors)
      : port_(std::move(port)), jobs_(jobs), monitors_(monitors) {}

  void run();

private:
  void takeTurn(const JobRecord& job);
  /// Answers a code.
  DWORD open(const PrinterSettings& printer);
  DWORD startDocument(const JobRecord& job);
  /// False when the printer has lost what it had of the document.
  bool writeDocument(const JobRecord& job);
  /// The same for one that a print processor makes ready, from its start on. Answers what keeps it from starting.
  DWORD process(const JobRecord& job);
  DWORD writeMade(const JobRecord& job, std::string_view bytes);
  bool needsProcessor(const JobRecord& job, const PrinterSettings& printer);
  /// One call of the monitor; answers how much it has taken.
  DWORD write(const JobRecord& job, const void* data, size_t size);
  void restBehind(const JobRecord& job, bool hasTakenAll, bool hasTakenAny);
  bool hasMoved(const JobRecord& job) const;
  void endDocument(const JobRecord& job, bool isLost);
  void close();
  void closeIfRemoved();

  const std::string port_;
  JobList& jobs_;
  MonitorList& monitors_;

  // The port stays open between documents, until another monitor is to print on it or its own is removed.
  MonitorList::Monitor monitor_;      // whose functions are called
  MonitorList::Monitor portMonitor_;  // behind it, when that is a language monitor
  std::string openedWith_;            // the name of the language monitor
  HANDLE handle_ = nullptr;
  DWORD trouble_ = ERROR_SUCCESS;  // of the monitor's last call for this document
  bool hasTaken_ = false;          // a part of it
};

}  // namespace platform
