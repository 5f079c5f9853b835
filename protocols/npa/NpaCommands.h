#pragma once
// The commands that the system itself sends to a printer.

#include <string>

#include "protocols/npa/NpaCommand.h"

namespace kiv {

/// Asks for a job id of the printer's own.
class StartJobCommand : public NpaCommand {
public:
  StartJobCommand();
  /// False when the reply does not answer this command, and with id 0 when the printer refuses the job.
  bool getPrinterJobId(const Data& reply, int& id) const;
};

class EndJobCommand : public NpaCommand {
public:
  EndJobCommand();
  void setPrinterJobId(int id) { setNumber(7, id); }
};

/// Tells the printer what to show of a job and whom to charge for it.
class NamePrintJobCommand : public NpaCommand {
public:
  struct JobInfo {
    int printerJobId = 0;
    std::string host{};
    std::string job{};
    std::string user{};
    std::string queue{};
    std::string account{};
    std::string extra{};  // goes in as it is, with its own label and separator
  };

  NamePrintJobCommand();
  /// Once for each command.
  void setJobInfo(const JobInfo& info);
};

class SetLastDateCommand : public NpaCommand {
public:
  SetLastDateCommand();
  /// Whole days since 1 January 2002.
  void setDate(int day) { setNumber(8, day); }
  /// Six bytes that tell this computer from others.
  void setHostId(const unsigned char* id);
};

class GetCacheCommand : public NpaCommand {
public:
  GetCacheCommand();
  bool isResponse(const Data& reply) const override;
};

/// Asks for the limits of the printer's NPA.
class DcSummaryCommand : public NpaCommand {
public:
  DcSummaryCommand();
  // All answer false, and leave the rest alone, when the reply does not answer this command or ends before.
  bool getMaxPacketSize(const Data& reply, int& size) const;
  /// Fills three bytes.
  bool getNpaVersions(const Data& reply, unsigned char* versions) const;
  bool getSerialNumber(const Data& reply, std::string& serialNumber) const;
};

/// Makes a printer listen to NPA packets.
class StartNpaModeCommand : public NpaCommand {
public:
  StartNpaModeCommand();
};

}  // namespace kiv
