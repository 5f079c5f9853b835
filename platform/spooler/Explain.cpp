#include "platform/spooler/Spooler.h"

namespace platform {
namespace {

std::string sentence(DWORD code) {
  char text[256];
  DWORD size = FormatMessageA(FORMAT_MESSAGE_FROM_SYSTEM, nullptr, code, 0, text, sizeof text, nullptr);
  std::string whole(text, size);
  return size ? whole.substr(0, whole.find_first_of(".\r\n")) : "error " + std::to_string(code);
}

/// What a monitor's code says about the printer; the system's own sentence would speak of buffers and handles.
std::string explainCode(DWORD trouble) {
  switch (trouble) {
    case kPrinterIsAway:
    case ERROR_INVALID_HANDLE:
      return "The printer is away: is it plugged in and switched on?";
    case ERROR_GEN_FAILURE:  // on the network, like the next three: monitors do not look there all the time
    case ERROR_WRITE_FAULT:
    case WSAECONNRESET:
    case WSAENOTCONN:
      return "The printer is away: is it plugged in and switched on? Then it goes on within two minutes";
    case ERROR_ADDRESS_ALREADY_ASSOCIATED:
      return "Another printer has its address: if it is the new one, add it and print there; if not, switch "
             "this one on";
    case kPrinterDeleted:
      return "Its printer was deleted: add it again, or cancel the document";
    case kBehindAPausedOne:
      return "Waits behind a paused document";
    case kStandsStill:
      return "Waiting for the printer: is it busy, out of paper or its cover open?";
    case ERROR_NOT_READY:
      return sentence(trouble) + ": is it plugged in and switched on, and has it paper?";
    case ERROR_BAD_COMMAND:
      return "The printer refuses the document";
    case ERROR_ACCESS_DENIED:  // perhaps the same one, of a spooler that was killed while there was no paper
    case ERROR_BUSY:  // on the network, one that had no paper before the document came says no more either
      return "The printer is busy with another document, or out of paper";
    case ERROR_INSUFFICIENT_BUFFER:
    case ERROR_IO_PENDING:
    case ERROR_TIMEOUT:
      return "The printer takes no data: is it out of paper, or its cable pulled?";
    default:
      return sentence(trouble);
  }
}

std::string explainFailure(DWORD code) {
  return code == kProcessorHasDied ? "its print processor has ended in the middle" : sentence(code);
}

}  // namespace

std::string explain(const JobRecord& job) {
  if (job.state == JobState::kError && job.trouble)
    return "it cannot be made ready for the printer (" + explainFailure(job.trouble) +
           "); restart or cancel it";
  if (job.state == JobState::kError)
    return "not marked as printed: look in the tray, then restart or cancel it";
  if (job.state == JobState::kSent && job.trouble == kEndNotHeard)
    return "the printer has it all, but its end was not heard";
  return job.trouble ? explainCode(job.trouble) : "";
}

}  // namespace platform
