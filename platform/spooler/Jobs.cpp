/*
 * Answers programs' questions about print jobs and passes their changes on. EnumJobsA and GetJobA
 * turn a handle into a printer, fetch its jobs through ask and read JobRecords out of the answer.
 * There add fills the fields that both levels have, and the addJob for the record type adds the
 * rest; deliver comes last and gets the caller's buffer. SetJobA fetches nothing: it sends one
 * number, to the spooler or to the print desk.
 */
#include "platform/include/winspool.h"
#include "platform/spooler/OpenPrinter.h"
#include "platform/spooler/PrintLine.h"
#include "platform/spooler/Records.h"

using namespace platform;

namespace {

DWORD statusOf(const JobRecord& job) {
  constexpr DWORD kStatus[] = {0,
                               JOB_STATUS_PRINTING,
                               JOB_STATUS_COMPLETE,
                               JOB_STATUS_PRINTED,
                               JOB_STATUS_ERROR,
                               JOB_STATUS_DELETING,
                               JOB_STATUS_DELETED};
  // The state is the index. One past the end takes the last entry, JOB_STATUS_DELETED, instead of
  // reading beyond the table: with seven entries a state of 9 becomes index 6.
  DWORD status = kStatus[std::min<size_t>(static_cast<size_t>(job.state), std::size(kStatus) - 1)];
  // Nobody knows whether it was printed. But it is over, and who waits for its end need not go on.
  if (job.state == JobState::kSent && job.trouble == kEndNotHeard)
    return JOB_STATUS_COMPLETE | JOB_STATUS_DELETED;
  // Who waits is none the worse for it.
  bool isInTrouble = job.trouble && job.trouble != kStandsStill && job.trouble != kBehindAPausedOne;
  // These bits come on top of the state's own, so a held job still shows how far it has got.
  return status | (job.isHeld ? JOB_STATUS_PAUSED : 0) | (isInTrouble ? JOB_STATUS_ERROR : 0);
}

/// What both levels have.
template <class Record>
Record& add(Records<Record>& records, const JobRecord& job, DWORD position) {
  Record& record = records.add();
  record.JobId = job.id();
  record.Status = statusOf(job);
  record.Position = position;
  record.Submitted = job.submitted;
  records.text(&Record::pPrinterName, job.printer);
  records.text(&Record::pMachineName, job.machine);
  records.text(&Record::pUserName, job.user);
  records.text(&Record::pDocument, job.document);
  record.TotalPages = job.pages;
  record.PagesPrinted = job.printedPages;
  records.text(&Record::pDatatype, job.datatype);
  if (std::string reason = explain(job); !reason.empty()) records.text(&Record::pStatus, reason);
  return record;
}

void addJob(Records<JOB_INFO_1A>& records, const JobRecord& job, DWORD position) {
  add(records, job, position);
}

void addJob(Records<JOB_INFO_2A>& records, const JobRecord& job, DWORD position) {
  // The field has 32 bits. A job of 5,000,000,000 bytes is told as 4,294,967,295, not as the
  // 705,032,704 that a plain cast would leave.
  add(records, job, position).Size = static_cast<DWORD>(std::min<uint64_t>(job.size, 0xFFFFFFFF));
  records.text(&JOB_INFO_2A::pNotifyName, job.user);
}

/// All jobs of the printer, or the one of that id.
SpoolerCall ask(const OpenedPrinter& printer, DWORD id) {
  return SpoolerCall(SpoolerRequest::kJobs, std::string_view(printer.name), id);
}

template <class Record>
BOOL enumJobs(MessageReader answer, DWORD first, DWORD count, LPBYTE buffer, DWORD size, LPDWORD needed,
              LPDWORD returned) {
  Records<Record> records;
  for (DWORD position = 0; !answer.isAtEnd(); ++position) {
    auto job = answer.read<JobRecord>();
    // Jobs outside the window are read too, for reading is what moves the answer on. The test does
    // without first + count, which would overflow for a count of 0xFFFFFFFF. With first 2 and
    // count 3 the places 2, 3 and 4 pass and are told as positions 3, 4 and 5.
    if (position >= first && position - first < count) addJob(records, job, position + 1);
  }
  return records.deliver(buffer, size, needed, returned);
}

}  // namespace

BOOL WINAPI EnumJobsA(HANDLE handle, DWORD first, DWORD count, DWORD level, LPBYTE buffer, DWORD size,
                      LPDWORD needed, LPDWORD returned) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return FALSE;
  if (level != 1 && level != 2) return fail(ERROR_INVALID_LEVEL);
  if (!needed || !returned) return fail(ERROR_INVALID_PARAMETER);
  *needed = *returned = 0;
  SpoolerCall call = ask(*printer, 0);
  if (call.code()) return fail(call.code());
  auto enumerate = level == 1 ? enumJobs<JOB_INFO_1A> : enumJobs<JOB_INFO_2A>;
  return enumerate(call.answer(), first, count, buffer, size, needed, returned);
}

BOOL WINAPI GetJobA(HANDLE handle, DWORD id, DWORD level, LPBYTE buffer, DWORD size, LPDWORD needed) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return FALSE;
  if (level != 2) return fail(ERROR_INVALID_LEVEL);
  if (!needed) return fail(ERROR_INVALID_PARAMETER);
  *needed = 0;
  SpoolerCall call = ask(*printer, id);
  if (call.code()) return fail(call.code());
  MessageReader answer = call.answer();
  // Id 0 has asked for all jobs, and the first of them must not pass for the one wanted. An empty
  // answer means that the printer has no job of that id.
  if (id == 0 || answer.isAtEnd()) return fail(ERROR_INVALID_PARAMETER);
  Records<JOB_INFO_2A> records;
  addJob(records, answer.read<JobRecord>(), 0);
  return records.deliver(buffer, size, needed);
}

BOOL WINAPI SetJobA(HANDLE handle, DWORD id, DWORD level, LPBYTE record, DWORD command) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return FALSE;
  if (level > 1) return fail(ERROR_INVALID_LEVEL);
  // Level 0 takes a command and no record; level 1 takes a record and no command.
  if (!record != (level == 0) || (level == 1 && command) || id == 0) return fail(ERROR_INVALID_PARAMETER);
  DWORD what = level == 0 ? command : reinterpret_cast<const JOB_INFO_1A*>(record)->TotalPages;
  // In a process without a print line the job is 0, which cannot match here because id 0 is
  // refused above.
  bool isOwn = level == 1 && id == ownPrintLine().job;  // this process makes it ready
  DWORD code = isOwn ? askPrintDesk(Message(static_cast<uint32_t>(PrintWord::kPages), what))
                     : SpoolerCall(level == 0 ? SpoolerRequest::kSetJob : SpoolerRequest::kPages,
                                   std::string_view(printer->name), id, what)
                           .code();
  return code ? fail(code) : TRUE;
}
