#pragma once
// A document for a port \\PC\SHARE goes into the queue of that computer, and is listed here until it is printed there.
//
//   kHandOver share ticket document machine type    183: it has the document of that ticket already
//                                              0: it has not. Then as for kPrint: frames, an empty one; code, job
//   then any number of times: a Wish           0, the job's record and whether that is its last: once it has changed,
//                                              or after half a second. kForget has no answer, and ends the talk
//
// The ticket makes it once and only once. It is on this computer's disk before the empty frame leaves, and on the other
// one's with the document; so wherever the talk is cut off, the next one begins by learning what has become of the
// last. The other computer forgets a ticket only when it is told to, and that is after the end is on the disk here.

#include "platform/programs/spoolsv/JobList.h"

namespace platform {

/// One turn of such a document.
class HandOver {
public:
  enum class Wish : uint32_t { kTell, kCancel, kForget };

  HandOver(JobList& jobs, const JobRecord& job, const std::string& port)
      : jobs_(jobs), job_(job), port_(port) {}

  /// 0 when it has ended the turn; else the code of what keeps the document from going on.
  DWORD run();

private:
  DWORD send(SpoolerCall& call, const JobList::Receipt& receipt);
  DWORD follow(SpoolerCall& call);
  /// The user wants something else before the other computer has the document.
  DWORD stop();

  JobList& jobs_;
  const JobRecord& job_;
  const std::string port_;
};

}  // namespace platform
