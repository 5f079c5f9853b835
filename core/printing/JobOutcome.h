#pragma once
#include <winerror.h>

#include "framework/devices/DamagedJob.h"

namespace kiv {

/// What became of a job's document. The end of the job answers it, and nobody behind that has to look at codes again.
/// Where several things have happened, the first of these holds:
///
///   1223          somebody has canceled the job, and bytes were left that the printer will not get
///   kDamagedJob   the printer may have got other bytes
///   any other     bytes that the client believes written were given up, because of that code
///   kDamagedJob   the printer has not confirmed the end: nobody knows
///   0             the printer has it all
///
/// Used under the printer's state lock.
class JobOutcome {
public:
  void noteCancel() { isCanceled_ = true; }
  void noteDropped() { isCut_ = true; }
  void noteDamage() { isDamaged_ = true; }
  void noteGivenUp(int code) { givenUp_ = code; }
  void noteUnconfirmed() { isUnconfirmed_ = true; }

  int getCode() const {
    if (isCanceled_ && isCut_) return ERROR_CANCELLED;
    if (isDamaged_) return kDamagedJob;
    if (givenUp_) return givenUp_;
    return isUnconfirmed_ ? kDamagedJob : ERROR_SUCCESS;
  }

private:
  bool isCanceled_ = false, isCut_ = false, isDamaged_ = false, isUnconfirmed_ = false;
  int givenUp_ = 0;
};

}  // namespace kiv
