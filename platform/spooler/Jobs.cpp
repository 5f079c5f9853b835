#include "platform/include/winspool.h"
#include "platform/spooler/OpenPrinter.h"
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
  DWORD status = kStatus[std::min<size_t>(static_cast<size_t>(job.state), std::size(kStatus) - 1)];
  return status | (job.isHeld ? JOB_STATUS_PAUSED : 0) | (job.trouble ? JOB_STATUS_ERROR : 0);
}

}  // namespace

BOOL WINAPI GetJobA(HANDLE handle, DWORD id, DWORD level, LPBYTE buffer, DWORD size, LPDWORD needed) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return FALSE;
  if (level != 2) return fail(ERROR_INVALID_LEVEL);
  if (!needed) return fail(ERROR_INVALID_PARAMETER);
  *needed = 0;
  SpoolerCall call(SpoolerRequest::kJobs, std::string_view(printer->name), id);
  if (call.code()) return fail(call.code());
  MessageReader answer = call.answer();
  if (id == 0 || answer.isAtEnd()) return fail(ERROR_INVALID_PARAMETER);
  JobRecord job = answer.read<JobRecord>();
  Records<JOB_INFO_2A> records;
  JOB_INFO_2A& record = records.add();
  record.JobId = job.id();
  record.Status = statusOf(job);
  record.Size = static_cast<DWORD>(std::min<uint64_t>(job.size, 0xFFFFFFFF));
  record.Submitted = job.submitted;
  records.text(&JOB_INFO_2A::pPrinterName, job.printer);
  records.text(&JOB_INFO_2A::pMachineName, job.machine);
  records.text(&JOB_INFO_2A::pUserName, job.user);
  records.text(&JOB_INFO_2A::pDocument, job.document);
  records.text(&JOB_INFO_2A::pNotifyName, job.user);
  records.text(&JOB_INFO_2A::pDatatype, "RAW");
  return records.deliver(buffer, size, needed);
}

BOOL WINAPI SetJobA(HANDLE handle, DWORD id, DWORD level, LPBYTE record, DWORD command) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return FALSE;
  if (level != 0) return fail(ERROR_INVALID_LEVEL);
  if (record || id == 0) return fail(ERROR_INVALID_PARAMETER);
  DWORD code = SpoolerCall(SpoolerRequest::kSetJob, std::string_view(printer->name), id, command).code();
  return code ? fail(code) : TRUE;
}
