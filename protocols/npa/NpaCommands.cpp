#include "protocols/npa/NpaCommands.h"

#include <algorithm>

#include "framework/log/Logger.h"
#include "protocols/bytes/ByteReader.h"

namespace kiv {
namespace {

// What a command's own operations fill in is 0 here.
constexpr unsigned char kStartJob[] = {0xA5, 0, 6, 0x50, 0x05, 0, 0, 0, 0};
constexpr unsigned char kEndJob[] = {0xA5, 0, 6, 0x50, 0x05, 1, 0, 0, 0};
constexpr unsigned char kNamePrintJob[] = {0xA5, 0, 6, 0x50, 0xE0, 0x02, 0, 0, 0};
constexpr unsigned char kSetLastDate[] = {0xA5, 0, 13, 0x50, 0xE0, 0x84, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0};
constexpr unsigned char kGetCache[] = {0xA5, 0, 5, 0x50, 0xE0, 0x81, 0, 0xFF};
constexpr unsigned char kDcSummary[] = {0xA5, 0, 3, 0x50, 0x01, 0};

// The 15 bytes behind the header are the key that the printers' firmware waits for.
constexpr unsigned char kStartNpaMode[] = {0xA5, 0,   16,  0x80, 'N', 'P', 'A', ' ', 'M', 'O',
                                           'D',  'E', ' ', 'E',  'N', 'A', 'B', 'L', 'E'};
static_assert(sizeof kStartNpaMode == 19);

// More would not fit into a packet's length field.
constexpr size_t kLongestJobText = 0xFFFF - 7;

}  // namespace

StartJobCommand::StartJobCommand() : NpaCommand(kStartJob, sizeof kStartJob) {}
EndJobCommand::EndJobCommand() : NpaCommand(kEndJob, sizeof kEndJob) {}
NamePrintJobCommand::NamePrintJobCommand() : NpaCommand(kNamePrintJob, sizeof kNamePrintJob) {}
SetLastDateCommand::SetLastDateCommand() : NpaCommand(kSetLastDate, sizeof kSetLastDate) {}
GetCacheCommand::GetCacheCommand() : NpaCommand(kGetCache, sizeof kGetCache) {}
DcSummaryCommand::DcSummaryCommand() : NpaCommand(kDcSummary, sizeof kDcSummary) {}
StartNpaModeCommand::StartNpaModeCommand() : NpaCommand(kStartNpaMode, sizeof kStartNpaMode) {}

bool StartJobCommand::getPrinterJobId(const Data& reply, int& id) const {
  if (!isResponse(reply)) return false;
  if (NpaCommand(reply).isRejected()) {
    id = 0;
    return false;
  }
  if (reply.size() < 9) return false;
  id = ByteReader(reply).big16(7);
  return true;
}

void NamePrintJobCommand::setJobInfo(const JobInfo& info) {
  TraceScope trace(category::kShared, [] { return "NamePrintJobCommand::setJobInfo()) "; });
  std::string text = "HT:" + info.host + ";UR:" + info.user + ";" + info.extra + "JN:" + info.job +
                     ";QU:" + info.queue + ";AN:" + info.account + ";";
  text.resize(std::min(text.size(), kLongestJobText));
  int length = static_cast<int>(text.size());
  setNumber(1, length + 7);
  setNumber(6, info.printerJobId);
  data().data()[8] = static_cast<unsigned char>(length + 1);  // a long text shows its true length above only
  data().append(reinterpret_cast<const unsigned char*>(text.c_str()), text.size() + 1);
}

void SetLastDateCommand::setHostId(const unsigned char* id) {
  std::copy_n(id, 6, data().data() + 10);
}

bool GetCacheCommand::isResponse(const Data& reply) const {
  return reply.size() >= 10 && NpaCommand::isResponse(reply);
}

bool DcSummaryCommand::getMaxPacketSize(const Data& reply, int& size) const {
  TraceScope trace(category::kServer, [] { return "DcSummaryCommand::getMaxPacketSize"; });
  if (!isResponse(reply) || reply.size() < 31) return false;
  size = ByteReader(reply).big16(29);
  trace.log([&] { return StringBuilder(" maxPacketSize=") << size; });
  return true;
}

bool DcSummaryCommand::getNpaVersions(const Data& reply, unsigned char* versions) const {
  TraceScope trace(category::kServer, [] { return "DcSummaryCommand::getNpaVersions"; });
  if (!isResponse(reply) || reply.size() < 9) return false;
  for (int i = 0; i < 3; ++i) {
    versions[i] = ByteReader(reply).byte(6 + i);
    log(category::kServer, kLogDetail, [&] { return StringBuilder("revisionLevel=") << versions[i]; });
  }
  return true;
}

// From 39 on there are texts, each behind its length; the serial number is the third, and ends at a NUL.
bool DcSummaryCommand::getSerialNumber(const Data& reply, std::string& serialNumber) const {
  TraceScope trace(category::kServer, [] { return "DcSummaryCommnad::getSerialNumber"; });
  if (!isResponse(reply)) return false;
  ByteReader bytes(reply);
  size_t at = 39;
  for (int skipped = 0; skipped < 2; ++skipped) at += 1 + bytes.byte(at);
  if (++at >= bytes.size()) return false;
  std::string_view text = bytes.part(at, bytes.size());
  serialNumber = text.substr(0, text.find('\0'));
  return true;
}

}  // namespace kiv
