#pragma once
#include "monitor/Ports.h"

namespace kiv {

/// One document from its start to its end, on a port of our own. The device is not asked before the first write, so a
/// printer that cannot be reached is tried again while the spooler goes on writing.
///
///   start    the spooler's record of the job is read
///   write    the first one opens the device and starts the job there
///   end      ends the job, and says whether the spooler may count the document as printed
///
/// Operations answer what the spooler gets: FALSE with the last error.
class PrintMonitor {
public:
  /// `handle` becomes the device's.
  static BOOL openPort(const std::string& name, HANDLE* handle);
  static BOOL startDocPort(PortInformation& port, DWORD spoolerJobId, HANDLE printer);
  static BOOL writePort(PortInformation& port, LPBYTE data, DWORD size, LPDWORD written);

  /// What the spooler is to be told about a document that has ended.
  enum class Outcome {
    kUnknown,  // it stays in the queue, in error: a person decides
    kPrinted,
    kWaits,      // sent; TrueEndOfJob tells the rest
    kCancelled,  // by another program
    kLost,       // not delivered: it has to begin again
    kHostLost,   // the same, and the printer has no part in that
  };
  static Outcome endDocPort(const Ports::Port& port, const PortInformation::Job& job);

private:
  static int callStartJob(PortInformation& port);
};

}  // namespace kiv
