#pragma once

namespace kiv {

/// What a transport answers to a write when the printer may have taken other bytes than those that were counted
/// as written. Writing again cannot mend that: the job is not printed, and its end answers this as well. So
/// does every end of which nobody knows whether the printer has the document; a person has to look. It is the
/// system's code for damaged data.
constexpr int kDamagedJob = 23;

}  // namespace kiv
